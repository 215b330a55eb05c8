/*
 * Simulates and draws short-lived sprites. Play and Frame feed Emit, which rolls each new
 * particle's values into particles_; Frame then moves and ages the whole list and drops the
 * expired, and Draw turns the rest into one mesh per sprite. Emission keeps its own clock in time_
 * and owed_, so particles in flight go on after it ends.
 */
#include "engine/anim/particles.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/gfx/draw_list.h"
#include "engine/gfx/sprite_mesh.h"
#include "engine/render/render_system.h"

namespace engine {

void ParticleEmitter::Describe(ClassBuilder<ParticleEmitter>& type) {
    type.Base<Renderer>()
        .Field("sprites", &ParticleEmitter::sprites_)
        .Field("colors", &ParticleEmitter::colors_)
        .Field("playOnStart", &ParticleEmitter::playOnStart_)
        .Field("loop", &ParticleEmitter::loop_)
        .Field("burst", &ParticleEmitter::burst_)
        .Field("rate", &ParticleEmitter::rate_)
        .Field("duration", &ParticleEmitter::duration_)
        .Field("life", &ParticleEmitter::life_)
        .Field("speed", &ParticleEmitter::speed_)
        .Field("direction", &ParticleEmitter::direction_)
        .Field("size", &ParticleEmitter::size_)
        .Field("spin", &ParticleEmitter::spin_)
        .Field("gravity", &ParticleEmitter::gravity_)
        .Field("area", &ParticleEmitter::area_)
        .Field("drag", &ParticleEmitter::drag_)
        .Field("capacity", &ParticleEmitter::capacity_);
}

// Clearing before Play keeps particles left from the last time the object was on from reappearing;
// Play alone lets them fly on.
void ParticleEmitter::EnabledChanged(bool isEnabled) {
    Renderer::EnabledChanged(isEnabled);
    if (!isEnabled || !playOnStart_) return;
    particles_.clear();
    Play();
}

void ParticleEmitter::Play() {
    playing_ = true;
    time_ = owed_ = 0;
    Emit(burst_);
}

// Stops at capacity_, and what does not fit is dropped, not owed: with 190 of 200 flying, a count
// of 30 adds 10. The rolls follow a fixed order, which a seeded random_ needs to give the same
// particles again; a new or moved roll changes what a seed gives.
void ParticleEmitter::Emit(int count, Vec2 place) {
    Random& random = random_ ? *random_ : Application::Current().Random();
    const auto between = [&](Vec2 range) { return random.Between(range.x, range.y); };
    for (int i = 0; i < count && int(particles_.size()) < capacity_; ++i) {
        Particle particle;
        const float angle = between(direction_) * DegreesToRadians;
        particle.velocity = Vec2{std::cos(angle), std::sin(angle)} * between(speed_);
        particle.position = place + area_ * Vec2{random.Unit() - 0.5f, random.Unit() - 0.5f};
        particle.life = between(life_);
        particle.size = between(size_);
        particle.spin = between(spin_);
        particle.angle = random.Between(0.f, 360.f);
        particle.sprite = random.Below(int(sprites_.size()));
        particle.color =
            colors_.empty() ? engine::Color::White() : colors_[std::size_t(random.Below(int(colors_.size())))];
        particles_.push_back(particle);
    }
}

void ParticleEmitter::Frame() {
    const float seconds = Application::Current().Clock().Delta() * playbackSpeed_;
    if (playing_) {
        time_ += seconds;
        // The fraction of a particle is carried over, so slow rates still come out: at 30 a second
        // and 0.05 seconds, 1.5 are owed, 1 is emitted and 0.5 stays.
        owed_ += rate_ * seconds;
        Emit(int(owed_));
        owed_ -= std::floor(owed_);
        if (time_ >= duration_ && !loop_) playing_ = false;
    }
    // An exponential damps the same over two half steps as over one whole step, so drag does not
    // depend on the frame rate.
    const float kept = std::exp(-drag_ * seconds);
    for (Particle& particle : particles_) {
        particle.age += seconds;
        particle.velocity = (particle.velocity + gravity_ * (gravityModifier_ * seconds)) * kept;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleEmitter::Draw(const DrawContext& context) {
    if (particles_.empty() || sprites_.empty()) return;
    meshes_.resize(sprites_.size());
    for (Mesh& mesh : meshes_) mesh.Clear();
    for (const Particle& particle : particles_) {
        const auto& sprite = sprites_[std::size_t(particle.sprite)];
        if (!sprite || !sprite->texture) continue;
        Mesh& mesh = meshes_[std::size_t(particle.sprite)];
        const std::size_t first = mesh.vertices.size();
        // Alpha stays full for three quarters of the life and then falls towards 0: at nine tenths
        // of it, left is 0.1 and fade 0.4.
        const float left = 1 - particle.age / particle.life;
        const float fade = std::min(1.f, left * 4);
        AddSprite(mesh, *sprite, sprite->Area(), Color32(particle.color.WithAlpha(particle.color.a * fade)));
        const float angle = particle.angle * DegreesToRadians;
        // Size and rotation in one vector: size 2 at 90 degrees gives (0, 2), which takes a vertex
        // at (1, 0) to (0, 2) from the particle's place.
        const Vec2 along = Vec2{std::cos(angle), std::sin(angle)} * particle.size;
        for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
            const Vec3 p = mesh.vertices[i].position;
            mesh.vertices[i].position = {particle.position.x + along.x * p.x - along.y * p.y,
                                         particle.position.y + along.y * p.x + along.x * p.y};
        }
    }
    DrawItem item = MakeItem(context, context.system.SpriteMaterial());
    for (std::size_t i = 0; i < meshes_.size(); ++i) {
        if (meshes_[i].IsEmpty()) continue;
        item.mesh = &meshes_[i];
        item.texture = sprites_[i]->texture.get();
        Submit(context, item);
    }
}

}  // namespace engine
