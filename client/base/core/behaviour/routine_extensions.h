#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "client/base/core/behaviour/actor_singleton.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Behaviour {

/// Runs the routines of code that has no component of its own: RoutineHost::Instance()->StartRoutine(Load());
class RoutineHost : public ActorSingleton<RoutineHost> {};

/// A wait that any number of routines may await, again and again: co_await Yielders::Get(0.5f);
class Yielder {
public:
    Yielder() = default;  ///< for the end of the frame
    explicit Yielder(float seconds) : seconds_(seconds) {}
    engine::FrameWait operator co_await() const;

private:
    std::optional<float> seconds_;
};

struct Yielders {
    static inline const Yielder EndOfFrame;
    /// So many seconds of the game's time; the same wait for the same number.
    static const Yielder& Get(float seconds);
};

/// Waits that end in a callback, for code that is no coroutine itself. They belong to the component that runs them.
/// Inside a coroutine use engine::Delay, engine::EndOfFrame and the like.
namespace RoutineExtensions {

/// After so many ends of a frame; at once when there are none.
engine::RoutineHandle WaitForFramesAndExec(engine::Component& behavior, int frames, std::function<void()> callback);
/// In real time, which goes on while the game's time stands still.
engine::RoutineHandle WaitForSecondsAndExec(engine::Component& behavior, float seconds, std::function<void()> callback);
/// So many seconds of real time before a sound of that length ends, at its end at the latest.
void WaitForAudioAndExec(engine::Component& behavior, float length, std::function<void()> action, float offset = 0);

// Routines to be started, alone or by one of those below.

/// So many ends of a frame, then the callback.
engine::Routine WaitForFrames(int frames, std::function<void()> callback = {});
/// In real time, then the callback.
engine::Routine WaitForSeconds(float seconds, std::function<void()> callback);
/// In the game's time, which may stand still.
engine::Routine WaitForSeconds(float time);
/// One after another.
engine::Routine Chain(engine::Component& behavior, std::vector<engine::Routine> actions);
/// All at once; ends with the last of them.
engine::Routine WaitAll(engine::Component& behavior, std::vector<engine::Routine> routines);
/// Calls the action, then takes one frame.
engine::Routine Do(std::function<void()> action);

}  // namespace RoutineExtensions
}  // namespace Kestrow::SDK::Behaviour
