#include "client/features/minigames/letters/letter_chooser.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

static std::string Upper(const std::string& letter) { return ILocales::Current().CI().ToUpper(letter); }

void LetterChooserTile::Init(const std::string& character) {
    character_ = character;
    if (auto* const label = GetChildLabel("LabelCharacter")) label->SetText(Upper(character));
}

void LetterChooserTile::SetBackgroundColor(const engine::Color& color) {
    if (auto* const sprite = Get<engine::SpriteRenderer>()) sprite->SetColor(color);
}

void LetterChooser::Describe(engine::ClassBuilder<LetterChooser>& type) {
    type.Base<Node>()
        .Field("letterChooserTileExample", &LetterChooser::letterChooserTileExample_)
        .Field("normalColor", &LetterChooser::normalColor_)
        .Field("highlightedColor", &LetterChooser::highlightedColor_);
}

void LetterChooser::InitLetters(Letters vowels, Letters consonants) {
    vowels_ = std::move(vowels);
    consonants_ = std::move(consonants);
    Letters all = vowels_;
    all.insert(all.end(), consonants_.begin(), consonants_.end());
    std::ranges::sort(all);
    for (const std::string& letter : all)
        if (!tiles_.contains(letter)) AddTile(letter);
    Arrange();
}

void LetterChooser::AddTile(const std::string& letter) {
    engine::SceneObject& object = IOC::ActiveContainer::Instantiate(letterChooserTileExample_, &Object());
    object.SetName("Tile." + Upper(letter));
    auto& tile = object.GetOrAdd<LetterChooserTile>();
    tile.Init(letter);
    tile.OnTouched += Button::Callback(*this, [this, &tile](Button&) { OnChoosedLetter(tile); });
    tiles_[letter] = &tile;
}

void LetterChooser::SetChooserMode(Mode mode) {
    mode_ = mode;
    EnableConsonants(mode != Mode::Vowels);
    EnableVowels(mode != Mode::Consonants);
    Arrange();
}

void LetterChooser::Show(const Letters& letters, bool show) {
    for (const std::string& letter : letters) Extensions::MiscExt::SetActive(tiles_[letter], show);
}

void LetterChooser::Arrange() {
    if (auto* const grid = Get<GridLayout>()) grid->Layout();
}

void LetterChooser::HighlightTiles(const Letters& letters) {
    for (const auto& [letter, tile] : tiles_)
        if (tile) tile->SetBackgroundColor(std::ranges::count(letters, letter) ? highlightedColor_ : normalColor_);
}

}  // namespace KestrowLib
