// The game server's common commands, which every scene answers.

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/neighbours/i_social_stories.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/base_scene.h"

namespace KestrowLib::Core::ScenesLogic {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;

void Send(const std::string& command, const GameServerObject& parameters = {}) {
    IGameServerClient::Current().SendRequest(command, parameters);
}

bool IsPlayer(std::int64_t accountId) { return accountId == IGameClient::Current().GetPlayerKestrowId(); }
bool IsElsewhere(const FriendExtract& friendExtract) {
    return friendExtract.VideoGame != IGameClient::Current().IdVideoGame();
}

}  // namespace

void BaseScene::RequestTournamentData() {
    scene_.SetHasTournamentNext(false);
    Send("tournament.next");
    Send("tournament.info");
}

void BaseScene::RegisterRoomJoinCommands() {
    scene_.SubscribeToServerEvent("roomJoin", ServerCommandHandler::Of<&IScene::OnReceivedRoomJoin>(&scene_));
    scene_.SubscribeToServerEvent("roomJoinError", ServerCommandHandler::Of<&IScene::OnRoomJoinError>(&scene_));
}

/// With what a login tells of: whoever waits for it hears nothing else.
void BaseScene::RegisterUserVariablesInitializedCommand() {
    scene_.SubscribeToServerEvent("UserVariablesInitialized",
                                  ServerCommandHandler::Of<&BaseScene::OnUserVariablesInitialized>(this));
    scene_.SubscribeToServerEvent("lobby.levelUp", ServerCommandHandler::Of<&IScene::OnReceivedLevelUp>(&scene_));
}

void BaseScene::RegisterCommonCommands() {
    const std::pair<const char*, ServerCommandHandler> events[] = {
        {"adminMessage", ServerCommandHandler::Of<&IScene::OnAdminMessage>(&scene_)},
        {"moderatorMessage", ServerCommandHandler::Of<&IScene::OnModeratorMessage>(&scene_)},
        {"lobby.userVariables", ServerCommandHandler::Of<&IScene::OnReceivedLobbyUserVariables>(&scene_)},
        {"playerStatus", ServerCommandHandler::Of<&IScene::OnReceivedPlayerStatus>(&scene_)},
        {"error", ServerCommandHandler::Of<&IScene::OnReceivedError>(&scene_)},
        {"roomVariablesUpdate", ServerCommandHandler::Of<&IScene::OnRoomVariablesUpdate>(&scene_)},
    };
    using Handler = ServerExtensionHandler;
    const std::pair<const char*, Handler> extensions[] = {
        {"lobby.listfriends", Handler::Of<&BaseScene::OnReceivedListFriends>(this)},
        {"friend.online", {*this, [this](const GameServerObject& params) { OnFriendUpdate(params, true); }}},
        {"friend.offline", {*this, [this](const GameServerObject& params) { OnFriendUpdate(params, false); }}},
        {"currency.packs", Handler::Of<&BaseScene::OnReceivedCurrencyPacks>(this)},
        {"lobby.og", Handler::Of<&BaseScene::OnReceivedLobbyOG>(this)},
        {"lobby.achievement", Handler::Free([](const auto& params) { IToasts::Current().AddAchievement(params); })},
        {"lobby.profile", Handler::Of<&BaseScene::OnReceivedProfile>(this)},
        {"store.itemsByEquipmentType", Handler::Of<&IScene::OnReceivedItemsByEquipmentType>(&scene_)},
        {"lobby.listUsers", Handler::Of<&BaseScene::OnReceivedLobbyUsers>(this)},
        {"lobby.deleteCurrency", Handler::Of<&BaseScene::OnReceivedDeleteCurrencyEvent>(this)},
        {"currency.onUserPayment", Handler::Of<&BaseScene::OnUserPayment>(this)},
        {"currency.userPayments", Handler::Of<&BaseScene::OnReceivedUserPayments>(this)},
        {"LOGIN_PENDING_PAYMENTS", Handler::Of<&BaseScene::OnLoginUserPayments>(this)},
        // Taken by whoever asked for them; the rest of them is taken here, or they would be offered in every frame.
        {"lobby.achievedAchievements", Handler::Free([](const auto&) {})},
        {"store.inventory", Handler::Free([](const auto&) {})},
        {"store.openInventory", Handler::Free([](const auto&) {})},
        {"lobby.haveRewardAction", Handler::Free([](const auto&) {})},
    };
    RegisterRoomJoinCommands();
    RegisterUserVariablesInitializedCommand();
    for (const auto& [name, handler] : events) scene_.SubscribeToServerEvent(name, handler);
    for (const auto& [name, handler] : extensions) scene_.SubscribeToServerExtension(name, handler);
}

