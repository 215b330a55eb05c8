/*
 * Plays a skeleton's animations by id. The id becomes a fixed name, FindName looks for it among
 * the animations of the skeleton on the same object, and the skeleton player is given the
 * skeleton's own spelling. When nothing is found, what plays now goes on.
 */
#include "client/fx/animation_player.h"

#include <algorithm>

#include "engine/anim/skeleton_player.h"

namespace Kestrow::SDK::Animation {

void SkeletonAnimationPlayer::Describe(engine::ClassBuilder<SkeletonAnimationPlayer>& type) {
    type.Base<engine::Component>();
}

engine::SkeletonPlayer* SkeletonAnimationPlayer::Skeleton() const { return Get<engine::SkeletonPlayer>(); }

std::string SkeletonAnimationPlayer::FindName(AnimationId id) const {
    const auto* player = Skeleton();
    if (!player || !player->GetSkeleton()) return {};
    const std::string_view wanted = NameOf(id);
    for (const auto& animation : player->GetSkeleton()->Animations()) {
        // Only the skeleton's letters are raised, so the wanted name must be upper case already:
        // DiceRoll matches DICEROLL. Lengths count too, so DiceRollEnd1 does not.
        const bool same = std::equal(animation.name.begin(), animation.name.end(), wanted.begin(), wanted.end(),
                                     [](char a, char b) { return (a >= 'a' && a <= 'z' ? a - 32 : a) == b; });
        if (same) return animation.name;
    }
    return {};
}

void SkeletonAnimationPlayer::Play(AnimationId id, bool loop) {
    if (const std::string name = FindName(id); !name.empty()) Skeleton()->Play(name, loop);
}

void SkeletonAnimationPlayer::PlayQueued(AnimationId id, bool loop, float delay) {
    if (const std::string name = FindName(id); !name.empty()) Skeleton()->Queue(name, loop, delay);
}

void SkeletonAnimationPlayer::Stop() {
    if (auto* player = Skeleton()) player->Rest();
}

}  // namespace Kestrow::SDK::Animation
