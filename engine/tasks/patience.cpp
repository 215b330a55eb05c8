/*
 * Waits for the condition or the time limit, then completes the source with a fresh answer.
 */
#include "engine/tasks/patience.h"

#include "engine/tasks/scheduler.h"

namespace engine {

Task<> CompleteInTime(double seconds, std::function<bool()> isOver, std::shared_ptr<CompletionSource<bool>> source) {
    co_await UntilOrAfter(seconds, isOver);
    source->Complete(isOver());
}

}  // namespace engine
