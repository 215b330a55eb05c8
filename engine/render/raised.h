#pragma once

#include <string>
#include <utility>

#include "engine/base/ref.h"
#include "engine/render/camera.h"

namespace engine {

/// Draws its object, with all that is below it, at another place in the order of drawing, and lets touches reach it
/// there. It counts before all canvases and layers below, which keep their order among each other. Everything else of
/// the object stays as it is; switched off, or gone, the mark has never been there.
class Raised : public Component {
public:
    static void Describe(ClassBuilder<Raised>& type);

    void SetPlace(const std::string& sortingLayer, std::int32_t sortingOrder);
    DrawDepth Depth() const { return {layer_, sortingOrder_}; }

protected:
    /// Of several the one that was added last counts.
    void EnabledChanged(bool enabled) override;

private:
    std::string sortingLayer_ = "Overlay Tutorial";
    std::int32_t sortingOrder_ = 0;
    int layer_ = 0;
};

/// Holds an object up for as long as it lives, above a dim for instance:
///   lifted_ = Lift(button, "Overlay Tutorial", 1);      lifted_ = {};  // back in its place
/// Whoever lifts an object that is up already changes nothing for the others when he lets go.
class Lift {
public:
    Lift() = default;
    Lift(SceneObject& object, const std::string& sortingLayer, std::int32_t sortingOrder = 0);
    Lift(Lift&& other) noexcept : mark_(std::exchange(other.mark_, {})) {}
    Lift& operator=(Lift&& other) noexcept {
        std::swap(mark_, other.mark_);
        return *this;
    }
    ~Lift();

private:
    Ref<Raised> mark_;
};

}  // namespace engine
