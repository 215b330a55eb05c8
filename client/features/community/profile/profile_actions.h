#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/profile/profile_record.h"
#include "client/screens/views/kit/button.h"

namespace KestrowLib {

/// The buttons of another player's card: what can be done with them depends on how the two stand to each other.
class ProfileActions : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ProfileActions>& type);

    void Show(const ProfileRecord& profile);
    /// Others are to be seen now; or what was asked for is done, and the card isn't needed any more.
    Kestrow::SDK::React::Event<> OnChanged, OnDone;

private:
    enum class Friendship { Ask, TakeBack, Accept };

    void ShowFriendship();
    void OnRequestsKnown();
    void OnFriendsKnown();
    void ShowBlock();
    void Challenge();
    void ChangeFriendship();
    void Write();
    engine::Task<> ToggleBlock();

    engine::Ref<Kestrow::SDK::UI::Button> buttonChallenge_;
    engine::Ref<engine::SceneObject> buttonFriendRequest_, buttonWrite_;
    engine::Ref<engine::SpriteRenderer> challengeFace_;
    std::shared_ptr<const engine::Sprite> firstFace_, secondFace_;  ///< only one button is what to touch next
    engine::Ref<LocalizedLabel> labelChallenge_, labelFriendRequest_, labelBlock_;
    engine::Ref<engine::TextRenderer> labelPrice_;
    ProfileRecord profile_;
    Friendship friendship_ = Friendship::Ask;
    bool isFriend_ = false, isBlocked_ = false, isBlocking_ = false;
};

}  // namespace KestrowLib
