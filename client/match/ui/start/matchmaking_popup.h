#pragma once

#include <set>
#include <vector>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/ui/match_exit.h"
#include "client/match/ui/start/waiting_seat.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"

namespace TandrelRudivirod::Presentation {

/// The waiting room: shows who has come and who is ready, and lets the player leave until the match begins. Then it
/// closes by itself, also when it is still on its way.
class MatchmakingPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<MatchmakingPopup>& type);

    /// A tap beside it leaves nothing.
    void OnInputOutOfView() override {}
    bool OnBackKey() override;

protected:
    void OnAwake() override;

private:
    void OnPlayers(const Domain::Signals::RoomVars::PlayerStatusChangedSignal&) { Refresh(); }
    void OnClientReady(const Domain::Signals::ClientReadySignal& signal);
    void OnStartedGame(const Domain::Signals::Game::StartedGameSignal&);
    void Refresh();
    void OnExitTapped() { ExitGame(); }
    /// To a private table nobody comes by themselves.
    void OfferToInvite(bool hasFreeSeats);
    static void Invite();
    /// From now on leaving costs the stake, and the match asks first.
    bool HasBegun() const;
    engine::Task<> WaitToClose();
    engine::Task<> ExitGame();
    void TriggerAtom();

    std::shared_ptr<MatchExit> way_;
    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> players_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    Kestrow::SDK::React::SignalToken startedGame_;
    Ref<Kestrow::SDK::UI::Button> exitButton_, inviteButton_;
    Ref<KestrowLib::LocalizedLabel> text_;
    std::vector<Ref<WaitingSeat>> seats_;
    std::set<std::int64_t> ready_;
};

}  // namespace TandrelRudivirod::Presentation
