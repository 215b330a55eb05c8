#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "client/match/model/model/movement.h"

namespace TandrelRudivirod::Domain::Models {

/// One seat of the match.
struct Player : KestrowLib::ServerObjectWrapper<Player> {
    int Zone = -1;
    /// The zone of the partner when the match is played in pairs, else -2.
    int PartnerZone = -2;
    std::vector<Pawn> Pawns;
    Pawn LastMovedPawn;
    Models::DiceContainer DiceContainer;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// None when nobody has that zone.
const Player* FindPlayer(const std::vector<Player>& players, int zone);

/// Where the match stands. The server sends a new one after each action.
struct GameStatus : KestrowLib::ServerObjectWrapper<GameStatus> {
    std::vector<Player> Players;
    /// Of the seat on turn, -1 when there is none.
    int PlayerTurnZone = -1;
    GameActionType CurrentAction = GameActionType::ADD_PLAYER;
    GameStateType CurrentState = GameStateType::NEW_GAME;
    /// The state before that action.
    GameStateType PreviousState = GameStateType::NEW_GAME;
    std::shared_ptr<Models::LastMovement> LastMovement;
    Models::EndTurnReason EndTurnReason = Models::EndTurnReason::NONE;
    /// The extra move that no pawn could make, or -1.
    int LastInvalidExtraMove = -1;

    bool IsNewGame() const { return CurrentState == GameStateType::NEW_GAME; }
    /// None when nobody is on turn.
    const Player* GetCurrentPlayerPlaying() const { return FindPlayer(Players, PlayerTurnZone); }
    const DiceRoll* GetCurrentDiceRoll() const;
    /// The pawn that the seat moved last.
    const Pawn* GetLastPawnFromZone(int zone) const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// What was agreed on before the match.
struct GameConfig : KestrowLib::ServerObjectWrapper<GameConfig> {
    /// Played in two pairs of partners.
    bool Pairs = false;
    /// Rolls can be repeated for a price.
    bool ReRollEnabled = true;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// The time that the seat on turn has, in milliseconds.
struct TurnTimer : KestrowLib::ServerObjectWrapper<TurnTimer> {
    /// When it began, in Unix time of the server.
    std::int64_t LastTurnTimer = -1;
    int TimerDuration = 10;
    /// It is the time to decide on a re-roll.
    bool IsReRoll = false;

    /// In milliseconds, when the server's clock shows this Unix time: never longer than the whole of it.
    std::int64_t TimeLeft(std::int64_t serverTime) const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
