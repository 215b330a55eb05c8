#pragma once

#include <string>
#include <vector>

#include "client/screens/legacy_ui/input/input_data.h"

namespace engine {
struct Pointer;
}

namespace KestrowLib {

class WidgetContainer;
class Widget;

/// What all widgets of the older screens share about touches; one for each run of the program.
struct InputState {
    static InputState& Current();

    /// The containers that take touches, the lowest first.
    std::vector<engine::Ref<WidgetContainer>> openWidgetContainers;
    /// A widget has taken this frame's touch: nobody behind it gets it.
    bool breakInputChain = false;
    /// How long something is held; below 0 once that has been told.
    float longPressTimer = 0;
    engine::Vec2 lastHeld, lastDown, lastUp;

    /// The widgets that the finger has begun on.
    std::vector<engine::Ref<Widget>> touched;
    /// They let go of it; only those below the container if there is one.
    void LetGo(const WidgetContainer* container = nullptr);

    /// The finger that counts for the older screens. None, unless the caller wants it anyway, for one that went down on
    /// something newer: it belongs to that until it is lifted.
    const engine::Pointer* FindFinger(bool alsoElsewhere = false);
    /// One that isn't meant for what it met can drag it, but taps nothing.
    bool IsFingerMeant() const { return isMeant_; }

private:
    int finger_ = -1;
    bool isElsewhere_ = false, isMeant_ = true;
    std::uint64_t decidedIn_ = 0;  ///< frame
};

/// The steps of an input pass, for whoever wonders why a touch goes nowhere: written to the log while the category
/// UITrackInput is on.
class InputTrace {
public:
    static bool IsOn();
    /// What is told until Dump belongs to one pass.
    static void Begin();
    static void Push(const std::string& sender, const std::string& message, const UITypes::InputData* data = nullptr,
                     bool indent = false);
    static void Pop();
    static void Dump();
};

}  // namespace KestrowLib
