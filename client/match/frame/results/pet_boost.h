#pragma once

#include "client/base/core/game_names.h"
#include "client/match/frame/results/end_game_reward_icon.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/fx/players/animation_player.h"

namespace TandrelRudivirod::Presentation {

/// The player's pet brings what it has added to the rewards: it shows itself, flies to the first reward that it has
/// raised and bursts there. Only seen when there is a pet.
class PetBoost : public Actor {
public:
    using Icons = std::vector<Ref<EndGameRewardIcon>>;

    static void Describe(ClassBuilder<PetBoost>& type);

    /// With the pet's picture, once that is there or can't be had.
    engine::Task<> Show(std::string picture, Icons icons);
    /// All reward icons show and count what has been added, whether the pet has arrived or not. Once.
    void Finish(const Icons& icons);

private:
    using Picture = Kestrow::SDK::UI::RemoteImage;

    engine::Task<> PlayPetBoostAnimation();
    void Explode();
    static void Play(const Ref<SceneObject>& figure, Kestrow::Game::Animation::AnimationId animation);

    Ref<engine::Transform> protectorFrameObject_, protectorBoostObject_, explosionObject_;
    Ref<Picture> protectorFrameImage_, protectorBoostImage_;
    Ref<SceneObject> boostSkeleton_, bonusTextSkeleton_, explosionSkeleton_;
    Ref<SceneObject> boostAnimObj_;  ///< all of it
    Icons icons_;
    bool isFinished_ = false;
};

}  // namespace TandrelRudivirod::Presentation
