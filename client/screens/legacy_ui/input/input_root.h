#pragma once

#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/input/widget_container.h"

namespace KestrowLib {

namespace UI {

/// Puts its object above the scene for touches while it listens, and says when one was not meant for it:
///   chatBox.OnTouchOutside = engine::Delegate<void()>::Of<&Chat::Fold>(this);
///   chatBox.StartListening();
class InputRoot : public Node {
public:
    static void Describe(engine::ClassBuilder<InputRoot>& type);

    void StartListening();
    void StopListening();
    /// Keeps touches from the scene.
    void EatInput(bool eat);

    /// Set it before it listens.
    engine::Delegate<void()> OnTouchOutside;

protected:
    void OnDie() override;

private:
    SortableWidgetContainer& Container();

    engine::Ref<engine::TouchArea> colliderForBounds_;  ///< beside it is outside; none: nothing is
};

}  // namespace UI

/// Brings touches to the widget on its object and to those right below it, in front of every scene and popup, and keeps
/// what hits one of them from everything behind it. All other touches pass.
class FloatingContainer : public WidgetContainer {
public:
    static void Describe(engine::ClassBuilder<FloatingContainer>& type);
    bool EatingInput() const override;

protected:
    void OnAwake() override;
};

/// Lies in front of what must not be touched.
class WidgetBlockInput : public Widget {
public:
    static void Describe(engine::ClassBuilder<WidgetBlockInput>& type);

protected:
    void OnAwake() override;
};

}  // namespace KestrowLib
