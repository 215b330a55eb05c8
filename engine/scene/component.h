#pragma once

#include <string>
#include <vector>

#include "engine/base/tracked.h"
#include "engine/tasks/routine.h"

namespace engine {

class Scene;
class SceneObject;
class Transform;
class Type;
template <class T>
class ClassBuilder;

/// What makes a scene object do something. Override the hooks you need; an exception that leaves a hook ends that hook
/// alone and is logged. The order of a life: Created, EnabledChanged(true), FirstFrame, then the passes of every frame,
/// EnabledChanged(false), Destroyed.
class Component : public virtual Tracked {
public:
    Component() = default;
    ~Component() override;
    Component(const Component&) = delete;
    static void Describe(ClassBuilder<Component>& type);

    /// Valid from Created on.
    SceneObject& Object() const { return *object_; }
    engine::Transform& Transform() const;
    /// Of this or of another class on the same object, or none.
    template <class T>
    T* Get() const;

    bool IsEnabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    const Type& GetType() const { return *type_; }
    /// Enabled, on an object that is active in its hierarchy.
    bool IsRunning() const { return running_; }
    /// Destroyed, or about to be within this frame's end.
    bool IsDestroyed() const { return !IsWatchable(); }

    /// Runs the routine's first step now. It ends with this component, and when its object is switched off.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

protected:
    /// Inside the call that adds the component, loads its scene or copies its template; later when the object is not
    /// active yet. All fields of the scene file are set.
    virtual void Created() {}
    virtual void EnabledChanged(bool) {}
    /// Before the first frame pass, after every Created of the same load.
    virtual void FirstFrame() {}
    /// The passes of every frame. Don't call the base's own: it means "not needed" and ends the calls.
    virtual void FixedStep() { passes_ &= ~FixedPass; }
    virtual void Frame() { passes_ &= ~FramePass; }
    virtual void LateFrame() { passes_ &= ~LatePass; }
    /// When this class gets its turn in each pass: lower first.
    virtual int PassOrder() const { return 0; }
    /// A camera began or ceased to see the renderer of the same object.
    virtual void VisibilityChanged(bool) {}
    virtual void PauseChanged(bool) {}
    virtual void FocusChanged(bool) {}
    virtual void Quitting() {}
    virtual void Destroyed() {}

private:
    friend class ObjectCopier;
    friend class SceneObject;
    friend class SceneManager;
    friend class SceneReader;
    friend class RenderSystem;
    enum : unsigned { FixedPass = 1, FramePass = 2, LatePass = 4 };

    SceneObject* object_ = nullptr;
    const Type* type_ = nullptr;
    std::vector<RoutineHandle> routines_;
    unsigned passes_ = FixedPass | FramePass | LatePass;  ///< those that the class takes part in
    unsigned listed_ = 0;                                 ///< those whose lists hold it
    bool enabled_ = true;
    bool created_ = false;
    bool running_ = false;
    bool started_ = false;
};

}  // namespace engine

// Get<T>() and the rest of what a component does with its object.
#include "engine/scene/scene_object.h"
