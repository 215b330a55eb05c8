#include "client/match/requests/register_requests.h"

#include "client/core/ioc/bucket.h"
#include "client/match/requests/game_room_requests.h"

namespace TandrelRudivirod::Domain::Requests {

void RegisterMatchRequests(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<IManualAbsentRequest, ManualAbsentRequest>()
        .Add<IAcceptDiceRequest, AcceptDiceRequest>()
        .Add<IRolledDiceRequest, RolledDiceRequest>()
        .Add<IEndTurnRequest, EndTurnRequest>()
        .Add<IAcceptWinRequest, AcceptWinRequest>()
        .Add<IMoveRequest, MoveRequest>();
}

void RegisterRequests(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<IPlayGameRequest, PlayGameRequest>(false)
        .Add<IExitGameRequest, ExitGameRequest>()
        .Add<IDestroyRookieRequest, DestroyRookieRequest>();
}

}  // namespace TandrelRudivirod::Domain::Requests
