#include "client/features/community/friends/game_invitations.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/community/friends/match_log.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_modes.h"
#include "client/match/frame/results/end_game_popup.h"
#include "client/screens/legacy_ui/scenes/base_game_scene.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"

namespace KestrowLib {
namespace {

/// In the lobby, or at the results of a match that is over.
bool IsPlayerFree() {
    using TandrelRudivirod::Presentation::EndGamePopup;
    const auto* const olderTable = dynamic_cast<const BaseGameScene*>(CurrentScene::Get());
    return ICurrentScene::Current().IsLobby() || (olderTable && olderTable->IsGameEnded()) ||
           IOC::ActiveContainer::Resolve<Kestrow::SDK::Views::IUIViewService>()->IsViewOpen<EndGamePopup>();
}

/// Whoever waits at a private table may wait for the very friend who asks, and who waits at another one.
bool HasTimeFor(const RoomInvitation& invitation) {
    const bool isWaiting = RoomInfo::IsWaiting() && RoomInfo::Current().Private;
    return IsPlayerFree() || (isWaiting && !RoomInfo::IsAtTheTable(invitation.InviterId()));
}

void TellThatItIsGone() {
    const ILocales& texts = ILocales::Current();
    IToasts::Current().FireInfoToast(texts.Get("PopupGeneric.ChallengeReceiveTitle"),
                                     texts.Get("PopupGeneric.ChallengeReceiveDiscard"));
}

}  // namespace

GameInvitations& GameInvitations::Get() { return engine::Application::Current().Get<GameInvitations>(); }

void GameInvitations::Start() {
    const auto events = IOC::ActiveContainer::Resolve<IServerEvents>();
    using Handler = ServerExtensionHandler;
    events->SubscribeToServerExtension(*this, "room.invite", Handler::Of<&GameInvitations::OnInvited>(this));
    events->SubscribeToServerExtension(*this, "room.match", Handler::Of<&GameInvitations::OnLinkAnswered>(this));
    ConnectionEvents::OnPlayerGone.AddListener<&GameInvitations::Forget>(this);
}

// Out

bool GameInvitations::CanInvite(std::int64_t account) {
    return IsPlayerFree() || (RoomInfo::IsWaiting() && !RoomInfo::IsAtTheTable(account));
}

bool GameInvitations::AreOfferedInLists() { return !HasNamedTables(IGameClient::Current().IdVideoGame()); }

void GameInvitations::ShowPrice(engine::TextRenderer& label) {
    label.Object().SetActive(!dynamic_cast<LobbyScene*>(CurrentScene::Get()) && !RoomInfo::IsWaiting());
    label.SetText(Extensions::MiscExt::ToStringLocale(ILobbyClient::Current().MinCoinsGame()));
}

void GameInvitations::Invite(std::int64_t account, const std::string& nickname, bool isFriend) {
    if (auto* const lobby = dynamic_cast<LobbyScene*>(CurrentScene::Get())) {
        IPopups::Current().Close("WidgetFriendList");  // it would stay behind the new game
        return lobby->OpenPopupCreateGame(account, nickname, isFriend);
    }
    GameClient* const client = GameClient::Get();
    if (!client) return;
    const auto mode = client->Modes().LastGameMode();
    const bool isSent = RoomInfo::IsWaiting() ? client->Rooms().RequestInviteToTable({nickname})
                                              : client->Rooms().RequestInvite({nickname}, mode ? mode->Name : "");
    if (isSent) WaitForAnswer(account);
}

engine::Task<> GameInvitations::WaitForAnswer(std::int64_t account) {
    const int own = asked_[account] = ++count_;
    OnChanged.InvokeSafe();
    co_await engine::Delay(RoomInvitation::AnswerSeconds);
    const auto asked = asked_.find(account);
    if (asked == asked_.end() || asked->second != own) co_return;
    asked_.erase(asked);
    OnChanged.InvokeSafe();
}

void GameInvitations::Forget() {
    asked_.clear();
    questions_.clear();
    OnChanged.InvokeSafe();
}

// In

/// Whoever has come by a friend's link is still on the way to the lobby, and would see nothing.
engine::Task<> GameInvitations::OnArrival(std::function<void()> tell) {
    const int player = ILoginState::Current().PlayerNumber();
    const std::function<bool()> hasArrived = [] { return !Traveler::IsTraveling(); };
    if (!hasArrived()) co_await engine::Until(hasArrived);
    if (player == ILoginState::Current().PlayerNumber()) tell();
}

/// Older lobbies ask by themselves.
void GameInvitations::OnInvited(const engine::GameServerObject& params) {
    if (dynamic_cast<BaseLobbyScene*>(CurrentScene::Get())) return;
    OnArrival([this, invitation = RoomInvitation(params)] { Ask(invitation); });
}

/// It goes when somebody else logs in, and when the inviter asks for something else: nobody fills the corner.
void GameInvitations::Ask(const RoomInvitation& invitation) {
    if (!invitation.IsWelcome()) return;
    if (!HasTimeFor(invitation)) return invitation.Decline();
    auto question = std::make_unique<engine::Tracked>();
    if (!invitation.AsksAnew(*question)) return;
    const auto answer = [this, invitation](bool accepts) {
        questions_.erase(invitation.InviterId());
        accepts ? invitation.Accept(engine::Delegate<void()>::Free(TellThatItIsGone)) : invitation.Decline();
    };
    IToasts::Current().AddDecision(invitation.Text(), RoomInvitation::AnswerSeconds, {*question, answer});
    questions_[invitation.InviterId()] = std::move(question);
    TakeBack(invitation);
}

/// Once the player has sat down, be it with the inviter, or has blocked them.
engine::Task<> GameInvitations::TakeBack(RoomInvitation invitation) {
    const std::weak_ptr<const void> question = questions_.at(invitation.InviterId())->Watch();
    const std::function<bool()> isOver = [question, invitation] {
        const auto room = IGameServerClient::Current().GetLastJoinedRoom();
        // On a slow line players leave ahead of the server's answer.
        const bool isLeaving =
            ITraveler::Current().Destination() == Settings::SceneSettings::Current().LobbySceneName();
        const bool isAtTable = room && room->isGame && !isLeaving;
        return question.expired() || !invitation.IsWelcome() || (isAtTable && !HasTimeFor(invitation));
    };
    co_await engine::UntilOrAfter(RoomInvitation::AnswerSeconds, isOver);
    if (!question.expired()) questions_.erase(invitation.InviterId());
}

/// The player has come by a friend's link, and the friend waits nowhere: not any more, or not yet.
void GameInvitations::OnLinkAnswered(const engine::GameServerObject& params) {
    const GameClient* const client = GameClient::Get();
    if (client && client->Rooms().IsUnderWay()) return;  // that trip tells how it ends
    const std::string host = ServerObjectUtils::GetString(params, "inviter", "");
    OnArrival([host] {
        const ILocales& texts = ILocales::Current();
        host.empty() ? IToasts::Current().FireErrorToast("", texts.Get("Rooms.Refused"))
                     : IToasts::Current().FireInfoToast("", texts.Get("Rooms.Soon", {host}));
    });
}

}  // namespace KestrowLib
