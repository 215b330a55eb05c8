#include "client/screens/legacy_ui/input/input_root.h"

#include "client/screens/legacy_ui/input/bounds_markers.h"

namespace KestrowLib {

void UI::InputRoot::Describe(engine::ClassBuilder<InputRoot>& type) {
    type.Base<Node>().Field("colliderForBounds", &InputRoot::colliderForBounds_);
}

SortableWidgetContainer& UI::InputRoot::Container() { return Object().GetOrAdd<SortableWidgetContainer>(); }

void UI::InputRoot::StartListening() {
    StopListening();
    SortableWidgetContainer& container = Container();
    container.SetContainerSortingOrder(WidgetContainer::CONTAINER_ORDER_PRIORITY);
    container.EnableInput(true);
    container.OnTouchOutsideEvent = OnTouchOutside;
    if (colliderForBounds_) container.ContainerBounds = BoundsOf(*colliderForBounds_);
}

void UI::InputRoot::StopListening() {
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

void WidgetBlockInput::Describe(engine::ClassBuilder<WidgetBlockInput>& type) { type.Base<Widget>(); }

void WidgetBlockInput::OnAwake() {
    Widget::OnAwake();
    MoveEventInside = true;
    UseMaxBounds = true;
}

}  // namespace KestrowLib
