#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/row_owner.h"
#include "client/features/community/profile/player_face.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/neighbours/i_friends.h"

namespace KestrowLib::UI::Friends {

/// A friend in a list: who it is, where they are, and what can be done at once.
class FriendListElementWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<FriendListElementWidget>& type);

    void Show(const FriendExtract& shown);
    std::int64_t FriendId() const { return friend_.Id; }

    /// The player wants to see what else there is to do.
    Kestrow::SDK::React::Event<FriendListElementWidget&> OnSelected;
    /// The button that asks for it.
    engine::SceneObject& MoreButton() const { return more_->Object(); }

protected:
    void OnAwake() override;

private:
    void Play();
    void Select() { OnSelected.InvokeSafe(*this); }
    void ShowPlayButton();
    void ShowGift();

    FriendExtract friend_;
    RowOwner owner_;
    engine::Ref<engine::TextRenderer> name_, place_, price_;
    engine::Ref<PlayerFace> face_;
    engine::Ref<engine::SpriteRenderer> ring_;
    engine::Ref<engine::SceneObject> hereMark_, busyMark_, awayMark_, star_, gift_;
    engine::Ref<Kestrow::SDK::UI::Button> card_, play_, more_;
    engine::Ref<LocalizedLabel> playLabel_;
};

}  // namespace KestrowLib::UI::Friends
