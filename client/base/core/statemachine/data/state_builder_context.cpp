/*
 * Keeps one stack of frames for the whole program. A context pushes a frame when it is made and
 * pops the top one when destroyed, so contexts have to end in the reverse order of their creation.
 */
#include "client/base/core/statemachine/data/state_builder_context.h"

#include <vector>

namespace KestrowLib::States {
namespace {

std::vector<std::shared_ptr<StateBuilderContextFrame>>& Frames() {
    static std::vector<std::shared_ptr<StateBuilderContextFrame>> frames;
    return frames;
}

}  // namespace

StateBuilderContext::StateBuilderContext(std::shared_ptr<StateBuilderContextFrame> frame) {
    // A caller that keeps the frame it passes in can go on with its elements in a later scope.
    Frames().push_back(frame ? std::move(frame) : std::make_shared<StateBuilderContextFrame>());
}

StateBuilderContext::~StateBuilderContext() { Frames().pop_back(); }

StateBuilderContextFrame* StateBuilderContext::Current() { return Frames().empty() ? nullptr : Frames().back().get(); }

}  // namespace KestrowLib::States
