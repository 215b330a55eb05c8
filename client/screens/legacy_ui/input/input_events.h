#pragma once

#include "client/base/core/events/managed_event.h"
#include "client/screens/legacy_ui/input/input_data.h"

namespace KestrowLib {

class Widget;
class WidgetContainer;

// What the global event manager hears of touches on the older screens. The two that ask are answered by calling their
// EventValidator; while nobody listens everything goes its way.

/// May the container handle what the player does in this frame?
struct InputValidateEvent : Events::IValidationEvent {
    UITypes::InputData InputData;
    void Validate(bool isValid) const { EventValidator(isValid); }
};

/// May the widget have the touch that is on it?
struct HandleInputValidateEvent : Events::IValidationEvent {
    KestrowLib::Widget* Widget = nullptr;
    void Validate(bool isValid) const { EventValidator(isValid); }
};

/// A widget was created.
struct OnWidgetAwakeEvent : Events::IManagedEvent {
    explicit OnWidgetAwakeEvent(KestrowLib::Widget& widget) : Widget(&widget) {}
    KestrowLib::Widget* Widget;
};

/// A touch that no widget wanted began or ended on a container.
struct OnTouchInputRoot : Events::IManagedEvent {
    OnTouchInputRoot(WidgetContainer& container, const UITypes::InputData& data)
        : InputRoot(&container), InputData(data) {}
    WidgetContainer* InputRoot;
    UITypes::InputData InputData;
};
struct OnTouchBeganInputRoot : OnTouchInputRoot {
    using OnTouchInputRoot::OnTouchInputRoot;
};
struct OnTouchEndedInputRoot : OnTouchInputRoot {
    using OnTouchInputRoot::OnTouchInputRoot;
};

}  // namespace KestrowLib
