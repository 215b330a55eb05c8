#pragma once

#include <string>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/rewards/wheel/wheel_pointer.h"
#include "engine/audio/audio_source.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

class Roulette;

/// A field of the wheel: its colours say whether it is under the pointer, or has been chosen. Its children, all of
/// which may be missing, are "LabelSlice", "LabelSlicePosition", "Lights", "Shadow" and, at the field's end, "Knob"
/// with its number: a pin that moves the pointer.
class RouletteSlice : public Node {
public:
    static void Describe(engine::ClassBuilder<RouletteSlice>& type);

    int SliceId() const { return id_; }
    bool IsCurrent() const { return isCurrent_; }
    bool IsSelected() const { return isSelected_; }

    virtual void Init(Roulette& wheel, int id);
    virtual void ResetSlice();
    virtual void UpdateSlice();
    virtual engine::Color GetSliceColor() const;
    virtual std::string GetLabelText() const { return std::to_string(id_); }
    virtual void OnSelected() {}
    /// One that was chosen lights up, the others lie in the shade.
    virtual void HighlightSelectedSlice();

    void SetCurrent(bool isCurrent);
    void SetSelected();
    void ShowPosition(bool show) const;

protected:
    using Colors = std::vector<engine::Color>;
    /// One for each field, and over again.
    Colors normalColor_{engine::Color::White()}, currentColor_{engine::Color::White()},
        selectedColor_{engine::Color::White()};

private:
    void ShowColor();

    int id_ = 0;
    bool isCurrent_ = false, isSelected_ = false;
    engine::Ref<engine::TextRenderer> label_, labelPosition_;
    engine::Ref<engine::SpriteRenderer> sprite_;
    engine::Ref<engine::SceneObject> lights_, shadow_;
};

/// The pointer, which is heard as well. Its sparks are "FlipperFX".
class RouletteFlipper : public WheelPointer {
public:
    static void Describe(engine::ClassBuilder<RouletteFlipper>& type);

    void Init(const Roulette& wheel);
    /// A pin has hit it.
    void Kick();
    /// A kick without a sound.
    void Animate();
    void SetFlipperParticleGravity(float value);

protected:
    void OnAwake() override;
    void OnDie() override;

private:
    void PlayFlipperFX();

    engine::Ref<const Roulette> wheel_;
    engine::Ref<engine::AudioSource> impact_;  ///< the same each time
    std::string impactSound_ = "roulette-flipper-impact";
    bool isImpactSoundCommon_ = true;
    int minBurst_ = 10, maxBurst_ = 20;
    float effectsTimeThreshold_ = 0;  ///< seconds between two knocks that are heard
    double lastEffectsTime_ = -1;
};

/// A wheel of fortune that turns as if it had weight: it gathers speed, runs until somebody says where it has to stop,
/// and gets there by itself.
///   wheel->SpinRandom(5, 10);
///   wheel->StopAt(prize);        // any time later
/// Its child "RouletteBody" turns, with the fields below it in their order; "RouletteFlipper" is the pointer above it.
class Roulette : public Node {
public:
    /// How fast it turns, or will once it plays.
    enum class AnimationState {
        Acceleration,
        Stable,  ///< at the full speed of the spin
        Deceleration,
        Constant,  ///< as SetVelocity says
    };

    static void Describe(engine::ClassBuilder<Roulette>& type);

    /// With a power of 1 and more; 10 is the usual most.
    void Spin(int power, float accelerationSeconds);
    /// A power from `min` up to, not including, `max`.
    void SpinRandom(int min, int max);
    /// At once from full speed, also while it gathers speed. Nothing for a field that there isn't, or when it slows
    /// down already.
    void StopAt(int sliceId);
    void StopAtRandom();
    virtual void Play();
    /// At once, where it is.
    virtual void Stop();
    void Pause();
    void Resume();

    /// Turns so fast, in degrees a second, until StopAt.
    void SetVelocity(float velocity);
    /// At once.
    void SnapTo(int sliceId);
    void SnapToCurrent();
    /// How far the field has to go until it is under the pointer; below 0 when it has just passed.
    float SliceAngle(int sliceId) const;
    /// The numbers of the fields, for whoever builds one.
    void ShowPositions(bool show);
    void TogglePositions() { ShowPositions(!isShowingPositions_); }
    bool IsShowingPositions() const { return isShowingPositions_; }

    bool IsPlaying() const { return run_ != Run::Standing; }
    bool IsClockwise() const { return isClockwise_; }
    float Velocity() const { return velocity_; }
    bool IsHighPowerSpin() const { return velocity_ > maxVelocity_; }
    float FlipperLimit() const { return flipperLimit_; }
    float FlipperDrag() const { return flipperDrag_; }
    int Slices() const { return slices_; }
    const std::vector<RouletteSlice*>& SliceList() const { return sliceList_; }
    RouletteSlice* CurrentSlice() const { return currentSlice_; }
    RouletteFlipper* Flipper() const { return flipper_.Get(); }

    Kestrow::SDK::React::Event<> OnSpined;   ///< it begins to turn
    Kestrow::SDK::React::Event<> OnSpinMax;  ///< it runs at full speed
    Kestrow::SDK::React::Event<RouletteSlice*> OnSliceSelected;
    Kestrow::SDK::React::Event<> OnEndedSpinning;

protected:
    void OnAwake() override;
    void Frame() override;

private:
    enum class Run { Standing, Turning, Paused };

    void Accelerate(float seconds);
    void Decelerate(float seconds);
    void BeginDeceleration();
    void Turn(float degrees);
    void FindCurrentSlice();
    void OnPinPassed(int pin);

    // As its template says. Speeds are degrees a second.
    bool playOnAwake_ = false, isClockwise_ = true;
    int slices_ = 12, maxSlowDownTurns_ = 6;
    float defaultVelocity_ = 140, maxVelocity_ = 140, minVelocity_ = 10;
    float flipperDrag_ = -200, flipperLimit_ = 60;

    engine::Ref<engine::TurningBody> body_;
    engine::Ref<RouletteFlipper> flipper_;
    std::vector<RouletteSlice*> sliceList_;  ///< below this object, and gone with it
    std::vector<float> sliceAngles_;         ///< where each is on the body
    RouletteSlice* currentSlice_ = nullptr;

    bool isShowingPositions_ = false;
    Run run_ = Run::Standing;
    AnimationState state_ = AnimationState::Stable;
    float velocity_ = 0;
    float cruiseVelocity_ = 0, power_ = 1;  ///< of the present spin
    float accelerationTime_ = 0, elapsed_ = 0;
    int targetSlice_ = -1;  ///< -1: it may run on
    float targetAngle_ = 0, turnedAngle_ = 0;
};

}  // namespace KestrowLib
