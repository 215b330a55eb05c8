#include "client/features/community/friends/game_invitations.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/community/friends/match_log.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_modes.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/scenes/room_invitation.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

/// As long as the invited has time to answer.
constexpr float AnswerSeconds = 20;

void TellThatItIsGone() {
    const ILocales& texts = ILocales::Current();
    IToasts::Current().FireInfoToast(texts.Get("PopupGeneric.ChallengeReceiveTitle"),
                                     texts.Get("PopupGeneric.ChallengeReceiveDiscard"));
}

}  // namespace

GameInvitations& GameInvitations::Get() { return engine::Application::Current().Get<GameInvitations>(); }

void GameInvitations::Start() {
    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "room.invite", ServerExtensionHandler::Of<&GameInvitations::OnInvited>(this));
}

// Out

bool GameInvitations::AreOfferedInLists() { return !HasNamedTables(IGameClient::Current().IdVideoGame()); }

void GameInvitations::Invite(std::int64_t account, const std::string& nickname, bool isFriend) {
    if (auto* const lobby = dynamic_cast<LobbyScene*>(CurrentScene::Get()))
        return lobby->OpenPopupCreateGame(account, nickname, isFriend);
    GameClient* const client = GameClient::Get();
    if (!client) return;
    const auto mode = client->Modes().LastGameMode();
    if (client->Rooms().RequestInvite(nickname, mode ? mode->Name : "")) WaitForAnswer(account);
}

engine::Task<> GameInvitations::WaitForAnswer(std::int64_t account) {
    const int own = asked_[account] = ++questions_;
    OnChanged.InvokeSafe();
    co_await engine::Delay(AnswerSeconds);
    const auto asked = asked_.find(account);
    if (asked == asked_.end() || asked->second != own) co_return;
    asked_.erase(asked);
    OnChanged.InvokeSafe();
}

void GameInvitations::Forget() {
    asked_.clear();
    OnChanged.InvokeSafe();
}

// In

/// Older lobbies ask by themselves. Whoever plays already has no time, also when the question has come along from the
/// lobby. It may still be there when somebody else has logged in: it isn't theirs.
void GameInvitations::OnInvited(const engine::GameServerObject& params) {
    const RoomInvitation invitation(params);
    if (dynamic_cast<SpriteScene*>(CurrentScene::Get()) || !invitation.IsWelcome()) return;
    if (!ICurrentScene::Current().IsLobby()) return invitation.Decline();
    const auto answer = [invitation, invited = IGameClient::Current().GetPlayerKestrowId()](bool accepts) {
        if (IGameClient::Current().GetPlayerKestrowId() != invited) return;
        const bool isFree = ICurrentScene::Current().IsLobby();
        if (accepts && isFree) return invitation.Accept(engine::Delegate<void()>::Free(TellThatItIsGone));
        invitation.Decline();
        if (accepts) TellThatItIsGone();
    };
    IToasts::Current().AddDecision(invitation.Text(), AnswerSeconds, engine::Delegate<void(bool)>::Free(answer));
}

}  // namespace KestrowLib
