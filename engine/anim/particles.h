#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/random.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/sprite.h"
#include "engine/render/renderer.h"

namespace engine {

/// Many small pictures that fly and fade: confetti, sparks, smoke.
class ParticleEmitter : public Renderer {
public:
    static void Describe(ClassBuilder<ParticleEmitter>& type);

    struct Particle {
        Vec2 position, velocity;
        float life = 0, age = 0;
        float angle = 0, spin = 0, size = 1;
        int sprite = 0;
        engine::Color color;
    };

    /// Gives off particles for `duration`, or without end when it loops.
    void Play();
    /// What flies already flies on.
    void Stop() { playing_ = false; }
    /// At once, around a place in this object's own space.
    void Emit(int count, Vec2 place = {});
    bool IsPlaying() const { return playing_ || !particles_.empty(); }
    /// The particles' places and speeds are in this object's own space.
    std::vector<Particle>& Particles() { return particles_; }

    // For those that begin from now on.
    void SetLoop(bool loop) { loop_ = loop; }
    void SetDuration(float seconds) { duration_ = seconds; }
    void SetLifeTime(float seconds) { life_ = {seconds, seconds}; }
    void SetCapacity(int particles) { capacity_ = particles; }
    void SetRate(float perSecond) { rate_ = perSecond; }
    /// The same ones come again after the same seed.
    void SetSeed(std::uint64_t seed) { random_.emplace(seed); }

    // For all of them.
    void SetPlaybackSpeed(float times) { playbackSpeed_ = times; }
    void SetGravityModifier(float times) { gravityModifier_ = times; }

    Rect LocalBounds() const override { return {-200, -200, 400, 400}; }
    void Draw(const DrawContext& context) override;

protected:
    void EnabledChanged(bool isEnabled) override;
    void Frame() override;

private:
    std::vector<std::shared_ptr<const Sprite>> sprites_;
    std::vector<engine::Color> colors_;
    bool playOnStart_ = false;  ///< each time that it is switched on
    bool loop_ = false;
    int burst_ = 0;   ///< at once when it starts
    float rate_ = 0;  ///< in a second
    float duration_ = 1;
    Vec2 life_{0.6f, 1.2f};  ///< least and most, as all pairs
    Vec2 speed_{100, 300};
    Vec2 direction_{0, 360};  ///< degrees
    Vec2 size_{0.6f, 1};
    Vec2 spin_{-180, 180};
    Vec2 gravity_;
    Vec2 area_;  ///< they begin anywhere in it
    float drag_ = 0;
    int capacity_ = 200;

    float playbackSpeed_ = 1;
    float gravityModifier_ = 1;
    std::optional<Random> random_;  ///< none: the game's
    bool playing_ = false;
    float time_ = 0;
    float owed_ = 0;
    std::vector<Particle> particles_;
    std::vector<Mesh> meshes_;
};

}  // namespace engine
