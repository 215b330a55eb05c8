#pragma once

#include "client/base/core/game_names.h"
#include "client/match/board/input/board_input.h"
#include "engine/input/touch.h"

namespace TandrelRudivirod::Presentation {

/// Hands the touches of the whole board on to what can be chosen there.
class BoardTouch : public Actor, public engine::ITouchHandler {
public:
    static void Describe(ClassBuilder<BoardTouch>& type);
    void TouchDown(const engine::TouchEvent& touch) override { input_->Touch(touch.world); }

private:
    ServiceBridge<IBoardInput> input_;
};

}  // namespace TandrelRudivirod::Presentation
