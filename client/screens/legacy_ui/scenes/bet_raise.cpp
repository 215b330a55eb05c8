// Proposals to play for twice the bet, at an older table.

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/scenes/increase_bet.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/anim/skeleton_player.h"

namespace KestrowLib {
namespace {

constexpr float AnswerSeconds = 180;

}  // namespace

void GameScene::OnRoomChangedVariable(const engine::GameServerValue& variable, const std::string& name) {
    BaseGameScene::OnRoomChangedVariable(variable, name);
    const auto* const proposal = variable.If<engine::GameServerObject>();
    if (name == "increaseBet" && proposal && increaseBetButton_)
        IncreaseBetManagement(IncreaseBetContainer::CreateOrEmpty(*proposal));
}

void GameScene::IncreaseBetManagement(const IncreaseBetContainer& proposal) {
    IPopups::Current().Close("PopupIncreaseBet");
    const std::string nickname = NicknameOf(proposal.Creator);
    if (proposal.Allowed && proposal.Waiting) return AskToRaiseBet(proposal.Creator, nickname);
    std::string refuser;
    for (const IncreaseBetResponse& response : proposal.Responses)
        if (response.Accepted == IncreaseBetResponse::State::Rejected) refuser = response.Nickname;
    EndBetRaise(proposal.Allowed, proposal.Creator == IGameClient::Current().GetPlayerKestrowId(), nickname, refuser);
}

void GameScene::AskToRaiseBet(std::int64_t creator, const std::string& nickname) {
    ShowBetButton("ButtonNormalWaiting", false);
    if (creator == IGameClient::Current().GetPlayerKestrowId() || !std::exchange(increaseBetFirstCall_, false)) return;
    const auto answer = [](bool accept) { ILobbyClient::Current().RequestIncreaseBetResponse(accept); };
    const std::string question =
        ILocales::Current().Get("ToastIncreaseBet.MakeBet", {2 * RoomInfo::Current().BetCoins, nickname});
    IToasts::Current().AddDecision(question, AnswerSeconds, engine::Delegate<void(bool)>::Free(answer));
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
    increaseBetFirstCall_ = true;
}

void GameScene::ForgetBetRaise() {
    increaseBetFirstCall_ = true;
    if (increaseBetButton_) ShowBetButton("ButtonNormal", true);
}

void GameScene::ShowBetButton(const std::string& animation, bool isEnabled) {
    if (auto* const skeleton = increaseBetButton_->Get<engine::SkeletonPlayer>())
        skeleton->Play(animation, animation == "ButtonNormalWaiting");
    increaseBetButton_->Enable(isEnabled);
}

/// Of nobody: empty.
std::string GameScene::NicknameOf(std::int64_t accountId) const {
    for (std::size_t seat = 0; seat < playerBoxesGo_.size(); ++seat)
        if (const IPlayerBox* const box = BoxAt(int(seat)); box && box->UserVars().KestrowId() == accountId)
            return box->UserVars().NickName();
    return {};
}

}  // namespace KestrowLib
