/*
 * Turns callback functions into continuations and repeats an asynchronous step until it answers
 * false. While() shares a Loop with its callbacks, which keeps it alive between answers.
 */
#include "client/util/collections/cont.h"

#include <utility>

namespace KestrowLib::Cont {
namespace {

/// Steps that answer at once would nest one call in the other: the loop waits until the running step returns.
struct Loop : std::enable_shared_from_this<Loop> {
    void Run() {
        // An answer given within the running step ends here, and the outer loop picks up the new
        // step. A later answer finds isRunning false and starts the loop again.
        if (std::exchange(isRunning, true)) return;
        while (step) std::exchange(step, nullptr)([self = shared_from_this()](bool goOn) { self->Answer(goOn); });
        isRunning = false;
    }

    void Answer(bool goOn) {
        if (!goOn) return onResult({});
        step = iter();
        Run();
    }

    std::function<ContT<bool>()> iter;
    ContT<bool> step;
    std::function<void(Unit)> onResult;
    bool isRunning = false;
};

}  // namespace

ContT<Unit> From(std::function<void(std::function<void()>)> withCallback) {
    return [withCallback = std::move(withCallback)](std::function<void(Unit)> onResult) {
        withCallback([onResult = std::move(onResult)] { onResult({}); });
    };
}

ContT<Unit> While(std::function<ContT<bool>()> iter) {
    const auto loop = std::make_shared<Loop>();
    // The first step is made right here, before iter is moved away; it runs only when the
    // continuation is called.
    loop->step = iter();
    loop->iter = std::move(iter);
    return [loop](std::function<void(Unit)> onResult) {
        loop->onResult = std::move(onResult);
        loop->Run();
    };
}

}  // namespace KestrowLib::Cont
