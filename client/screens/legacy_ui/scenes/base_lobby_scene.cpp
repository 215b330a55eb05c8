#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/scenes/lobby_window.h"
#include "client/screens/legacy_ui/scenes/room_invitation.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {
namespace {

PopupSystem::CustomType PopupFor(LobbyWindow::Kind kind) {
    switch (kind) {
        case LobbyWindow::Kind::ExtraCoins:
            return PopupSystem::LobbyCoins;
        case LobbyWindow::Kind::DestroyedCoins:
            return PopupSystem::LobbyDestroyCoins;
        case LobbyWindow::Kind::ExtraCredits:
            return PopupSystem::LobbyCredits;
        case LobbyWindow::Kind::Message:
            break;
    }
    return PopupSystem::SimpleMessage;
}

void SetCount(const engine::Ref<engine::TextRenderer>& label, int count) {
    if (label) label->SetText(std::to_string(count));
}

}  // namespace

void BaseLobbyScene::OnAwake() {
    SpriteScene::OnAwake();
    labelNumPlayers_ = Node::GetChildLabel("LabelNumPlayers");
    labelNumGames_ = Node::GetChildLabel("LabelNumGames");
    const ILobbyClient& client = ILobbyClient::Current();
    OnReceivedLobbyPong(client.LastGames, client.LastPlayers, 0);
}

void BaseLobbyScene::OnStart() {
    SpriteScene::OnStart();
    OpenPopupWelcome();
    if (Includes(CurrentScene::PreviousType(), SceneType::Game)) IFriends::Current().RefreshMatchList();
}

void BaseLobbyScene::OpenPopupWelcome() {
    const bool isWelcomed = Settings::DefaultGameServerSettings::Current().Options.ShowWelcomePopup;
    if (isWelcomed && ILobbyClient::Current().IsNewPlayer) OpenNamed("PopupWelcome");
}

void BaseLobbyScene::RegisterServerCommands() {
    SpriteScene::RegisterServerCommands();
    using Handler = ServerExtensionHandler;
    const std::pair<const char*, Handler> handlers[] = {
        {"lobby.window", Handler::Of<&BaseLobbyScene::OnReceivedLobbyWindow>(this)},
        {"room.invite", Handler::Of<&BaseLobbyScene::OnReceivedRoomInvite>(this)},
        {"tournament.next", {*this, [this](const Params& p) { SetHasTournamentNext(p.ContainsKey("tournament")); }}},
    };
    for (const auto& [name, handler] : handlers) SubscribeToServerExtension(name, handler);
}

void BaseLobbyScene::OnReceivedLobbyPong(int games, int players, int gifts) {
    SpriteScene::OnReceivedLobbyPong(games, players, gifts);
    if (!labelNumPlayers_ || !labelNumGames_) return;
    SetCount(labelNumPlayers_, players);
    SetCount(labelNumGames_, games);
}

// Windows

void BaseLobbyScene::OnReceivedLobbyWindow(const Params& params) {
    LobbyWindow window(params);
    if (!window.SaysSomething()) return;
    KWLog::L(CommonLogCategories::GameServer)("Type {0} -  Msg {1} - Value {2}", window.Type(), window.Text(),
                                              window.Amount());
    window.HoldBack();
    const auto fill = [window](PopupSystem& popup) { popup.Init(window.Text(), {.type = PopupFor(window.GetKind())}); };
    const bool isShown = OpenPopupUnique<PopupSystem>(
        engine::Delegate<void(PopupSystem&)>::Free(fill),
        PopupRequest::Callback::Free([window](Popup&) { window.GiveBack(); }), window.Type());
    if (!isShown) window.GiveBack();  // one of its kind is open
}

// Invitations

void BaseLobbyScene::OnReceivedRoomInvite(const Params& params) {
    const RoomInvitation invitation(params);
    if (!invitation.IsWelcome() || !invitation.AsksAnew(*this)) return;
    const auto tellThatItIsGone = [] { Node::ShowErrorMessage("PopupGeneric.ChallengeReceiveDiscard"); };
    const auto answer = [invitation, tellThatItIsGone](DialogResult result) {
        if (result == DialogResult::Accept) return invitation.Accept(engine::Delegate<void()>::Free(tellThatItIsGone));
        invitation.Decline();  // whoever says no knows that it is over
        PlayCommonSound("Chicken01");
    };
    ShowDialog(ILocales::Current().Get("PopupGeneric.ChallengeReceiveTitle"), invitation.Text(), {*this, answer},
               {.locale = false});
}

// Ways in and out

bool BaseLobbyScene::OnBackButtonPressed() {
    if (SpriteScene::OnBackButtonPressed()) return true;
    if (IsAnyPopupWebviewOpen()) return false;
    const auto leave = [](DialogResult result) {
        if (result == DialogResult::Accept) engine::SystemPort::Current().MoveToBackground();
    };
    ShowDialog("", "PopupGeneric.Exit", OnResult::Free(leave));
    return false;
}

void BaseLobbyScene::OnLobbyJoin() {
    if (!Traveler::IsTraveling()) CloseLoading();
}

void BaseLobbyScene::TravelTransitionFinished() {
    SpriteScene::TravelTransitionFinished();
    PostDelayedStart();
}

std::vector<engine::Routine> BaseLobbyScene::GetTravelCompleteTasks() {
    std::vector<engine::Routine> tasks;
    tasks.push_back(Core::ScenesLogic::BaseScene::WaitForCampaigns());
    for (engine::Routine& task : SpriteScene::GetTravelCompleteTasks()) tasks.push_back(std::move(task));
    return tasks;
}

}  // namespace KestrowLib
