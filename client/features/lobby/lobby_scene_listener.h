#pragma once

#include "client/base/core/game_names.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "engine/scene/event_call.h"

namespace TandrelRudivirod::Presentation {

/// The screen of one tab: shows what its subsystem put into its template while the tab is chosen. The template is
/// copied below the screen's root when the player opens the tab for the first time, and stays there, switched on and
/// off:
///   {"template": "templates/lobby/tab", "name": "Shop", "components": [
///       {"class": "LobbySceneListener", "lobbySceneType": "Shop", "content": "templates/lobby/shop_tab"}]}
class LobbySceneListener : public Actor {
public:
    static void Describe(ClassBuilder<LobbySceneListener>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void OnSelectedTab(const SelectLobbyTabSignal& signal);
    void EnableScreen();
    void MakeContent(const std::string& path);
    void DisableScreen();
    template <class Finished>
    void Tell(const std::vector<engine::EventCall>& calls);

    ServiceBridge<ISignalBus> signalBus_;
    LobbyTab lobbySceneType_ = LobbyTab::Home;
    Ref<SceneObject> screenRoot_;
    std::string content_;  ///< path of its template, which isn't read before it is needed
    Ref<Sequencer> introSequence_, outroSequence_;
    std::vector<engine::EventCall> onCompleteIntroAnimation_, onCompleteOutroAnimation_;
    bool isShown_ = false;
};

}  // namespace TandrelRudivirod::Presentation
