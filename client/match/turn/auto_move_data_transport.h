#pragma once

#include "client/match/model/neighbours/i_auto_move_data_transport.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

class AutoMoveDataTransport : public IAutoMoveDataTransport {
public:
    bool IsInAutoMove() const override { return isInAutoMove_; }
    void SetIsInAutoMove(bool isInAutoMove) override { isInAutoMove_ = isInAutoMove; }

private:
    bool isInAutoMove_ = false;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
