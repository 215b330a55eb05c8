#include "client/features/community/invitations/popup_welcome.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_modes.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

void WelcomeFriendWidget::Describe(engine::ClassBuilder<WelcomeFriendWidget>& type) {
    type.Base<Actor>()
        .Field("avatar", &WelcomeFriendWidget::avatar_)
        .Field("labelName", &WelcomeFriendWidget::labelName_)
        .Field("labelLevel", &WelcomeFriendWidget::labelLevel_)
        .Field("spriteStar", &WelcomeFriendWidget::spriteStar_);
}

void WelcomeFriendWidget::Init(std::optional<std::int32_t> level, const std::string& nickname, std::int64_t id) {
    avatar_->Show(id);
    labelName_->SetText(nickname);
    labelLevel_->SetText(level ? std::to_string(*level) : "");
    spriteStar_->SetActive(level.has_value());
}

void PopupWelcome::Describe(engine::ClassBuilder<PopupWelcome>& type) {
    type.Base<BaseUIView>()
        .Field("labelCoins", &PopupWelcome::labelCoins_)
        .Field("friends", &PopupWelcome::friends_)
        .Field("rows", &PopupWelcome::rows_)
        .Field("background", &PopupWelcome::background_)
        .Field("buttonPlayNow", &PopupWelcome::buttonPlayNow_);
}

engine::Task<> PopupWelcome::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    const GameClient& client = *GameClient::Get();
    const std::int64_t coins = client.InitialCoins > 0 ? client.InitialCoins : client.Player().UserVariables.Coins;
    labelCoins_->SetLabelText("PopupWelcome.subtitle", {coins});
    background_->SetSprite(ProjectSettings::GetCDNWelcomeUrl(ProjectSettings::GetGameName(), "background"));
    buttonPlayNow_->OnClick.AddListener<&PopupWelcome::PlayNow>(this);
    height_ = Transform().AsRect()->Size().y;
    ShowFriends();
    ILobbyClient::Current().IsNewPlayer = false;
    return BaseUIView::Initialize(parameters);
}

void PopupWelcome::ShowRows(bool show) {
    friends_->Object().SetActive(show);
    engine::RectTransform& card = *Transform().AsRect();
    card.SetSize({card.Size().x, height_ - (show ? 0 : friends_->Size().y)});
}

/// Nobody knows the levels of friends.
void PopupWelcome::ShowFriends() {
    const auto& friends = GameClient::Get()->Player().Friends;
    const bool hasEnough = friends.size() >= rows_.size();
    ShowRows(hasEnough);
    if (hasEnough) {
        for (std::size_t i = 0; i < rows_.size(); ++i) {
            const Friend& each = friends[i];
            const auto level = each.Level > 0 ? std::optional(each.Level) : std::nullopt;
            rows_[i]->Init(level, each.GetDisplayName(), each.KestrowId);
        }
        return;
    }
    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "lobby.listUsers", ServerExtensionHandler::Of<&PopupWelcome::OnLobbyUsers>(this));
    GameRequests::RequestLobbyUsers();
}

/// The whole game has just taken them for the player's friends.
void PopupWelcome::OnLobbyUsers(const engine::GameServerObject& params) {
    FriendListManager& friends = FriendListManager::Get();
    if (friends.IsListKnown()) friends.AddFriends(friends.FriendList());
    const auto* const users = params.Find<engine::GameServerArray>("ud");
    if (!users || users->Size() < rows_.size()) return;
    ShowRows(true);
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        const auto* const user = users->Find<engine::GameServerArray>(i);
        if (!user) continue;
        const Friend person(*user);
        rows_[i]->Init(person.Level, person.Nickname, person.KestrowId);
    }
}

/// Whoever can't have a match finds the lobby.
void PopupWelcome::PlayNow() {
    GameClient& client = *GameClient::Get();
    const auto mode = client.Modes().LastGameMode();
    mode ? client.Rooms().RequestPlayNow(*mode) : client.Rooms().RequestPlayNow();
    Quit();
}

}  // namespace KestrowLib
