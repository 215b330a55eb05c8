#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/anim/skeleton.h"
#include "engine/base/delegate.h"
#include "engine/gfx/mesh.h"
#include "engine/math/matrix.h"
#include "engine/render/renderer.h"

namespace engine {

struct Sprite;

/// Shows a skeleton and plays its animations. One object, one place in the drawing order, however many parts it has.
class SkeletonPlayer : public Renderer {
public:
    static void Describe(ClassBuilder<SkeletonPlayer>& type);

    const std::shared_ptr<const Skeleton>& GetSkeleton() const { return skeleton_; }
    void SetSkeleton(std::shared_ptr<const Skeleton> skeleton);

    /// False, and no change, when there is no such animation.
    bool Play(std::string_view name, bool loop = false);
    /// So many seconds after the end of the current one; an endless one ends with its present turn then.
    bool Queue(std::string_view name, bool loop = false, float delay = 0);
    /// Lets go of the current pose within so many seconds.
    void Rest(float mix = 0);
    /// Empty while nothing plays. The last pose of an animation that ended stays.
    const std::string& Current() const { return current_; }

    // Beside all that: animations on tracks of their own, numbered from 1 on. They take over the parts that they have
    // keys for, the higher ones from the lower ones, until their track rests.

    /// False, and no change, when there is no such animation.
    bool PlayOver(int track, std::string_view name, bool loop = false);
    /// After the one that plays there.
    bool QueueOver(int track, std::string_view name, bool loop = false, float delay = 0);
    void RestOver(int track);

    /// Below 0 it runs backwards and ends at its beginning.
    void SetSpeed(float speed) { speed_ = speed; }
    /// Goes on from another place of the current animation: 0 is its beginning, 1 its end.
    void SetNormalizedTime(float time);

    /// False, and no change, when there is no such skin.
    bool SetSkin(std::string_view name);
    /// Empty for a figure as its skeleton has it.
    const std::string& Skin() const { return skin_; }
    /// Gives one part another picture, whatever the skin says.
    void SetPartSprite(std::string_view part, std::shared_ptr<const Sprite> sprite);
    /// Paints a black and white part in two colours; one that is none stays as it was. Its alpha stays, too.
    void SetPartColors(std::string_view part, const engine::Color* light, const engine::Color* dark);

    /// An animation reached its end; each turn of a looped one counts.
    void OnCompleted(Delegate<void(const std::string&)> listener) { completed_.push_back(std::move(listener)); }
    void RemoveCompleted(const Delegate<void(const std::string&)>& listener) { std::erase(completed_, listener); }
    /// An event of the animation, by its name.
    void OnEvent(Delegate<void(const std::string&)> listener) { events_.push_back(std::move(listener)); }
    void RemoveEvent(const Delegate<void(const std::string&)>& listener) { std::erase(events_, listener); }

    Rect LocalBounds() const override;
    void Draw(const DrawContext& context) override;

protected:
    void Created() override;
    void Frame() override;

private:
    struct Pose {
        Vec2 position, scale{1, 1};
        float angle = 0, alpha = 1;
        std::shared_ptr<const Sprite> sprite;
    };
    struct Queued {
        std::string name;
        bool loop;
        float delay;
    };

    struct Overlay {
        const Skeleton::Animation* animation = nullptr;
        bool loop = false;
        float time = 0;
        std::vector<Queued> queue = {};
    };

    void Begin(const Skeleton::Animation& animation, bool loop);
    void AdvanceOver(int track, float seconds);
    void Apply(const Skeleton::Animation& animation, float time);
    void Mix();
    void Advance(float seconds);
    /// True when it has just ended, and nothing else has begun.
    bool AdvanceCurrent(float seconds);
    void Sample();
    void Tell(const std::vector<Delegate<void(const std::string&)>>& listeners, const std::string& name);
    std::shared_ptr<const Sprite> FindSprite(const std::string& name) const;

    std::shared_ptr<const Skeleton> skeleton_;
    std::string firstAnimation_;
    std::string skin_;
    const Skeleton::Animation* animation_ = nullptr;
    std::string current_;
    bool loop_ = false;
    float time_ = 0;
    float speed_ = 1;
    float mix_ = 0;  ///< seconds left in which the old pose fades into the new one
    float mixLength_ = 0;
    std::vector<Queued> queue_;
    std::map<int, Overlay> overlays_;
    std::vector<Pose> pose_, mixFrom_;
    std::vector<std::shared_ptr<const Sprite>> skinSprites_;
    std::vector<engine::Color> skinTints_;
    std::unordered_map<const std::string*, std::shared_ptr<const Sprite>> shown_;  ///< of the animations, by the name
    std::vector<MaterialParameters> partColors_;  ///< empty for those in their own colours
    std::vector<Delegate<void(const std::string&)>> completed_, events_;
    Mesh mesh_;
    std::vector<Matrix> matrices_;
};

}  // namespace engine
