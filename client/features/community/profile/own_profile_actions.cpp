#include "client/features/community/profile/own_profile_actions.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/accounts/popup_change_nick.h"
#include "client/features/game_client/game_client.h"
#include "client/features/goods/views/inventory_tabs.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

constexpr const char* NickItem = "changenickname";

bool IsInLobby() {
    auto* const scene = CurrentScene::Get();
    return scene && scene->BaseScene().IsLobby();
}

}  // namespace

void OwnProfileActions::Describe(engine::ClassBuilder<OwnProfileActions>& type) {
    using Self = OwnProfileActions;
    type.Base<Actor>()
        .Field("currentCoins", &Self::currentCoins_)
        .Field("credits", &Self::credits_)
        .Field("buttonChangeAvatar", &Self::buttonChangeAvatar_)
        .Field("buttonChangeNick", &Self::buttonChangeNick_)
        .Field("buttonInviteFriends", &Self::buttonInviteFriends_)
        .Field("buttonConnectWithFB", &Self::buttonConnectWithFB_)
        .Operation("changeAvatar", &Self::ChangeAvatar)
        .Operation("changeNick", &Self::ChangeNick)
        .Operation("inviteFriends", &Self::InviteFriends)
        .Operation("connect", &Self::Connect)
        .Operation("buyCoins", &Self::BuyCoins)
        .Operation("buyCredits", &Self::BuyCredits);
}

void OwnProfileActions::Show(const ProfileRecord& profile) {
    const GameClient& client = *GameClient::Get();
    currentCoins_->SetText(Extensions::MiscExt::ToStringLocale(profile.Coins));
    credits_->SetText(Extensions::MiscExt::ToStringLocale(std::int64_t(client.Player().UserVariables.Credits)));
    buttonInviteFriends_->SetActive(!client.IsGuest());
    buttonConnectWithFB_->SetActive(client.IsGuest());
    buttonChangeAvatar_->SetActive(IsInLobby());
    const auto& options = Settings::DefaultGameServerSettings::Current().Options.ChangeNick;
    buttonChangeNick_->SetActive(options.ChangeNickForAll && IsInLobby());
    if (options.ChangeNickForAll || !options.ChangeNickIsActive) return;
    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "store.inventory", ServerExtensionHandler::Of<&OwnProfileActions::OnInventory>(this));
    account_ = std::int32_t(profile.Id);
    AskForItems();
}

void OwnProfileActions::AskForItems() {
    GameRequests::RequestInventory(GameRequests::ItemScope::Game, {}, account_);
    again_.Later();
}

/// Who has the item for it may change the name.
void OwnProfileActions::OnInventory(const engine::GameServerObject& params) {
    if (ServerObjectUtils::GetInt(params, "c", account_) == account_) again_.Settle();
    for (const auto& entry : ServerObjectUtils::GetArray(params, "inventory", {})) {
        const auto* const owned = entry.If<engine::GameServerObject>();
        const auto item = owned ? ServerObjectUtils::GetObject(*owned, "item", nullptr) : nullptr;
        if (std::ranges::count(ServerObjectUtils::GetStringArray(item, "equipmentTypes", {}), NickItem) == 0) continue;
        nickUses_ = ServerObjectUtils::GetInt(item, "maxUses", -1);
        buttonChangeNick_->SetActive(IsInLobby());
        return OnChanged.InvokeSafe();
    }
}

// Where they lead

/// The faces lie among the player's things: in a tab, or for older lobbies on a page of the web.
void OwnProfileActions::ChangeAvatar() {
    namespace Things = TandrelRudivirod::Presentation::Inventory;
    using namespace TandrelRudivirod::Presentation;
    OnDone.InvokeSafe();
    if (dynamic_cast<SpriteScene*>(CurrentScene::Get())) {
        IPopups::Current().Open({.popup = "PopupStoreWebview", .data = {{"openInventory", true}}, .unique = true});
        return;
    }
    Things::TabsSelection::BeginWith(Things::CollectionType::Avatars);
    OpenTabSignal signal;
    signal.TabType = LobbyTab::Inventory;
    IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()->Publish(signal);
}

void OwnProfileActions::ChangeNick() {
    OnDone.InvokeSafe();
    const auto init = [uses = nickUses_](PopupChangeNick& popup) { popup.Init(uses); };
    Node::OpenPopup<PopupChangeNick>(engine::Delegate<void(PopupChangeNick&)>::Free(init));
}

void OwnProfileActions::InviteFriends() { GameClient::Get()->ShareGame(); }

/// A campaign may say it better.
void OwnProfileActions::Connect() {
    const std::string path = Object().Path();
    const auto remind = [path](bool isProcessed) {
        if (!isProcessed) GuestUIControler::ShowLoginReminder(path, GuestUIMessages::Advice);
    };
    OnDone.InvokeSafe();
    ICampaigns::Current().KnockDecisionPoint("GUEST_FORBIDDEN_ACTION", {}, engine::Delegate<void(bool)>::Free(remind));
}

void OwnProfileActions::BuyCoins() {
    OnDone.InvokeSafe();
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
}

void OwnProfileActions::BuyCredits() {
    OnDone.InvokeSafe();
    IStore::Current().OpenWithCurrency(CurrencyType::Credits);
}

}  // namespace KestrowLib
