#pragma once

#include <vector>

#include "client/base/core/events/global_listeners.h"
#include "client/screens/legacy_ui/camera/sprite_camera.h"

namespace KestrowLib::UI {

struct OnScreenSizeChangedEvent;

/// Fits an older scene in another way where the device is of a certain size or shape. The first that matches counts.
class CameraMutator : public engine::Component, protected KestrowLib::Events::GlobalListeners {
public:
    enum class MutatorSelector { ByResolution, ByAspectRatio };
    enum class MutatorOperator { Equals, Greater, GreaterOrEquals, Lower, LowerOrEquals };

    struct MutatorOverride {
        AutoScaleMode autoScaleMode = AutoScaleMode::FitVisible;
        LetterBoxMode letterBoxMode = LetterBoxMode::DontOverride;
        static void Describe(engine::ClassBuilder<MutatorOverride>& type);
    };
    struct Mutator {
        MutatorSelector Selector = MutatorSelector::ByResolution;
        MutatorOperator Operator = MutatorOperator::Equals;
        /// In pixels, or a width and a height of that shape.
        engine::Vec2 Matcher;
        MutatorOverride Override;
        static void Describe(engine::ClassBuilder<Mutator>& type);

        bool IsMatch() const;
    };

    static void Describe(engine::ClassBuilder<CameraMutator>& type);

    void ApplyMutators();

protected:
    void Created() override;
    void Destroyed() override;

private:
    SpriteCamera* Camera() const { return applyToCamera_ ? applyToCamera_.Get() : SpriteCamera::Main(); }
    void OnScreenSizeChanged(const OnScreenSizeChangedEvent&) { ApplyMutators(); }

    std::vector<Mutator> mutators_;
    engine::Ref<SpriteCamera> applyToCamera_;  ///< none: the main camera's
};
std::vector<engine::EnumValue> EnumNames(CameraMutator::MutatorSelector*);
std::vector<engine::EnumValue> EnumNames(CameraMutator::MutatorOperator*);

struct OnCameraMutatorAppliedEvent : KestrowLib::Events::IManagedEvent {
    OnCameraMutatorAppliedEvent(SpriteCamera& camera, const CameraMutator::Mutator& mutator)
        : Camera(&camera), Mutator(mutator) {}
    SpriteCamera* Camera;
    CameraMutator::Mutator Mutator;
};
struct OnCameraMutatorDestroyedEvent : KestrowLib::Events::IManagedEvent {
    explicit OnCameraMutatorDestroyedEvent(SpriteCamera* camera) : Camera(camera) {}
    SpriteCamera* Camera;  ///< may be none
};

}  // namespace KestrowLib::UI
