#pragma once

#include "client/features/adverts/aero_box.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// A present that crosses an older screen: all that its camera sees.
class AeroWidget : public Button, public AeroFlight {
public:
    static void Describe(engine::ClassBuilder<AeroWidget>& type);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;

    engine::Vec2 Sky() const override;
    void MoveTo(engine::Vec2 place) override;
    engine::SceneObject& Box() override { return Object(); }
};

/// Brings touches to such presents, which fly in front of the scene. While the chat is open they are not in its way.
class AeroWidgetContainer : public WidgetContainer {
public:
    static void Describe(engine::ClassBuilder<AeroWidgetContainer>& type);

    static constexpr int CONTAINER_ORDER_AERO = 15;
    int GetContainerSortingOrder() const override { return CONTAINER_ORDER_AERO; }
    /// Only a touch on a present: what lies behind it isn't tapped as well.
    bool EatingInput() const override;

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void UpdateContainer(bool isChatOpen) { EnableInput(!isChatOpen); }
};

}  // namespace KestrowLib
