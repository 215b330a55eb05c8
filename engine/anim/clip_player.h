#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/anim/animation_clip.h"
#include "engine/scene/component.h"

namespace engine {

/// Plays the clips of its object, one at a time. The first one of its file is the default.
///   {"class": "ClipPlayer", "clips": ["clips/open", "clips/close"], "playOnStart": true}
class ClipPlayer : public Component {
public:
    using Clip = std::shared_ptr<const AnimationClip>;
    static void Describe(ClassBuilder<ClipPlayer>& type);

    /// Under its own name unless told otherwise. One of the same name makes room for it.
    void Add(Clip clip, std::string name = {});
    /// None when it has no clip at all.
    Clip DefaultClip() const { return clips_.empty() ? nullptr : clips_.front(); }

    /// From the beginning, or at a speed below 0 from the end backwards. Without a name the default one. False when
    /// there is no such clip.
    bool Play(std::string_view name = {}, float speed = 1);
    /// Everything stays as it is then.
    void Stop() { motion_ = nullptr; }
    bool IsPlaying() const { return motion_ != nullptr; }
    /// The name of the clip that plays; empty for none.
    std::string Current() const;
    void SetSpeed(float speed) { speed_ = speed; }
    /// Of the clip that plays: 0 is its beginning, 1 its end.
    void SetNormalizedTime(float time);

protected:
    void FirstFrame() override;
    void Frame() override;

private:
    std::vector<std::shared_ptr<const AnimationClip>> clips_;
    std::vector<std::pair<std::string, Clip>> named_;  ///< added by the program under other names
    bool playOnStart_ = false;
    float speed_ = 1;
    std::shared_ptr<ClipMotion> motion_;
};

}  // namespace engine
