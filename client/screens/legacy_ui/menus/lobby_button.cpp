#include "client/screens/legacy_ui/menus/lobby_button.h"

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void LobbyButton::Describe(engine::ClassBuilder<LobbyButton>& type) {
    type.Base<Button>()
        .Field("nativeLayer", &LobbyButton::nativeLayer_)
        .Field("labelToTranslate", &LobbyButton::labelToTranslate_)
        .Field("remoteLayer", &LobbyButton::remoteLayer_);
}

void LobbyButton::Init(const Settings::ButtonComponent& component, bool lowPriorityInput) {
    buttonConfig_ = component;
    lowPriority_ = lowPriorityInput;
    ShowPicture();
    // Without a word from the backend its own look keeps its own text.
    if (labelToTranslate_ && !(isNative_ && component.ShortDescription.empty()))
        labelToTranslate_->SetPlainText(component.ShortDescription);
    Object().SetActive(component.Visible);

    using enum Settings::ButtonComponent::ActionType;
    const auto type = component.GameUIComponentActionType;
    OnTouched.Remove(std::exchange(launch_, {}));
    if (type == DECISION_POINT) launch_ = Callback(*this, [this](Button&) { LaunchDecisionPoint(); });
    if (type == COMMAND) launch_ = Callback(*this, [this](Button&) { LaunchCommand(); });
    if (type == NATIVE) launch_ = Callback(*this, [this](Button&) { LaunchNative(); });
    OnTouched += launch_;
}

void LobbyButton::ShowPicture() {
    const std::string path = buttonConfig_.GraphicPath;
    isNative_ = path.empty();
    if (auto* own = Get<engine::SpriteRenderer>()) own->SetAlpha(isNative_ ? 1 : 0);
    SetActive(nativeLayer_, isNative_);
    SetActive(remoteLayer_, !isNative_);
    if (isNative_) return;
    if (!remoteLayer_) return;
    // Not every picture exists in every language.
    remoteLayer_->SetSpriteLocale(path, {}, {*this, [this, path](bool success) {
                                                 if (!success && remoteLayer_ && buttonConfig_.GraphicPath == path)
                                                     remoteLayer_->SetSprite(path);
                                             }});
}

void LobbyButton::TabChanged(bool tabRoomActive) {
    buttonHidden_ = !tabRoomActive;
    CheckLobbyButtonVisibility();
}

void LobbyButton::SetButtonActive(bool active) {
    buttonActive_ = active;
    CheckLobbyButtonVisibility();
}

void LobbyButton::LaunchDecisionPoint() {
    ICampaigns::Current().KnockDecisionPoint(buttonConfig_.CampaignDecisionPoint);
}

void LobbyButton::LaunchCommand() {
    if (!buttonConfig_.CommandUID.empty())
        ICampaigns::Current().ProcessCommand(buttonConfig_.CommandUID, buttonConfig_.JsonHash);
}

}  // namespace KestrowLib
