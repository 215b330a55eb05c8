#include "client/features/rooms/invited_friends.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/share_controller.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

constexpr int LinkTimeout = 30;  ///< seconds

/// Where a friend is whom nobody can invite from here.
std::optional<HostItem> FindOtherServer(const Friend& one) {
    const auto host = IConnectionStateService::Current().FindHostWithId(one.Server);
    return host && !host->IsCurrentHost() ? host : std::nullopt;
}

}  // namespace

void InvitedFriends::Describe(engine::ClassBuilder<InvitedFriends>& type) { type.Base<Node>(); }

void InvitedFriends::Init(const Challenge& challenge) {
    challenge_ = challenge;
    OnChildTouched("ButtonInviteFriendsFacebook", [this] { InviteByFacebook(); });
    RefreshSocialUI();
    auto& onFriendsUpdated = GameClient::Get()->Player().OnFriendsUpdated;
    onFriendsUpdated.RemoveListener<&InvitedFriends::RefreshSocialUI>(this);
    onFriendsUpdated.AddListener<&InvitedFriends::RefreshSocialUI>(this);
}

void InvitedFriends::RefreshSocialUI() {
    const std::vector<Friend>& friends = GameClient::Get()->Player().Friends;
    MiscExt::SetActive(GetChildSceneObject("PanelRight"), challenge_ || !friends.empty());
    MiscExt::SetActive(GetChildSceneObject("LabelNoFriends"), !challenge_ && friends.empty());
    const auto away = std::ranges::count(friends, false, &Friend::Online);
    SetChildText("LabelDisconnectedFriends", ILocales::Current().Get("PopupCreateGame.online", {int(away)}));

    InvitedFriendProvider::Items present = FindPresent();
    const std::vector<std::string> selected = Nicknames();
    for (const auto& each : present) {
        each->isSelected = std::ranges::count(selected, each->nickname) > 0;
        each->isChallenged = bool(challenge_);
    }
    people_->Clear();
    people_->AddRange(std::move(present));
    people_->NotifyChanged();
    auto* const list = GetChildWidget<InvitedFriendList>("VirtualListFriends");
    if (list && list->GetData() != people_) list->SetData(people_);
}

/// Those who sit at the player's table have come already.
InvitedFriendProvider::Items InvitedFriends::FindPresent() const {
    if (challenge_ && !challenge_.isFriend)
        return {std::make_shared<InvitedFriend>(challenge_.account, challenge_.nickname, challenge_.nickname)};
    InvitedFriendProvider::Items present;
    for (const Friend& each : GameClient::Get()->Player().Friends) {
        if (!each.Online || RoomInfo::IsAtTheTable(each.KestrowId) ||
            (challenge_ && each.KestrowId != challenge_.account))
            continue;
        present.push_back(std::make_shared<InvitedFriend>(each.KestrowId, each.Nickname, each.GetDisplayName()));
        present.back()->otherServer = FindOtherServer(each);
    }
    return present;
}

std::vector<std::string> InvitedFriends::Nicknames() const {
    if (challenge_) return {challenge_.nickname};
    std::vector<std::string> names;
    for (const auto& each : people_->GetListData())
        if (each->isSelected && !each->otherServer) names.push_back(each->nickname);
    return names;
}

void InvitedFriends::InviteByFacebook() {
    const auto onSent = [this](bool) { RefreshSocialUI(); };
    const auto invite = [this, onSent] {
        const std::string message = ILocales::Current().Get("PopupCreateGame.invitation");
        FacebookController::Current().SendInvitation(message, {}, {*this, onSent});
    };
    FacebookController::Current().EnsureLoggedIn({*this, invite}, "facebook.loginreminder",
                                                 "PopupSystem.FacebookLoginReminder");
}

void InvitedFriends::ShareLink(std::int64_t stake, int players) {
    const std::string url = MiscExt::Fmt("{0}/api/user/match/{1}/{2}/link", ProjectSettings::GetGameHost(),
                                         ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel());
    HTTPClient::GetStatic(url, {{"coins", std::to_string(stake)}, {"players", std::to_string(players)}},
                          HTTPClient::Completion::Of<&InvitedFriends::OnLink>(this), LinkTimeout,
                          {{"Authorization", "Bearer " + ConnectionHelpers::GetAuthTokenString()}});
}

void InvitedFriends::OnLink(const WebResponse& response) {
    const std::string link =
        response.HasError() ? std::string() : ServerObject::FromJson(response.Data()).GetString("url");
    if (link.starts_with("https://") || link.starts_with("http://"))
        KestrowPlugin::ShareController::ShareUrl(link, ILocales::Current().Get("PopupCreateGame.shareTitle"));
    else
        ShowErrorMessage("KWLoginError.error5");
}

}  // namespace KestrowLib
