/*
 * Declares the rule that tells when a match is over, and its version that counts pawns in the
 * goal. Signals feed the tally, and the two questions of the interface only read it, so they can
 * be asked at any time without changing anything.
 */
#pragma once

#include <map>

#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/model/providers/board_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "engine/base/disposable.h"

namespace TandrelRudivirod::Domain::Systems::Rulesets::Common {

/// Tells when the match is over on the screen, which is later than on the server.
class IEndGameRule : public KestrowLib::IOC::IService {
public:
    virtual bool HasGameEnded() const = 0;
    // False as well for a zone from which no pawn has arrived.
    virtual bool AreAllPawnsInGoal(int zone) const = 0;
};

// Thrown for a zone outside the range of the board: 7 gives "Pawn zone 7 is not registered".
class MissingPlayerZoneException : public engine::EngineException {
public:
    explicit MissingPlayerZoneException(int zone)
        : EngineException("Pawn zone " + std::to_string(zone) + " is not registered") {}
};

/// A match is over once all pawns of a zone have arrived in the goal.
class AllPawnsInGoalEndGameRule : public IEndGameRule,
                                  public KestrowLib::IOC::IPostInjectionHook,
                                  public engine::IDisposable {
public:
    static void Describe(engine::ClassBuilder<AllPawnsInGoalEndGameRule>& type);

    bool HasGameEnded() const override;
    bool AreAllPawnsInGoal(int zone) const override;
    void PostInjection() override;
    void Dispose() override;

private:
    void OnGameStarted(const Signals::Game::StartedGameSignal&);
    void OnGoalReached(const Signals::Game::GoalReachedSignal& signal) { CountPawn(signal.PawnZone); }
    // Runs on after OnGameStarted has returned, if the board isn't there yet.
    engine::Task<> CountPawnsInGoal();
    engine::Task<> CountPawn(int zone);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Providers::IBoardProvider> board_;
    KestrowLib::IOC::ServiceBridge<Providers::IPlayersProvider> players_;
    Kestrow::SDK::React::SignalToken started_, goalReached_;
    // Zone to number of arrivals. It only grows, so it holds for a single match.
    std::map<int, int> pawnsInGoal_;
};

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets::Common
