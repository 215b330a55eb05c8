#include "client/features/rooms/popup_invite_to_table.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/neighbours/i_toasts.h"

namespace KestrowLib {

void PopupInviteToTable::Describe(engine::ClassBuilder<PopupInviteToTable>& type) { type.Base<Popup>(); }

void PopupInviteToTable::OnStart() {
    Popup::OnStart();
    friends_ = GetChildWidget<InvitedFriends>("Friends");
    if (friends_) friends_->Init({});
    invite_ = OnChildTouched("ButtonInvite", [this] { Invite(); });
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnChildTouched("ButtonLink", [this] {
        const auto room = IGameServerClient::Current().GetLastJoinedRoom();
        if (friends_ && room) friends_->ShareLink(RoomInfo::Current().BetCoins, room->maxUsers);
    });
}

/// There is somebody to ask once a friend is chosen.
void PopupInviteToTable::OnUpdate() {
    Popup::OnUpdate();
    const bool isNobodyChosen = !friends_ || friends_->Nicknames().empty();
    if (invite_ && invite_->Disabled() != isNobodyChosen) invite_->Enable(!isNobodyChosen);
}

void PopupInviteToTable::Invite() {
    const std::vector<std::string> names = friends_->Nicknames();
    GameClient* const client = GameClient::Get();
    if (!client || !client->Rooms().RequestInviteToTable(names)) return;
    IToasts::Current().FireInfoToast("",
                                     ILocales::Current().Get("PopupError.InviteFriendsSuccess", {int(names.size())}));
    Close();
}

}  // namespace KestrowLib
