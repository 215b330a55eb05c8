#include "client/base/util/collections/cont.h"

#include <utility>

namespace KestrowLib::Cont {
namespace {

/// One run. Steps that answer at once would nest one call in the other: the loop waits until the running step returns.
struct Loop : std::enable_shared_from_this<Loop> {
    void Run() {
        if (std::exchange(isRunning, true)) return;
        while (step) std::exchange(step, nullptr)([self = shared_from_this()](bool goOn) { self->Answer(goOn); });
        isRunning = false;
    }

    void Answer(bool goOn) {
        if (!goOn) return onResult({});
        step = (*iter)();
        Run();
    }

    std::shared_ptr<std::function<ContT<bool>()>> iter;  ///< shared by all runs: each goes on where the last one ended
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
    ContT<bool> first = iter();
    return [first = std::move(first), iter = std::make_shared<std::function<ContT<bool>()>>(std::move(iter))](
               std::function<void(Unit)> onResult) {
        const auto loop = std::make_shared<Loop>();
        loop->iter = iter;
        loop->step = first;
        loop->onResult = std::move(onResult);
        loop->Run();
    };
}

}  // namespace KestrowLib::Cont
