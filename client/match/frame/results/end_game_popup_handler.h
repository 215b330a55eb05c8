#pragma once

#include "client/base/core/game_names.h"
#include "client/match/frame/results/end_game_reward.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/composition/match_module.h"
#include "client/match/model/providers/winners_provider.h"
#include "client/match/ui/match_exit.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/views/ui_view_service.h"
#include "engine/base/disposable.h"

namespace TandrelRudivirod::Presentation {

/// Shows how a match has ended, once.
class IEndGamePopUpHandler : public KestrowLib::IOC::IService {
public:
    /// The player's coins when the winners were told, before the prize came.
    virtual std::int64_t CoinsBefore() const = 0;
};

/// Hears the winners from the server and opens the results when the board has shown the last move: a second after that,
/// at once when there is nothing to wait for, and after ten seconds in any case. Who comes back to a match that has
/// ended meanwhile sees them, too.
class EndGamePopUpHandler : public IEndGamePopUpHandler,
                            public KestrowLib::IOC::IPostInjectionHook,
                            public engine::IDisposable {
public:
    /// Of two pairs: A is the one on the first seat.
    enum class Teams { None, A, B };

    static void Describe(engine::ClassBuilder<EndGamePopUpHandler>& type);

    void PostInjection() override;
    void Dispose() override;
    std::int64_t CoinsBefore() const override { return coinsBefore_; }

private:
    using MatchResult = Domain::Models::MatchResult;
    using Results = std::vector<MatchResult>;

    void OnWinnersReceived(const Domain::Signals::WinnersReceivedSignal& signal);
    void OnFinishedGame(const Domain::Signals::Game::FinishedGameSignal&) { isFinished_ = true; }
    engine::Task<> OpenWhenSeen();
    bool IsLastPawnHome() const;
    void OpenPopup();
    const MatchResult* FindResult(std::int64_t account) const;
    const MatchResult* GetPartnerData() const;
    Teams GetTeamLabel(const MatchResult& local, const MatchResult* partner) const;

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    ServiceBridge<Domain::Providers::IWinnersProvider> winners_;
    ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
    ServiceBridge<Domain::Providers::IPlayersProvider> players_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::Systems::Rulesets::Common::IEndGameRule> endRule_;

    std::vector<Kestrow::SDK::React::SignalToken> subscriptions_;
    engine::CancellationSource matchOver_;
    std::shared_ptr<MatchExit> exit_;
    Results results_;
    std::int64_t coinsBefore_ = 0;
    bool isTold_ = false;      ///< the winners are known
    bool isOpened_ = false;    ///< or the player is on the way out
    bool isFinished_ = false;  ///< the board has nothing more to show
};

/// Gives each match its handler.
class ResultsModule : public Domain::GameFramework::MatchModule {
public:
    static void Describe(engine::ClassBuilder<ResultsModule>& type);
    void AddServices(KestrowLib::IOC::BucketBuilder& services, Domain::GameFramework::GameMode mode) override;
    void OnMatchCreated() override;

private:
    bool isShown_ = false;
};

}  // namespace TandrelRudivirod::Presentation
