#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/core/events/managed_event.h"
#include "client/legacy_ui/node/node.h"

namespace KestrowLib {

struct HandleInputValidateEvent;
class Widget;

/// A piece of an older screen that is switched on to play something over it. While it shows it may keep all touches to
/// some widgets.
class AnimationWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<AnimationWidget>& type);

    /// Before each time that it is shown. Call the base's.
    virtual void Initialize();
    virtual void Close();

protected:
    /// It begins to show, or ceases to.
    virtual void Setup();
    virtual void Clean();
    void OnActiveChanged(bool active) override;

private:
    void InputValidator(const HandleInputValidateEvent& event) const;

    std::vector<engine::Ref<Widget>> inputWidgets_;  ///< none: everything is touched as usual
    bool initialized_ = false;
};

struct OnAnimationWidgetStartEvent : Events::IManagedEvent {
    explicit OnAnimationWidgetStartEvent(AnimationWidget& shown) : widget(&shown) {}
    engine::Ref<AnimationWidget> widget;
};
struct OnAnimationWidgetStopEvent : Events::IManagedEvent {
    explicit OnAnimationWidgetStopEvent(AnimationWidget& shown) : widget(&shown) {}
    engine::Ref<AnimationWidget> widget;
};

/// Has the animation widgets of a screen ready, one made in each frame.
class AnimationWidgetManager : public Node {
public:
    static void Describe(engine::ClassBuilder<AnimationWidgetManager>& type);

    template <class T>
    T* GetAnimationWidget() const {
        for (const auto& widget : animationWidgetInstances_)
            if (auto* found = dynamic_cast<T*>(widget.Get())) return found;
        return nullptr;
    }
    template <class T>
    bool IsWidgetActive() const {
        const T* widget = GetAnimationWidget<T>();
        return widget && widget->IsActive();
    }
    template <class T>
    void StartWidget() {
        Start(GetAnimationWidget<T>(), engine::TypeOf<T>());
    }
    template <class T>
    void StopWidget() {
        Stop(GetAnimationWidget<T>(), engine::TypeOf<T>());
    }

protected:
    void OnStart() override;

private:
    engine::Routine SpawnWidgets();
    static void Start(AnimationWidget* widget, const engine::Type& type);
    static void Stop(AnimationWidget* widget, const engine::Type& type);

    std::vector<std::shared_ptr<const engine::SceneObject>> animationWidgetPrefabs_;
    std::vector<engine::Ref<AnimationWidget>> animationWidgetInstances_;
};

}  // namespace KestrowLib
