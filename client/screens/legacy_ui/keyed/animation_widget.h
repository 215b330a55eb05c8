#pragma once

// Only data uses these: older scenes of other games.

#include <any>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/events/managed_event.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/animator.h"

namespace KestrowLib {

struct HandleInputValidateEvent;
class Widget;

/// A piece of an older screen that is switched on to play something over it. While it shows it may keep all touches to
/// some widgets.
class AnimationWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<AnimationWidget>& type);

    /// What a widget's own class wants to know.
    using Parameters = std::vector<std::any>;

    /// Before each time that it is shown. Call the base's.
    virtual void Initialize(const Parameters& initParams);
    virtual void Activate() { Object().SetActive(true); }
    virtual void Close();

    // The animator of its object entered or left a state, see AnimationSMBehaviour.
    virtual void OnAnimStateEnter(engine::Animator& /*animator*/, const std::string& /*state*/, int /*layer*/) {}
    virtual void OnAnimStateExit(engine::Animator& /*animator*/, const std::string& /*state*/, int /*layer*/) {}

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

/// Named by a state of an animator, it tells the animation widget on the same object.
class AnimationSMBehaviour : public engine::AnimatorStateBehaviour {
public:
    void OnStateEnter(engine::Animator& animator, const std::string& state, int layer) override;
    void OnStateExit(engine::Animator& animator, const std::string& state, int layer) override;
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
    void StartWidget(const AnimationWidget::Parameters& setupParams = {}) {
        Start(GetAnimationWidget<T>(), engine::TypeOf<T>(), setupParams);
    }
    template <class T>
    void StopWidget() {
        Stop(GetAnimationWidget<T>(), engine::TypeOf<T>());
    }

protected:
    void OnStart() override;

private:
    engine::Routine SpawnWidgets();
    static void Start(AnimationWidget* widget, const engine::Type& type,
                      const AnimationWidget::Parameters& setupParams);
    static void Stop(AnimationWidget* widget, const engine::Type& type);

    std::vector<std::shared_ptr<const engine::SceneObject>> animationWidgetPrefabs_;
    std::vector<engine::Ref<AnimationWidget>> animationWidgetInstances_;
};

}  // namespace KestrowLib
