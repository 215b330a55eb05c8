#pragma once

#include <string>
#include <vector>

#include "client/match/composition/game_mode.h"
#include "client/match/model/pawn.h"
#include "client/net/rest/i_server_request.h"

// What the client can ask of its game room, each as a service:
//
//   if (co_await endTurn_->SendAsync()) …
//
// True when the server accepted, and also when there was nothing to send: the server is in another state, or plays the
// turn itself. False when it refused without a word, didn't answer, or still has the same request before it. When it
// says why it refuses, the task fails with a GameServerResultException.

namespace TandrelRudivirod::Domain::Requests {

using KestrowLib::IServerRequest;

// The turn of the local player. These live as long as the match.

/// With the index of the roll to accept. Sent once for each roll: whoever asks again gets the same answer.
class IAcceptDiceRequest : public IServerRequest<int, bool> {
public:
    /// A new roll is there to be accepted.
    virtual void Reset() = 0;
};

/// The plain roll has been shown: how about another one? Only where re-rolls are sold.
class IRolledDiceRequest : public IServerRequest<void, bool> {};

struct MoveRequestData {
    std::vector<int> DiceValues;
    Models::PawnId PawnId;
};
class IMoveRequest : public IServerRequest<MoveRequestData, bool> {};

class IEndTurnRequest : public IServerRequest<void, bool> {};

/// True lets the server play, false takes the seat back.
class IManualAbsentRequest : public IServerRequest<bool, bool> {};

/// The others have left: whether to take the win.
class IAcceptWinRequest : public IServerRequest<bool, bool> {};

// From anywhere

struct PlayGameRequestData {
    /// Of the sort of table that the player chose.
    std::string Token;
    GameFramework::GameMode Mode = GameFramework::GameMode::Rudivirod;
};
class IPlayGameRequest : public IServerRequest<PlayGameRequestData, bool> {};

/// Back to the lobby. True for somebody who only watched.
class IExitGameRequest : public IServerRequest<bool, bool> {};

/// The first match of a new player needs no help any more.
class IDestroyRookieRequest : public IServerRequest<void, bool> {};

}  // namespace TandrelRudivirod::Domain::Requests
