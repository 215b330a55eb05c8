#pragma once

#include <coroutine>
#include <memory>

#include "engine/base/tracked.h"

namespace engine {

/// One coroutine, shared by itself and by what will resume it. Its owner is the object whose method it is: it is
/// destroyed with that, so no code of a dead object ever runs.
class CoroutineFrame : public Dependent {
public:
    void Begin(std::coroutine_handle<> handle) { handle_ = handle; }

    /// Called as the coroutine starts to wait. False when it must not go on: it is destroyed then.
    bool Suspend();
    void Resume();
    /// Destroys a waiting coroutine at once, a running one as soon as it waits.
    void Stop();
    /// It takes no further step, whatever ends meanwhile. For stopping several that wait for one another.
    void Halt() { stopped_ = true; }
    void OwnerEnded() override { Stop(); }
    /// The coroutine is gone.
    void End() { handle_ = nullptr; }

    bool IsEnded() const { return !handle_; }
    bool IsStopped() const { return stopped_ || !handle_; }

private:
    void Destroy();

    std::coroutine_handle<> handle_;
    bool running_ = true;
    bool stopped_ = false;
};

}  // namespace engine
