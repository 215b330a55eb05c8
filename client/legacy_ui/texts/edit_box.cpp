/*
 * Turns the input of each frame into an edited line and reports changes through the delegates in
 * data_. SetVisible passes the shared open_ from one box to another, and Update reports that once
 * before it takes any keys. Every edit goes through SetText, which cuts and compares.
 */
#include "client/legacy_ui/texts/edit_box.h"

#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/input/input.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {
namespace {

// Remembers where the last visible character begins, so one of several bytes goes as a whole: "aé"
// has starts at 0 and 1, and "a" remains. Empty text stays empty.
std::string WithoutLastCharacter(const std::string& text) {
    std::size_t last = 0;
    for (std::size_t at = 0; at < text.size(); at = engine::VisibleCharacterEnd(text, at)) last = at;
    return text.substr(0, last);
}

}  // namespace

void EditBox::SetVisible(bool visible) {
    if (visible == IsKeyboardVisible()) return;
    // The former box must close while open_ still points to it; later it would take itself for
    // closed and never report to its owner.
    if (visible && open_) open_->SetVisible(false);
    open_ = visible ? this : nullptr;
    height_ = engine::SystemPort::Current().ShowKeyboard(visible);
    isReported_ = false;
}

void EditBox::SetText(const std::string& text) {
    const std::size_t limit = data_.characterLimit > 0 ? std::size_t(data_.characterLimit) : text.size();
    std::string cut(engine::CutToUtf16Length(text, limit));
    if (cut == text_) return;
    text_ = std::move(cut);
    // Passes a copy, since the listener may call SetText and change text_ during the call.
    data_.onTextChanged(std::string(text_));
}

const std::string& EditBox::Composing() const {
    return engine::Application::Current().Get<engine::Input>().Composing();
}

void EditBox::Update() {
    if (!std::exchange(isReported_, true)) data_.onShow(IsKeyboardVisible(), height_);
    if (!IsKeyboardVisible()) return;
    const auto& input = engine::Application::Current().Get<engine::Input>();
    std::string typed;
    for (const char c : input.Typed())
        if (std::uint8_t(c) >= ' ') typed += c;  // it is a single line
    if (input.WentDown(engine::Key::Backspace)) SetText(WithoutLastCharacter(text_));
    if (!typed.empty()) SetText(text_ + typed);
    if (input.WentDown(engine::Key::Enter)) data_.onSubmit();
}

}  // namespace KestrowLib
