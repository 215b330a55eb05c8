/*
 * Plays a skeleton's animations by id, by first turning the id into the name that the skeleton
 * knows. With a data asset, only the names listed there count and are kept in a map; without one,
 * the skeleton's own animations are searched on each request. OnAwake builds the map before
 * OnStart may play the first animation, and a new asset builds it afresh. A failed lookup is
 * logged and leaves running what plays at the time.
 */
#include "client/screens/fx/players/animation_player.h"

#include <ranges>

#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/anim/skeleton_player.h"

namespace Kestrow::SDK::Animation {

using Extensions::StringExtensions::EqualsIgnoreCase;

void SkeletonAnimationPlayer::Describe(engine::ClassBuilder<SkeletonAnimationPlayer>& type) {
    type.Base<Actor>()
        .Field("animationDataAsset", &SkeletonAnimationPlayer::animationDataAsset_)
        .Field("playOnWake", &SkeletonAnimationPlayer::playOnWake_)
        .Field("animationId", &SkeletonAnimationPlayer::animationId_)
        .Field("loop", &SkeletonAnimationPlayer::loop_);
}

void SkeletonAnimationPlayer::OnAwake() {
    Actor::OnAwake();
    CreateMapFromAsset();
}

void SkeletonAnimationPlayer::SetAnimationDataAsset(std::shared_ptr<const AnimationDataAsset> asset) {
    animationDataAsset_ = std::move(asset);
    CreateMapFromAsset();
}

void SkeletonAnimationPlayer::CreateMapFromAsset() {
    animationAssetMap_.clear();
    if (!animationDataAsset_) return;
    for (const std::string& name : animationDataAsset_->Data) {
        // The letter case is ignored for the id, but the name is kept as written: "idleState" is
        // stored under IDLESTATE. A later name for the same id replaces the earlier one.
        if (const auto id = Extensions::EnumExtensions::TryParse(name, engine::TypeOf<AnimationId>(), true))
            animationAssetMap_[AnimationId(*id)] = name;
        else
            AnimationLogger::Skeleton().Error()(
                "Error: CreateMapFromAsset found a null AnimationID for GameObject: {0}. Please check assets",
                Object().Name());
    }
}

void SkeletonAnimationPlayer::OnStart() {
    Actor::OnStart();
    // Listening starts before the first Play, so that events of that animation are heard as well.
    if (auto* player = Skeleton())
        player->OnEvent(
            engine::Delegate<void(const std::string&)>::Of<&SkeletonAnimationPlayer::OnUserDefinedEvent>(this));
    if (playOnWake_) Play(animationId_, loop_);
}

engine::SkeletonPlayer* SkeletonAnimationPlayer::Skeleton() const { return Get<engine::SkeletonPlayer>(); }

std::string SkeletonAnimationPlayer::FindName(AnimationId id) const {
    const auto* player = Skeleton();
    const auto mapped = animationAssetMap_.find(id);
    if (mapped != animationAssetMap_.end()) return mapped->second;
    // Searched from the end, so the last match wins, just as in the map. With an asset set this is
    // skipped, and an id that it doesn't list counts as not found even if the skeleton has such an
    // animation.
    if (!animationDataAsset_ && player && player->GetSkeleton())
        for (const auto& animation : std::views::reverse(player->GetSkeleton()->Animations()))
            if (EqualsIgnoreCase(animation.name, NameOf(id))) return animation.name;
    AnimationLogger::Skeleton().Error()("Error finding animation asset for animation id {0} on GameObject {1}",
                                        std::string(NameOf(id)), Object().Name());
    return {};
}

void SkeletonAnimationPlayer::Play(AnimationId id, bool loop, int trackIndex) {
    const std::string name = FindName(id);
    // Tracks above 0 play over the rest; 0 and below go to the main one.
    if (auto* player = Skeleton(); player && !name.empty())
        trackIndex > 0 ? player->PlayOver(trackIndex, name, loop) : player->Play(name, loop);
}

void SkeletonAnimationPlayer::PlayQueued(AnimationId id, bool loop, float delay, int trackIndex) {
    const std::string name = FindName(id);
    if (auto* player = Skeleton(); player && !name.empty())
        trackIndex > 0 ? player->QueueOver(trackIndex, name, loop, delay) : player->Queue(name, loop, delay);
}

void SkeletonAnimationPlayer::Stop(std::optional<AnimationId>) {
    if (auto* player = Skeleton()) player->Rest();
}

bool SkeletonAnimationPlayer::IsPlaying() const { return Skeleton() && !Skeleton()->Current().empty(); }

bool SkeletonAnimationPlayer::IsPlaying(AnimationId id) const {
    // Comparing with the id's own name is enough, as the names that get played differ from it in
    // letter case at most.
    return Skeleton() && EqualsIgnoreCase(Skeleton()->Current(), NameOf(id));
}

void AnimationDataAsset::Describe(engine::ClassBuilder<AnimationDataAsset>& type) {
    type.Base<DataAsset>().Field("data", &AnimationDataAsset::Data);
}

}  // namespace Kestrow::SDK::Animation
