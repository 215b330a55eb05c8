/*
 * Sets up containers and widgets that take touches ahead of the scene. InputRoot borrows a
 * SortableWidgetContainer on its own object, adds one if needed, and connects it between
 * StartListening and StopListening. FloatingContainer decides afresh from the finger's position
 * whether it keeps a touch, while WidgetBlockInput just sets two flags on a plain widget.
 */
#include "client/screens/legacy_ui/input/input_root.h"

#include <algorithm>

#include "client/screens/legacy_ui/input/bounds_markers.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"

namespace KestrowLib {

void UI::InputRoot::Describe(engine::ClassBuilder<InputRoot>& type) {
    type.Base<Node>().Field("colliderForBounds", &InputRoot::colliderForBounds_);
}

SortableWidgetContainer& UI::InputRoot::Container() { return Object().GetOrAdd<SortableWidgetContainer>(); }

void UI::InputRoot::StartListening() {
    // Disconnects first, so that a second call starts from a container that is off and has no
    // handler.
    StopListening();
    SortableWidgetContainer& container = Container();
    container.SetContainerSortingOrder(WidgetContainer::CONTAINER_ORDER_PRIORITY);
    container.EnableInput(true);
    container.OnTouchOutsideEvent = OnTouchOutside;
    // Measured once, at this moment: after the area has moved or changed its size, StartListening
    // has to run again for the new bounds to count.
    if (colliderForBounds_) container.ContainerBounds = BoundsOf(*colliderForBounds_);
}

void UI::InputRoot::StopListening() {
    // Get instead of Container(), as stopping should not add a container to an object that never
    // listened.
    auto* container = Get<SortableWidgetContainer>();
    if (!container) return;
    container->EnableInput(false);
    container->OnTouchOutsideEvent = nullptr;
}

void UI::InputRoot::EatInput(bool eat) { Container().SetEatingInput(eat); }

void UI::InputRoot::OnDie() {
    Node::OnDie();
    OnTouchOutside = nullptr;
}

void FloatingContainer::Describe(engine::ClassBuilder<FloatingContainer>& type) { type.Base<WidgetContainer>(); }

// Without a main camera or a finger nothing is kept from those behind. The finger's position is in
// pixels and has to be turned into a place in the world before the widgets can be compared with
// it. One hit, on the object's own widget or on a child's, is enough.
bool FloatingContainer::EatingInput() const {
    const engine::Camera* camera = engine::Camera::Main();
    const engine::Pointer* finger = camera ? InputState::Current().FindFinger(true) : nullptr;
    if (!finger) return false;
    const engine::Vec2 place = camera->ScreenToWorld(finger->position).Xy();
    const auto isHit = [place](const Widget* widget) { return widget->ContainsPoint(place); };
    const Widget* own = Get<Widget>();
    return (own && isHit(own)) || std::ranges::any_of(Children::GetAll<Widget>(Object(), true), isHit);
}

void FloatingContainer::OnAwake() {
    WidgetContainer::OnAwake();
    AlwaysOnTop = true;
    EnableInput(true);
}

void WidgetBlockInput::Describe(engine::ClassBuilder<WidgetBlockInput>& type) { type.Base<Widget>(); }

void WidgetBlockInput::OnAwake() {
    Widget::OnAwake();
    // Set after the base has woken, so these values stand whatever it sets itself.
    MoveEventInside = true;
    UseMaxBounds = true;
}

}  // namespace KestrowLib
