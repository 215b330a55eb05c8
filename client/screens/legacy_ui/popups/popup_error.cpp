#include "client/screens/legacy_ui/popups/popup_error.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/input/touch.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using engine::Application;

void PopupError::Describe(engine::ClassBuilder<PopupError>& type) {
    type.Base<Popup>().Field("feebackIconName", &PopupError::icons_).Field("feebackLabelColor", &PopupError::colors_);
}

void PopupError::OnAwake() {
    Popup::OnAwake();
    labelText_ = GetChildLabel("LabelText");
    iconError_ = GetChildSprite("IconError");
    SetFeedback(FeedbackType::Error);
}

PopupError& PopupError::SetText(const std::string& text) {
    if (labelText_) ShowText(*labelText_, text);
    return *this;
}

PopupError& PopupError::SetFeedback(FeedbackType type) {
    const auto index = std::size_t(type);
    if (iconError_ && index < icons_.size())
        if (auto icon = Application::Current().Assets().Load<const engine::Sprite>(icons_[index]))
            iconError_->SetSprite(std::move(icon));
    if (index < colors_.size()) {
        if (labelText_) labelText_->SetColor(colors_[index]);
        if (iconError_) iconError_->SetColor(colors_[index]);
    }
    return *this;
}

PopupError& PopupError::SetModal(bool isModal) {
    isModal_ = isModal;
    return *this;
}

void PopupError::RegisterDelegates() { openedAt_ = engine::RealSeconds(); }

/// Only with a finger that comes down now: one that rests on the screen, or taps twice, hasn't seen the text yet.
void PopupError::OnUpdate() {
    Popup::OnUpdate();
    const bool isUnseen = engine::RealSeconds() - openedAt_ < engine::TouchSystem::SecondsOfADoubleTap;
    if (isModal_ || IsClosing() || openedAt_ == 0 || isUnseen) return;
    const auto& pointers = Application::Current().Get<engine::Input>().Pointers();
    const auto isNew = [](const engine::Pointer& each) { return each.phase == engine::PointerPhase::Began; };
    if (std::any_of(pointers.begin(), pointers.end(), isNew) && CheckInputs()) Close();
}

}  // namespace KestrowLib
