// Proposals to play for twice the bet, at an older table.

#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_locales.h"
#include "client/core/neighbours/i_popups.h"
#include "client/legacy_ui/scenes/game_scene.h"
#include "client/legacy_ui/widgets/button.h"
#include "client/net/objects/server_object_utils.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/anim/skeleton_player.h"

namespace KestrowLib {
namespace {

constexpr int Rejected = 2;
constexpr float AnswerSeconds = 180;

using BetRead = ServerObjectUtils;

}  // namespace

// The button is tested here because ShowBetButton, further down this path, dereferences
// increaseBetButton_ without a test of its own.
void GameScene::OnRoomChangedVariable(const engine::GameServerValue& variable, const std::string& name) {
    BaseGameScene::OnRoomChangedVariable(variable, name);
    const auto* const proposal = variable.If<engine::GameServerObject>();
    if (name == "increaseBet" && proposal && increaseBetButton_) IncreaseBetManagement(*proposal);
}

// Runs on each change of the proposal. One that is allowed and still waiting goes to the question;
// all others end the raise. Missing fields read as false, so an object without them ends as a
// rejection.
void GameScene::IncreaseBetManagement(const engine::GameServerObject& proposal) {
    IPopups::Current().Close("PopupIncreaseBet");
    const std::int64_t creator = BetRead::GetLong(proposal, "creator", -1);
    const bool isAllowed = BetRead::GetBool(proposal, "allowed", false);
    const std::string nickname = NicknameOf(creator);
    if (isAllowed && BetRead::GetBool(proposal, "waiting", false)) return AskToRaiseBet(creator, nickname);
    std::string refuser;
    // The loop runs to the end, so with several refusals the last nickname stands. Without one,
    // refuser stays empty, which selects the general text in EndBetRaise.
    for (const auto& response : BetRead::GetArray(proposal, "responses", {}))
        if (const auto* const answer = response.If<engine::GameServerObject>();
            answer && BetRead::GetInt(*answer, "accepted", 0) == Rejected)
            refuser = BetRead::GetString(*answer, "nickname", "");
    EndBetRaise(isAllowed, creator == IGameClient::Current().GetPlayerKestrowId(), nickname, refuser);
}

void GameScene::AskToRaiseBet(std::int64_t creator, const std::string& nickname) {
    ShowBetButton("ButtonNormalWaiting", false);
    // The order of the two tests matters: for the creator the flag is not touched. For the others
    // the first waiting update clears it, so further updates of the same proposal don't ask again.
    if (creator == IGameClient::Current().GetPlayerKestrowId() || !std::exchange(increaseBetFirstCall_, false)) return;
    const std::int64_t bet = BetRead::GetLong(RoomInfo(), "bel", 0);
    const auto answer = [](bool accept) { ILobbyClient::Current().RequestIncreaseBetResponse(accept); };
    // The offer names the doubled bet: with 500 in the room the player reads 1000.
    IToasts::Current().AddDecision(ILocales::Current().Get("ToastIncreaseBet.MakeBet", {2 * bet, nickname}),
                                   AnswerSeconds, engine::Delegate<void(bool)>::Free(answer));
}

// The one who proposed is left with a used, disabled button whatever the outcome; the others get
// theirs back and may propose in turn. The accepted text takes the room's bet as it stands, while
// the one that names a refuser doubles it: 500 in the room gives 500 and 1000.
void GameScene::EndBetRaise(bool isAccepted, bool isOwn, const std::string& nickname, const std::string& refuser) {
    const ILocales& texts = ILocales::Current();
    const std::int64_t bet = BetRead::GetLong(RoomInfo(), "bel", 0);
    ShowBetButton(isOwn ? "ButtonUsed" : "ButtonNormal", !isOwn);
    if (isAccepted) {
        IToasts::Current().FireInfoToast("", texts.Get("ToastIncreaseBet.AcceptedBet", {bet, nickname}));
    } else {
        // Comes before the error toast, which would otherwise be dismissed along with the rest.
        IToasts::Current().DismissAll();
        IToasts::Current().FireErrorToast("", refuser.empty()
                                                  ? texts.Get("ToastIncreaseBet.RejectedBet")
                                                  : texts.Get("ToastIncreaseBet.CanceledBet", {2 * bet, refuser}));
    }
    PlayCommonSound(isAccepted ? "coinsAdded" : "Chicken01");
    // Arms the question again for the next proposal.
    increaseBetFirstCall_ = true;
}

// Without a skeleton the animation is left out, but the button is still switched on or off.
void GameScene::ShowBetButton(const std::string& animation, bool isEnabled) {
    if (auto* const skeleton = increaseBetButton_->Get<engine::SkeletonPlayer>())
        skeleton->Play(animation, animation == "ButtonNormalWaiting");
    increaseBetButton_->Enable(isEnabled);
}

// Searches the seats and skips those without a box. An account that sits at none of them, such as
// the -1 of a proposal without a creator, normally gives an empty name.
std::string GameScene::NicknameOf(std::int64_t accountId) const {
    for (std::size_t seat = 0; seat < playerBoxesGo_.size(); ++seat)
        if (const IPlayerBox* const box = BoxAt(int(seat)); box && box->Variables().KestrowId() == accountId)
            return box->Variables().NickName();
    return {};
}

}  // namespace KestrowLib
