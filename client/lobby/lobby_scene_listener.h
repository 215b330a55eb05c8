#pragma once

#include "client/core/behaviour/actor.h"
#include "client/core/ioc/service_bridge.h"
#include "client/fx/sequences/tween_sequencer.h"
#include "client/lobby/lobby_signals.h"
#include "engine/scene/event_call.h"

namespace TandrelRudivirod::Presentation {

/// The screen of one tab: shows what its subsystem put into its template while the tab is chosen. The template is
/// copied below the screen's root when the player opens the tab for the first time, and stays there, switched on and
/// off:
///   {"template": "templates/lobby/tab", "name": "Shop", "components": [
///       {"class": "LobbySceneListener", "lobbySceneType": "Shop", "content": "templates/lobby/shop_tab"}]}
class LobbySceneListener : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<LobbySceneListener>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void OnSelectedTab(const SelectLobbyTabSignal& signal);
    void EnableScreen();
    void DisableScreen();
    template <class Finished>
    void Tell(const std::vector<engine::EventCall>& calls);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signalBus_;
    LobbyTab lobbySceneType_ = LobbyTab::Home;
    engine::Ref<engine::SceneObject> screenRoot_;
    std::shared_ptr<const engine::SceneObject> content_;
    engine::Ref<Sequencer> introSequence_, outroSequence_;
    std::vector<engine::EventCall> onCompleteIntroAnimation_, onCompleteOutroAnimation_;
    bool isShown_ = false;
};

}  // namespace TandrelRudivirod::Presentation
