/*
 * Flies the same kind of box in the world of the main camera, as one of the older buttons.
 * AeroWidget passes its callbacks on to AeroFlight: OnStart begins the flight, OnUpdate moves it,
 * and a touch selects it. AeroWidgetContainer decides whether a touch belongs to a box.
 */
#include "client/features/adverts/aero_widget.h"

#include <algorithm>

#include "client/base/core/behaviour/update_handlers.h"
#include "client/features/chat/older_box/widget_chat.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"

namespace KestrowLib {

void AeroWidget::Describe(engine::ClassBuilder<AeroWidget>& type) {
    type.Base<Button>();
    DescribeFlight(type);
}

void AeroWidget::OnAwake() {
    Button::OnAwake();
    OnTouched = Callback{*this, [this](Button&) { Select(); }};
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void AeroWidget::OnStart() {
    Button::OnStart();
    Init();
}

void AeroWidget::OnUpdate() {
    Button::OnUpdate();
    Fly();
}

engine::Vec2 AeroWidget::Sky() const { return engine::Camera::Main()->WorldView().Size(); }

void AeroWidget::MoveTo(engine::Vec2 place) {
    // The place counts from the lower left corner of the view: with that corner at (-400, -300),
    // (100, 50) becomes (-300, -250).
    const engine::Vec2 where = engine::Camera::Main()->WorldView().Min() + place;
    Transform().SetPosition({where.x, where.y, 0});
}

void AeroWidgetContainer::Describe(engine::ClassBuilder<AeroWidgetContainer>& type) { type.Base<WidgetContainer>(); }

bool AeroWidgetContainer::EatingInput() const {
    const engine::Pointer* const finger = InputState::Current().FindFinger(IgnoreCanvasInput);
    if (!finger) return false;
    const engine::Vec2 place = engine::Camera::Main()->ScreenToWorld(finger->position).Xy();
    // A finger that comes down on a box counts even if the box doesn't report a touch yet; one
    // that slides over it later counts only if the box does.
    const bool begins = finger->phase == engine::PointerPhase::Began;
    return std::ranges::any_of(Object().GetAllInTree<AeroWidget>(), [&](const AeroWidget* box) {
        return box->IsTouching() || (begins && box->ContainsPoint(place));
    });
}

void AeroWidgetContainer::OnAwake() {
    WidgetContainer::OnAwake();
    EnableInput(true);
}

void AeroWidgetContainer::OnStart() {
    WidgetContainer::OnStart();
    if (auto* const chat = engine::Application::Current().Scenes().FindFirst<WidgetChat>())
        chat->OnChatToggled.AddListener<&AeroWidgetContainer::UpdateContainer>(this);
}

}  // namespace KestrowLib
