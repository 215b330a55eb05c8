#include "client/screens/legacy_ui/input/input_state.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

struct Trace {
    bool isOn = false;
    std::size_t indent = 0;
    std::string lines, last;
};

Trace& CurrentTrace() { return engine::Application::Current().Get<Trace>(); }

}  // namespace

InputState& InputState::Current() { return engine::Application::Current().Get<InputState>(); }

void InputState::LetGo(const WidgetContainer* container) {
    for (const auto& widget : std::vector(touched)) {
        if (!widget || !widget->IsTouching()) continue;
        const engine::SceneObject* above = &widget->Object();
        while (container && above && above != &container->Object()) above = above->Parent();
        if (above) widget->UnTouch();
    }
    std::erase_if(touched, [](const auto& widget) { return !widget || !widget->IsTouching(); });
}

/// Whoever is in front when the finger goes down gets all of it, see engine::TouchSystem: never two.
const engine::Pointer* InputState::FindFinger(bool alsoElsewhere) {
    auto& app = engine::Application::Current();
    const auto& input = app.Get<engine::Input>();
    const engine::Pointer* pointer = input.Find(finger_);
    if (!pointer || pointer->phase == engine::PointerPhase::Began) {
        const auto& all = input.Pointers();
        const auto isNew = [](const engine::Pointer& each) { return each.phase == engine::PointerPhase::Began; };
        const auto found = std::find_if(all.begin(), all.end(), isNew);
        if (found == all.end()) return nullptr;
        pointer = &*found;
        finger_ = pointer->id;
        if (std::exchange(decidedIn_, app.Clock().Frame()) != app.Clock().Frame()) {
            const auto& touches = app.Get<engine::TouchSystem>();
            const engine::TouchArea* area = touches.FindUnder(pointer->position);
            isMeant_ = touches.IsMeantFor(area, pointer->position);
            isElsewhere_ = touches.IsBlocked() ||
                           (area && !(area->Get<UITypes::IInputGenerator>() && touches.IsOpenFor(area->Object())));
        }
    }
    return isElsewhere_ && !alsoElsewhere ? nullptr : pointer;
}

bool InputTrace::IsOn() { return CurrentTrace().isOn; }

void InputTrace::Begin() { CurrentTrace() = {KWLog::IsEnabled(CommonLogCategories::UITrackInput), 0, {}, {}}; }

void InputTrace::Push(const std::string& sender, const std::string& message, const UITypes::InputData* data,
                      bool indent) {
    Trace& trace = CurrentTrace();
    if (!trace.isOn) return;
    if (indent) ++trace.indent;
    trace.last = sender + ": " + message + (data ? " (" + data->ToString() + ")" : "");
    trace.lines += "\n" + std::string(trace.indent + 1, ' ') + "-> " + trace.last;
}

void InputTrace::Pop() {
    Trace& trace = CurrentTrace();
    if (!trace.isOn || trace.indent == 0) return;
    trace.lines += "\n" + std::string(trace.indent + 1, ' ') + "<- " + trace.last;
    --trace.indent;
}

void InputTrace::Dump() {
    if (IsOn()) KWLog::L(CommonLogCategories::UITrackInput)("{0}", CurrentTrace().lines);
}

}  // namespace KestrowLib
