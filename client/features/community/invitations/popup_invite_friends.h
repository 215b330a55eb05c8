#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/cell_list.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/legacy_ui/menus/corner_menu.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// Somebody whom the player knows from the social network, and who doesn't play yet.
struct FacebookFriend : ServerObjectWrapper<FacebookFriend> {
    std::string id, name, urlImage;
    bool selected = false;

    void UpdateObject(const ServerObject& source);
};

/// The way to the invitations in the corner menu of older screens.
class InviteCornerButton : public CornerMenuButton {
public:
    static void Describe(engine::ClassBuilder<InviteCornerButton>& type) { type.Base<CornerMenuButton>(); }

protected:
    void OnAwake() override;
};

/// One of them. A tap chooses, or leaves out.
class InviteFriendsFriendWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<InviteFriendsFriendWidget>& type);

    /// Which the list has as long as the row shows it.
    void Init(const FacebookFriend& shown, std::function<void()> onTouched);

protected:
    void OnAwake() override;

private:
    engine::Ref<engine::TextRenderer> labelName_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> avatar_;
    engine::Ref<engine::SceneObject> checkBoxSelect_;
    engine::Ref<Kestrow::SDK::UI::Button> button_;
    std::function<void()> onTouched_;
};

class InviteFriendsList : public UI::Friends::CellList {
public:
    static void Describe(engine::ClassBuilder<InviteFriendsList>& type) { type.Base<CellList>(); }

    std::vector<FacebookFriend> friends;
    std::function<void()> onChanged;

protected:
    int CellCount() const override { return int(friends.size()); }
    void ShowCell(engine::SceneObject& cell, int index) override;
};

}  // namespace KestrowLib

/// Invites friends of the social network to the game. All are chosen at first. The network takes fifty at a time; each
/// group goes when the player has read what became of the one before, also when this is closed by then.
class PopupInviteFriends : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupInviteFriends>& type);
    /// Once the player is logged in there; others are told how they get so far.
    static void Open();

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

private:
    void RequestFriends();
    void Say(const char* key);
    void CheckAll();
    void ShowChoice();
    int GetNumFriendsChecked() const;
    void Cancel();
    engine::Task<> InviteFriends();

    engine::Ref<KestrowLib::InviteFriendsList> listFriends_;
    engine::Ref<KestrowLib::LocalizedLabel> labelFacebook_, labelInvite_, labelPlaying_;
    engine::Ref<Kestrow::SDK::UI::Button> buttonClose_, buttonInvite_, buttonSelectAll_;
    engine::Ref<engine::SceneObject> checkBoxSelectAll_;
    bool isSending_ = false;
};
