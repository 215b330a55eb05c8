#pragma once

#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// Passes on what happens to a group of widgets. Scene data tells it; whoever needs to know listens.
class WidgetGroup : public Node {
public:
    enum class OrderProgationMode { Increment, Set };
    using OnChildReleasedDelegate = engine::Delegate<void(engine::SceneObject* previous, engine::SceneObject* current)>;

    static void Describe(engine::ClassBuilder<WidgetGroup>& type);

    engine::Delegate<void(int previous, int current, int propagation, OrderProgationMode mode)>
        OnGroupOrderInLayerChanged;
    engine::Delegate<void(engine::Rotation previous, engine::Rotation current)> OnGroupRotationChanged;
    /// Once, however often the same one is registered.
    void RegisterDelegate(OnChildReleasedDelegate listener) {
        onChildReleased_.Remove(listener);
        onChildReleased_ += std::move(listener);
    }

    void OnGroupOrderInLayerChangedNotification(int order, int propagation, OrderProgationMode mode) {
        OnGroupOrderInLayerChanged(std::exchange(oldGroupOrderInLayer_, order), order, propagation, mode);
    }
    void OnGroupRotationChangedNotification(const engine::Rotation& rotation) {
        OnGroupRotationChanged(std::exchange(oldRotation_, rotation), rotation);
    }
    void OnChildReleasedNotification(engine::SceneObject* focus) {
        onChildReleased_(oldFocus_.Get(), focus);
        oldFocus_ = focus;
    }

private:
    Kestrow::SDK::React::CallbackChain<engine::SceneObject*, engine::SceneObject*> onChildReleased_;
    int oldGroupOrderInLayer_ = 0;
    engine::Rotation oldRotation_;
    engine::Ref<engine::SceneObject> oldFocus_;
};

}  // namespace KestrowLib
