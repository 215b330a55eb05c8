#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// A letter to touch; "LabelCharacter" has it in upper case.
class LetterChooserTile : public Button {
public:
    static void Describe(engine::ClassBuilder<LetterChooserTile>& type) { type.Base<Button>(); }

    void Init(const std::string& character);
    const std::string& Character() const { return character_; }
    void SetBackgroundColor(const engine::Color& color);

private:
    std::string character_;
};

/// Letters to choose from, in a grid, for games with words:
///   chooser->InitLetters({"a", "e"}, {"b", "c"});
///   chooser->OnChoosedLetter = {*this, [this](LetterChooserTile& tile) { Write(tile.Character()); }};
class LetterChooser : public Node {
public:
    enum class Mode { Vowels, Consonants, Combined };
    using Letters = std::vector<std::string>;  ///< one in each text

    static void Describe(engine::ClassBuilder<LetterChooser>& type);

    engine::Delegate<void(LetterChooserTile&)> OnChoosedLetter;

    /// Letters that it has already keep their tiles.
    void InitLetters(Letters vowels, Letters consonants);
    Mode ChooserMode() const { return mode_; }
    void SetChooserMode(Mode mode);
    void EnableVowels(bool enable) { Show(vowels_, enable); }
    void EnableConsonants(bool enable) { Show(consonants_, enable); }
    /// These, and no others. The case counts.
    void HighlightTiles(const Letters& letters);

private:
    void AddTile(const std::string& letter);
    void Show(const Letters& letters, bool show);
    void Arrange();

    std::shared_ptr<const engine::SceneObject> letterChooserTileExample_;
    engine::Color normalColor_ = engine::Color::White(), highlightedColor_ = engine::Color::Hex(0x90C3D4);
    Mode mode_ = Mode::Vowels;
    Letters vowels_, consonants_;
    std::map<std::string, engine::Ref<LetterChooserTile>> tiles_;
};

}  // namespace KestrowLib
