#include "client/base/core/behaviour/routine_extensions.h"

#include <algorithm>
#include <map>

namespace Kestrow::SDK::Behaviour {

engine::FrameWait Yielder::operator co_await() const {
    return seconds_ ? engine::Delay(*seconds_) : engine::EndOfFrame();
}

const Yielder& Yielders::Get(float seconds) {
    static std::map<float, Yielder> timeInterval;
    return timeInterval.try_emplace(seconds, seconds).first->second;
}

}  // namespace Kestrow::SDK::Behaviour

namespace Kestrow::SDK::Behaviour::RoutineExtensions {

using engine::Component;
using engine::Routine;
using engine::RoutineHandle;

namespace {

Routine Await(std::vector<RoutineHandle> handles) {
    for (const RoutineHandle& handle : handles) co_await handle;
}

}  // namespace

Routine WaitForFrames(int frames, std::function<void()> callback) {
    for (; frames > 0; --frames) co_await engine::EndOfFrame();
    if (callback) callback();
}

Routine WaitForSeconds(float seconds, std::function<void()> callback) {
    const engine::FrameClock& clock = engine::Application::Current().Clock();
    const double deadline = clock.RealTime() + seconds;
    while (clock.RealTime() < deadline) co_await engine::EndOfFrame();
    if (callback) callback();
}

Routine WaitForSeconds(float time) { co_await Yielders::Get(time); }

RoutineHandle WaitForFramesAndExec(Component& behavior, int frames, std::function<void()> callback) {
    return behavior.StartRoutine(WaitForFrames(frames, std::move(callback)));
}

RoutineHandle WaitForSecondsAndExec(Component& behavior, float seconds, std::function<void()> callback) {
    return behavior.StartRoutine(WaitForSeconds(seconds, std::move(callback)));
}

void WaitForAudioAndExec(Component& behavior, float length, std::function<void()> action, float offset) {
    WaitForSecondsAndExec(behavior, length - std::max(0.f, offset), std::move(action));
}

Routine Chain(Component& behavior, std::vector<Routine> actions) {
    for (Routine& action : actions) co_await behavior.StartRoutine(std::move(action));
}

Routine WaitAll(Component& behavior, std::vector<Routine> routines) {
    std::vector<RoutineHandle> handles;
    for (Routine& routine : routines) handles.push_back(behavior.StartRoutine(std::move(routine)));
    return Await(std::move(handles));
}

Routine Do(std::function<void()> action) {
    action();
    co_await engine::NextFrame();
}

}  // namespace Kestrow::SDK::Behaviour::RoutineExtensions
