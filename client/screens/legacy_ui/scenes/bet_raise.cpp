// Proposals to play for twice the bet, at an older table.

#include <algorithm>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/scenes/increase_bet.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/anim/skeleton_player.h"

namespace KestrowLib {
namespace {

constexpr float AnswerSeconds = 180;

bool IsOwn(const IncreaseBetContainer& proposal) {
    return proposal.Creator == IGameClient::Current().GetPlayerKestrowId();
}

bool HasAnswered(const IncreaseBetContainer& proposal) {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    return player && std::ranges::any_of(proposal.Responses, [player](const IncreaseBetResponse& response) {
               return response.Nickname == player->NickName() &&
                      response.Accepted != IncreaseBetResponse::State::Waiting;
           });
}

}  // namespace

void GameScene::OnRoomChangedVariable(const engine::GameServerValue& variable, const std::string& name) {
    BaseGameScene::OnRoomChangedVariable(variable, name);
    const auto* const proposal = variable.If<engine::GameServerObject>();
    if (name == "increaseBet" && proposal && increaseBetButton_)
        IncreaseBetManagement(IncreaseBetContainer::CreateOrEmpty(*proposal));
}

void GameScene::IncreaseBetManagement(const IncreaseBetContainer& proposal) {
    IPopups::Current().Close("PopupIncreaseBet");
    if (proposal.Allowed && proposal.Waiting) return AskToRaiseBet(proposal);
    std::string refuser;
    for (const IncreaseBetResponse& response : proposal.Responses)
        if (response.Accepted == IncreaseBetResponse::State::Rejected) refuser = response.Nickname;
    EndBetRaise(proposal.Allowed, IsOwn(proposal), NicknameOf(proposal.Creator), refuser);
}

void GameScene::AskToRaiseBet(const IncreaseBetContainer& proposal) {
    ShowBetButton("ButtonNormalWaiting", false);
    if (IsOwn(proposal) || HasAnswered(proposal) || betQuestion_) return;
    const auto answer = [](bool accept) { ILobbyClient::Current().RequestIncreaseBetResponse(accept); };
    const std::string question = ILocales::Current().Get(
        "ToastIncreaseBet.MakeBet", {2 * RoomInfo::Current().BetCoins, NicknameOf(proposal.Creator)});
    IToasts::Current().AddBetRaise(question, AnswerSeconds, {betQuestion_.emplace(), answer});
}

void GameScene::TakeUpBetRaise() {
    if (gameEnded_ || !increaseBetButton_ || increaseBetButton_->Disabled()) return;
    const auto proposal =
        IncreaseBetContainer::CreateOrEmpty(IGameServerClient::Current().GetRoomVariables("increaseBet"));
    if (proposal.Allowed && proposal.Waiting)
        AskToRaiseBet(proposal);
    else if (IsOwn(proposal))
        ShowBetButton("ButtonUsed", false);
}

void GameScene::EndBetRaise(bool isAccepted, bool isOwn, const std::string& nickname, const std::string& refuser) {
    const ILocales& texts = ILocales::Current();
    const std::int64_t bet = RoomInfo::Current().BetCoins;
    ShowBetButton(isOwn ? "ButtonUsed" : "ButtonNormal", !isOwn);
    if (isAccepted) {
        IToasts::Current().FireInfoToast("", texts.Get("ToastIncreaseBet.AcceptedBet", {bet, nickname}));
    } else {
        IToasts::Current().DismissAll();
        const char* const key = refuser.empty() ? "ToastIncreaseBet.RejectedBet" : "ToastIncreaseBet.CanceledBet";
        IToasts::Current().FireErrorToast("", texts.Get(key, {2 * bet, refuser}));
    }
    PlayCommonSound(isAccepted ? "coinsAdded" : "Chicken01");
    betQuestion_.reset();
}

void GameScene::ForgetBetRaise() {
    betQuestion_.reset();
    IPopups::Current().Close("PopupIncreaseBet");
    if (increaseBetButton_) ShowBetButton("ButtonNormal", true);
}

void GameScene::ShowBetButton(const std::string& animation, bool isEnabled) {
    if (auto* const skeleton = increaseBetButton_->Get<engine::SkeletonPlayer>())
        skeleton->Play(animation, animation == "ButtonNormalWaiting");
    increaseBetButton_->Enable(isEnabled);
}

/// Of nobody: empty.
std::string GameScene::NicknameOf(std::int64_t accountId) const {
    const auto known = gameScenePlayerStatusData_.find(accountId);
    if (known != gameScenePlayerStatusData_.end()) return known->second.NickName;
    for (std::size_t seat = 0; seat < playerBoxesGo_.size(); ++seat)
        if (const IPlayerBox* const box = BoxAt(int(seat)); box && box->UserVars().KestrowId() == accountId)
            return box->UserVars().NickName();
    return {};
}

}  // namespace KestrowLib
