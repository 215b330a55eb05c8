/*
 * Says whether scene input is blocked, by two independent means kept in one shared record: a
 * deadline on the real-time clock and a count of holds. Input is free when no hold is left and the
 * deadline has passed.
 */
#include "client/legacy_ui/input/scene_input.h"

#include <algorithm>

#include "engine/app/application.h"

namespace KestrowLib {
namespace {

struct SceneBlock {
    double until = 0;
    int holds = 0;
    static SceneBlock& Current() { return engine::Application::Current().Get<SceneBlock>(); }
    static double Now() { return engine::Application::Current().Clock().RealTime(); }
};

}  // namespace

bool SceneInput::IsBlocked() {
    const SceneBlock& block = SceneBlock::Current();
    return block.holds > 0 || block.until >= SceneBlock::Now();
}

void SceneInput::Block(float seconds) {
    SceneBlock& block = SceneBlock::Current();
    // The deadline only moves later: with 3 seconds left, a block of 1 second changes nothing.
    // Negative times are ignored.
    if (seconds >= 0) block.until = std::max(block.until, SceneBlock::Now() + double(seconds));
}

void SceneInput::Acquire() { ++SceneBlock::Current().holds; }
void SceneInput::Release() {
    int& holds = SceneBlock::Current().holds;
    // A surplus release stops at 0, so the next Acquire still blocks.
    holds = std::max(0, holds - 1);
}

}  // namespace KestrowLib