/// The first variables after a login. What else depends on who the player is can be asked for now.
void BaseScene::OnUserVariablesInitialized(const ServerCommand&) {
    for (const char* command : {"lobby.listRanges", "lobby.timeserver"}) Send(command);
    if (!ICampaigns::Current().GameFeaturesV2Campaigns()) Send("campaign.list");
}

void BaseScene::OnReceivedProfile(const GameServerObject& params) {
    if (Read::GetString(params, "zone", "") != "cacheInfo") return scene_.OpenUserProfile(params);
    const auto games = Read::GetIntArray(params, "g", {});
    if (games.size() < 2) return;
    GamesPlayed = games[0];
    GamesWon = games[1];
}

void BaseScene::OnReceivedCurrencyPacks(const GameServerObject& params) {
    if (!params.ContainsKey("zone")) scene_.RefreshStore(params);
}

void BaseScene::OnReceivedDeleteCurrencyEvent(const GameServerObject& params) {
    const std::string reason = Read::GetString(params, "reason", "");
    if (Read::GetBool(params, "valid", false) && !reason.empty())
        scene_.OnReceivedDeleteCurrency(reason, Read::GetLong(params, "amount", 0));
}

/// The text array "params" holds keys and values in turn.
void BaseScene::OnReceivedLobbyOG(const GameServerObject& params) {
    if (Read::GetString(params, "method", "") != "POST" || !params.ContainsKey("action") ||
        !params.ContainsKey("params"))
        return;
    const auto words = Read::GetStringArray(params, "params", {});
    engine::Table story;
    for (std::size_t i = 0; i + 1 < words.size(); i += 2) story[words[i]] = words[i + 1];
    ISocialStories::Current().PostOpenGraphStory(Read::GetString(params, "action", ""), story,
                                                 Read::GetFloat(params, "graphApiVersion", -1));
}

// Payments

void BaseScene::NotifyPayment(const GameServerObject& payment) {
    using Services::InApps::StoreControllerOnPurchaseReceivedEvent;
    if (payment) Events::GlobalEventManager::TriggerEvent(StoreControllerOnPurchaseReceivedEvent(payment));
}

void BaseScene::OnUserPayment(const GameServerObject& params) {
    if (Settings::DefaultGameServerSettings::Current().Options.UseLobbyPayments) return;  // ILobbyMode asks for it
    if (IsPlayer(Read::GetLong(params, "idReceiver", 0))) NotifyPayment(Read::GetObject(params, "payment", nullptr));
}

void BaseScene::OnReceivedUserPayments(const GameServerObject& params) {
    const GameServerArray payments = Read::GetArray(params, "payments", {});
    const auto* first = payments.Find<GameServerObject>(0);
    if (first && first->ContainsKey("pack")) NotifyPayment(*first);
}

void BaseScene::OnLoginUserPayments(const GameServerObject& params) {
    for (const auto& payment : Read::GetArray(params, "pendingPayments", {}))
        if (const auto* object = payment.If<GameServerObject>()) NotifyPayment(*object);
}

// Friends

void BaseScene::OnReceivedListFriends(const GameServerObject& params) {
    const GameServerArray friends = Read::GetArray(params, "f", {});
    if (friends.IsEmpty())
        Send("lobby.listUsers");
    else
        IFriends::Current().AddFriends(friends);
}

void BaseScene::OnReceivedLobbyUsers(const GameServerObject& params) {
    IFriends::Current().AddFriends(Read::GetArray(params, "ud", {}));
}

void BaseScene::OnFriendUpdate(const GameServerObject& params, bool isOnline) {
    const std::int64_t id = Read::GetLong(params, "idUser", -1);
    if (id > 0) IFriends::Current().RequestFriendInfo(id, isOnline);
}

void BaseScene::OnReceivedNewListFriends(const std::vector<FriendExtract>& friends) {
    IFriends& known = IFriends::Current();
    if (friends.empty()) return;
    known.AddFriends(friends);
    for (const FriendExtract& one : friends)
        if (one.IsOnline && IsElsewhere(one) && !IsPlayer(one.Id)) known.FriendsConnected.insert(one.Id);
}

void BaseScene::OnFriendOffline(const FriendExtract& gone) {
    if (IsPlayer(gone.Id) || !IsElsewhere(gone)) return;
    IFriends::Current().FriendsConnected.erase(gone.Id);
    IFriends::Current().SetOffline(gone.Id);
}

void BaseScene::OnReceivedNewFriend(const FriendExtract& come) {
    if (IsPlayer(come.Id) || !come.IsOnline) return;
    IFriends& known = IFriends::Current();
    if (known.FriendsConnected.insert(come.Id).second) known.AnnounceFriend(come);
    known.UpdateFriend(come);
}

}  // namespace KestrowLib::Core::ScenesLogic
