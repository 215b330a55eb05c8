#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/data_asset.h"
#include "engine/base/delegate.h"
#include "engine/gfx/sprite_collection.h"
#include "engine/scene/component.h"

namespace engine {

/// How a clip of pictures goes on at its end. The numbers are stored in data.
enum class SpriteWrap {
    Loop,
    LoopSection,  ///< from `loopStart` on
    Once,         ///< stays on the last picture
    PingPong,
    Single = 4,  ///< only the first picture
    RandomLoop,  ///< begins anywhere
};
std::vector<EnumValue> EnumNames(SpriteWrap*);

struct SpriteClip {
    static void Describe(ClassBuilder<SpriteClip>& type);
    struct Frame {
        static void Describe(ClassBuilder<Frame>& type) {
            type.Field("sprite", &Frame::sprite).Field("event", &Frame::event);
        }
        std::string sprite;  ///< the name of a picture
        std::string event;   ///< what is told as it comes
    };
    bool IsLooping() const;

    std::string name;
    float framesPerSecond = 30;
    SpriteWrap wrapMode = SpriteWrap::Loop;
    int loopStart = 0;
    std::vector<Frame> frames;
};

/// Clips of pictures that follow one another. A data asset:
///   {"class": "SpriteAnimation", "clips": [{"name": "Roll", "wrapMode": "Once",
///        "frames": [{"sprite": "die_1"}, {"sprite": "die_2", "event": "hit"}]}]}
class SpriteAnimation : public DataAsset {
public:
    static void Describe(ClassBuilder<SpriteAnimation>& type) {
        type.Base<DataAsset>().Field("clips", &SpriteAnimation::Clips);
    }
    std::vector<SpriteClip> Clips;
};

/// Shows clips of pictures on the SpriteRenderer of its object.
class SpriteAnimator : public Component {
public:
    /// Holds the library that it belongs to.
    using Clip = std::shared_ptr<const SpriteClip>;
    using Listener = Delegate<void(const std::string&)>;
    static void Describe(ClassBuilder<SpriteAnimator>& type);

    const std::shared_ptr<const SpriteAnimation>& Library() const { return library_; }
    void SetLibrary(std::shared_ptr<const SpriteAnimation> library);
    /// Its pictures come from here, not from those of the game; none goes back to these.
    void SetCollection(std::shared_ptr<const SpriteCollection> collection) { collection_ = std::move(collection); }
    /// None for an unknown name.
    Clip FindClip(std::string_view name) const;
    /// The first of the library unless another one was named.
    Clip DefaultClip() const;
    void SetDefaultClip(std::string name) { defaultClip_ = std::move(name); }

    /// From a moment of the clip, in seconds. None plays the default one.
    void Play(Clip clip = {}, float fromSeconds = 0);
    void PlayFromFrame(const Clip& clip, int frame);
    /// Shows it, and goes on from there when it plays. Its event isn't told.
    void SetFrame(int frame);
    /// It stays on the present picture.
    void Stop() { isPlaying_ = false; }
    void StopAndResetFrame();

    bool IsPlaying() const { return isPlaying_; }
    const Clip& CurrentClip() const { return clip_; }
    int CurrentFrame() const { return frame_; }

    /// The events of the pictures, as they come.
    void OnEvent(Listener listener) { events_.push_back(std::move(listener)); }
    void RemoveEvent(const Listener& listener) { std::erase(events_, listener); }
    /// A clip that doesn't loop has shown its last picture; by its name.
    void OnCompleted(Listener listener) { completed_.push_back(std::move(listener)); }
    void RemoveCompleted(const Listener& listener) { std::erase(completed_, listener); }

protected:
    void FirstFrame() override;
    void Frame() override;

private:
    /// The picture that belongs to the number of pictures since the start.
    int FrameAt(int step) const;
    bool HasEnded(int step) const;
    void Show(int frame);
    static void Tell(const std::vector<Listener>& listeners, std::string text);

    std::shared_ptr<const SpriteAnimation> library_;
    std::shared_ptr<const SpriteCollection> collection_;
    std::string defaultClip_;
    bool playOnStart_ = false;

    Clip clip_;
    bool isPlaying_ = false;
    double time_ = 0;  ///< in pictures
    int step_ = 0;
    int frame_ = 0;
    std::vector<Listener> events_, completed_;
};

}  // namespace engine
