#include "client/match/turn/neighbours/i_board_messages_service.h"
#include "client/match/turn/neighbours/i_pawns_position_sync.h"

namespace TandrelRudivirod::Domain {
namespace {

class NullPawnsPositionSync : public StateMachines::Pawns::IPawnsPositionSync {
public:
    void RepositionAllPawns() override {}
};

class NullBoardMessagesService : public Systems::BoardMessages::IBoardMessagesService {
public:
    void Trigger(MessageType, int) override {}
    void Hide() override {}
};

}  // namespace

void StateMachines::Pawns::IPawnsPositionSync::Describe(engine::ClassBuilder<IPawnsPositionSync>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullPawnsPositionSync>());
}

void Systems::BoardMessages::IBoardMessagesService::Describe(engine::ClassBuilder<IBoardMessagesService>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NullBoardMessagesService>());
}

}  // namespace TandrelRudivirod::Domain
