/*
 * Hands touch data down a tree of handlers and writes it out as text for traces. Building an
 * InputNode asks each generator for its handlers and goes on below those that are generators too.
 * HandleInput then asks the direct children in that order; a handler receives its own node,
 * through which it can ask those below it.
 */
#include "client/screens/legacy_ui/input/input_data.h"

#include "client/screens/legacy_ui/input/input_state.h"
#include "engine/culture/composite_format.h"

namespace KestrowLib::UITypes {

engine::Vec2 InputData::LastHeldTouchPos() { return InputState::Current().lastHeld; }
engine::Vec2 InputData::LastDownTouchPos() { return InputState::Current().lastDown; }
engine::Vec2 InputData::LastUpTouchPos() { return InputState::Current().lastUp; }

std::string InputData::ToString() const {
    return engine::FormatText(engine::Culture::Invariant(),
                              "<wp:({0:G4}, {1:G4}, {2:G4});tp:({3:G4}, {4:G4});held:{5};down:{6};up:{7}>",
                              {WorldPos.x, WorldPos.y, WorldPos.z, TouchPos.x, TouchPos.y, IsHeld, IsDown, IsUp});
}

// The root has no handler of its own, just children.
InputNode::InputNode(IInputGenerator& generator) { Build(generator); }

InputNode::InputNode(IInputHandler& handler) : handler_(&handler) {
    if (auto* generator = dynamic_cast<IInputGenerator*>(&handler)) Build(*generator);
}

void InputNode::Build(IInputGenerator& generator) {
    for (IInputHandler* handler : generator.GenerateInputList()) children_.push_back(InputNode(*handler));
}

bool InputNode::HandleInput(const InputData& data) {
    InputTrace::Push("InputNode", "HandleCommand", &data, true);
    bool consumed = false;
    for (InputNode& child : children_) {
        // The tree is a snapshot, so a handler may have died since it was built.
        if (!child.handler_ || !child.handler_->IsAlive()) continue;
        InputTrace::Push("InputNode", "Input", &data);
        // A touch that is held stops at the first handler that returns true. On a release IsHeld
        // is false, so even a true answer counts as not consumed: the next handler is asked as
        // well, and the method returns false.
        consumed = child.handler_->HandleInput(data, child) && data.IsHeld;
        if (!consumed) continue;
        InputTrace::Push("InputNode", "Consumed", &data);
        break;
    }
    InputTrace::Pop();
    return consumed;
}

}  // namespace KestrowLib::UITypes
