#include "client/match/frame/buttons/remote_buttons.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"

namespace TandrelRudivirod::Presentation {

using KestrowLib::ICampaigns;
using KestrowLib::Extensions::MiscExt::SetActive;

void RemoteButton::Describe(ClassBuilder<RemoteButton>& type) {
    type.Base<Actor>()
        .Field("remoteButton", &RemoteButton::remoteButton_)
        .Field("nativeLayer", &RemoteButton::nativeLayer_)
        .Field("remoteLayer", &RemoteButton::remoteLayer_)
        .Field("textToTranslate", &RemoteButton::textToTranslate_);
}

void RemoteButton::Initialize(const KestrowLib::Settings::ButtonComponent& component) {
    buttonConfig_ = component;
    Transform().SetLocalPosition({0, 0, 0});
    const bool isRemote = !component.GraphicPath.empty();
    SetActive(nativeLayer_, !isRemote);
    SetActive(remoteLayer_, isRemote);
    if (isRemote && remoteLayer_) remoteLayer_->SetSprite(component.GraphicPath);
    if (textToTranslate_) textToTranslate_->SetText(component.ShortDescription);

    using enum KestrowLib::Settings::ButtonComponent::ActionType;
    const auto type = component.GameUIComponentActionType;
    const auto bind = [this](auto launch) {
        if (remoteButton_) remoteButton_->OnClick.AddListener({*this, launch});
    };
    if (type == DECISION_POINT) bind([this] { LaunchDecisionPoint(); });
    if (type == COMMAND) bind([this] { LaunchCommand(); });
    if (type == NATIVE) bind([this] { LaunchNative(); });
    Object().SetActive(component.Visible);
}

/// They cover the screen while the player waits for an answer.
void RemoteButton::LaunchDecisionPoint() {
    ICampaigns::Current().KnockDecisionPoint(buttonConfig_.CampaignDecisionPoint);
}

void RemoteButton::LaunchCommand() {
    ICampaigns::Current().ProcessCommand(buttonConfig_.CommandUID, buttonConfig_.JsonHash);
}

void RemoteButtonsManager::Describe(ClassBuilder<RemoteButtonsManager>& type) {
    type.Base<Actor>()
        .Field("virtualButtonPositions", &RemoteButtonsManager::virtualButtonPositions_)
        .Field("buttonTemplate", &RemoteButtonsManager::buttonTemplate_)
        .Field("gameUIZone", &RemoteButtonsManager::gameUIZone_);
}

void RemoteButtonsManager::OnAwake() {
    Actor::OnAwake();
    Load();
}

engine::Task<> RemoteButtonsManager::Load() {
    std::vector<KestrowLib::Settings::ButtonComponent> components;
    try {
        const auto buttons = co_await KestrowLib::ButtonsPreferencesManager::GetButtonsConfiguration(gameUIZone_);
        components = buttons.Components;
        again_.Settle();
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        RudivirodLogger::Rudivirod().Error()("Error receiving LobbyButtonsConfiguration: {0}", error.what());
        co_return again_.Later();
    }
    if (std::exchange(isFilled_, true) || !buttonTemplate_) co_return;
    for (std::size_t i = 0; i < std::min(components.size(), virtualButtonPositions_.size()); ++i) {
        if (!virtualButtonPositions_[i]) continue;
        SceneObject& place = virtualButtonPositions_[i]->Object();
        auto& made = KestrowLib::IOC::ActiveContainer::Instantiate(buttonTemplate_, &place, engine::Vec3());
        if (auto* const button = made.Get<RemoteButton>()) button->Initialize(components[i]);
    }
}

}  // namespace TandrelRudivirod::Presentation
