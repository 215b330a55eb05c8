#pragma once

#include <string>
#include <vector>

#include "engine/input/screen_keyboard.h"
#include "engine/input/touch.h"
#include "engine/render/text_renderer.h"
#include "engine/text/text_editor.h"

namespace engine {

/// A rectangle on a canvas that a player writes into. A tap gives it the keyboard; a tap elsewhere, the back key and
/// the return key of a single line, unless it is told otherwise, take it away again. It makes its label, placeholder,
/// caret and selection by itself and shows them within its own edges.
class TextField : public Component, public ITouchHandler {
public:
    TextField();
    static void Describe(ClassBuilder<TextField>& type);

    const std::string& Text() const { return editor_.Text(); }
    /// Also reaches those who listen for changes, as typing does.
    void SetText(const std::string& text);
    void SetPlaceholder(const std::string& text);
    /// Of the text; the placeholder has the same at less strength.
    TextStyle& Style() { return style_; }
    void SetColor(const Color& color) { color_ = color; }

    void SetLongest(const int& utf16Units);
    void SetLines(const bool& hasLines);
    /// Shows dots.
    void SetSecret(const bool& isSecret) { isSecret_ = isSecret; }
    void SetKeyboard(const ScreenKeyboard::Kind& kind);
    /// The return key submits the text, and the keyboard stays for the next one. Touches beside the field don't close
    /// it either: whoever has set this decides.
    void SetStaysOpen(bool staysOpen) { staysOpen_ = staysOpen; }
    /// Always writes at the end: for a text that somebody else shows, with a caret there.
    void SetAppends(bool appends) { appends_ = appends; }

    bool IsFocused() const;
    void Focus();
    void Unfocus();

    using OnText = Delegate<void(const std::string& text)>;
    void OnChanged(OnText listener) { changed_.push_back(std::move(listener)); }
    void OnSubmitted(OnText listener) { submitted_.push_back(std::move(listener)); }
    void OnFocus(Delegate<void(bool focused)> listener) { focused_.push_back(std::move(listener)); }

    void Tapped(const TouchEvent& event) override;

protected:
    void Created() override;
    void EnabledChanged(bool enabled) override;
    void Frame() override;
    void LateFrame() override { Show(); }

private:
    SceneObject& MakePart(const std::string& name);
    bool TakeBackKey();
    void TakeInput();
    bool TakeKeys();
    void Changed();
    /// What stands on the screen, and where in it the caret is, in UTF-16 units.
    std::string Displayed(int& caret, int& anchor) const;
    void Show();
    /// Carets and characters of the label, in the label's own space.
    TextLayout::Caret CaretAt(int index) const;
    int IndexAt(Vec2 point) const;

    TextEditor editor_;
    TextEditor::Rules rules_;
    TextStyle style_;
    Color color_ = Color::Black();
    std::string placeholderText_;
    bool isSecret_ = false;
    bool staysOpen_ = false, appends_ = false;
    ScreenKeyboard::Kind keyboard_ = ScreenKeyboard::Kind::Text;
    float blink_ = 0;
    TextLayout layout_;  ///< as the label has it
    float scroll_ = 0;   ///< how far a long line has moved to the left
    Ref<SceneObject> label_, placeholder_, caret_, selection_;
    std::vector<OnText> changed_, submitted_;
    std::vector<Delegate<void(bool)>> focused_;
};

}  // namespace engine
