#pragma once

#include <string>
#include <vector>

#include "client/match/model/model/pawn.h"
#include "client/servers/net/requests/i_room_requests.h"
#include "client/servers/net/rest/i_server_request.h"

// What the client can ask of its game room, each as a service:
//
//   if (co_await endTurn_->SendAsync()) …
//
// True when the server accepted, and also when there was nothing to send: the server is in another state, or plays the
// turn itself. False when it refused without a word, didn't answer, or still has the same request before it. When it
// says why it refuses, the task fails with a GameServerResultException.

namespace TandrelRudivirod::Domain::Requests {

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

}  // namespace TandrelRudivirod::Domain::Requests
