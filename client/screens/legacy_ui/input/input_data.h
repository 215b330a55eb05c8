#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/math/vec.h"

namespace KestrowLib {
namespace UITypes {
struct InputData;
class InputNode;
}  // namespace UITypes

/// Takes touches: a widget.
class IInputHandler : public virtual engine::Tracked {
public:
    virtual bool IsAlive() const = 0;
    /// True keeps it from those behind.
    virtual bool HandleInput(const UITypes::InputData& data, UITypes::InputNode& node) = 0;
    /// The highest is asked first.
    virtual int GetInputOrder() const = 0;
};

}  // namespace KestrowLib

namespace KestrowLib::UITypes {

/// What the finger, or the mouse, does in this frame, as the older widgets get it.
struct InputData {
    engine::Vec3 WorldPos;
    engine::Vec2 TouchPos;   ///< in the world, without the depth
    engine::Vec2 ScreenPos;  ///< in pixels
    engine::Vec2 ScrollDelta;
    bool IsHeld = false;       ///< pressed
    bool IsDown = false;       ///< … since this frame
    bool IsUp = false;         ///< let go in this frame
    bool IsMouseMove = false;  ///< a mouse has moved noticeably
    bool IsStale = false;      ///< not to be heeded
    bool IsLongPress = false;  ///< held long enough: in one frame of each press

    // Where something was done last.
    static engine::Vec2 LastHeldTouchPos();
    static engine::Vec2 LastDownTouchPos();
    static engine::Vec2 LastUpTouchPos();

    /// "<wp:(1, 2, 0);tp:(1, 2);held:True;down:False;up:False>"
    std::string ToString() const;
};

using KestrowLib::IInputHandler;
using InputHandlers = std::vector<IInputHandler*>;

/// Has handlers below it: a widget, or a container of widgets.
class IInputGenerator : public virtual engine::Tracked {
public:
    /// The nearest, in the order in which they are asked.
    virtual InputHandlers GenerateInputList() = 0;
};

/// A handler and those below it, as they were when the tree was built. It keeps none of them alive.
class InputNode {
public:
    /// The whole tree below a container.
    explicit InputNode(IInputGenerator& generator);

    /// Asks the handlers below this one. What is held stops at the first that takes it; everybody hears of a release.
    bool HandleInput(const InputData& data);

private:
    explicit InputNode(IInputHandler& handler);
    void Build(IInputGenerator& generator);

    engine::Ref<IInputHandler> handler_;
    std::vector<InputNode> children_;
};

}  // namespace KestrowLib::UITypes
