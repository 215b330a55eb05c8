/*
 * Keeps balances, name, number and avatar in step with the player's record. PlayerFollower
 * subscribes at the start and passes the record on, at once and again after updates that meet its
 * conditions; the derived classes write it to their labels. They remember what they last showed,
 * so an update that changes nothing leaves the labels alone.
 */
#include "client/lobby/balances.h"

#include "client/core/extensions/misc_ext.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/game_client/game_client.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::CurrencyType;
using KestrowLib::IGameClient;

std::string Plain(std::int64_t amount) { return std::to_string(amount); }

/// Only what has changed is written anew.
void ShowAmount(const Ref<engine::TextRenderer>& label, std::int64_t& last, std::int64_t amount,
                std::string (*write)(std::int64_t)) {
    // A missing label leaves `last` as it was, so the amount is still written when a label is
    // there at a later call.
    if (!label || last == amount) return;
    last = amount;
    label->SetText(write(amount));
}

}  // namespace

void PlayerFollower::OnStart() {
    Actor::OnStart();
    auto* const client = KestrowLib::GameClient::Get();
    // Without a client nothing is subscribed, and nothing here tries again later.
    if (!client) return;
    client->Player().OnUserVariablesUpdated.AddListener<&PlayerFollower::OnUserVariablesUpdated>(this);
    // Shows the record as it stands without waiting for an update. This first call skips the
    // conditions that OnUserVariablesUpdated sets.
    OnPlayerChanged(client->Player().UserVariables);
}

/// While an animation tells of a gain the old balance stays.
void PlayerFollower::OnUserVariablesUpdated(bool, bool) {
    const KestrowLib::Player& player = KestrowLib::GameClient::Get()->Player();
    // One who has just logged out has no number, and nothing to show.
    if (player.NotifyVariablesUpdated() && player.UserVariables.PlayerId != -1) OnPlayerChanged(player.UserVariables);
}

void HeaderLobbyController::Describe(ClassBuilder<HeaderLobbyController>& type) {
    type.Base<PlayerFollower>()
        .Field("softCurrencyText", &HeaderLobbyController::softCurrencyText_)
        .Field("hardCurrencyText", &HeaderLobbyController::hardCurrencyText_)
        .Field("protXPCurrencyText", &HeaderLobbyController::protXPCurrencyText_);
}

// Only the coins are shortened; the other two appear with all their digits. Each amount has its
// own remembered value, so a change in one doesn't rewrite the others.
void HeaderLobbyController::OnPlayerChanged(const KestrowLib::UserVariables& player) {
    using KestrowLib::Extensions::MiscExt::ToStringLocaleShortened;
    ShowAmount(softCurrencyText_, lastSoftCurrencyAmount_, player.Coins, ToStringLocaleShortened);
    ShowAmount(hardCurrencyText_, lastHardCurrencyAmount_, player.Credits, Plain);
    ShowAmount(protXPCurrencyText_, lastProtXPCurrencyAmount_, player.GetCurrencyAmount(CurrencyType::Generic2), Plain);
}

void HeaderCommonController::Describe(ClassBuilder<HeaderCommonController>& type) {
    type.Base<PlayerFollower>().Field("hardCurrencyText", &HeaderCommonController::hardCurrencyText_);
}

// The credits are shortened here, while HeaderLobbyController writes the same amount in full.
void HeaderCommonController::OnPlayerChanged(const KestrowLib::UserVariables& player) {
    ShowAmount(hardCurrencyText_, lastHardCurrencyAmount_, player.Credits,
               KestrowLib::Extensions::MiscExt::ToStringLocaleShortened);
}

void PlayerProfile::Describe(ClassBuilder<PlayerProfile>& type) {
    type.Base<PlayerFollower>()
        .Field("userName", &PlayerProfile::userName_)
        .Field("userID", &PlayerProfile::userID_)
        .Field("userAvatar", &PlayerProfile::userAvatar_);
}

void PlayerProfile::OnPlayerChanged(const KestrowLib::UserVariables& player) {
    const std::string name = player.NickName();
    // The nickname only tells that something changed; the text itself comes from GetPlayerName().
    // An empty label is filled even when the nickname is the same.
    if (userName_ && (lastNickname_ != name || userName_->Text().empty()))
        userName_->SetText(IGameClient::Current().GetPlayerName());
    lastNickname_ = name;
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    // Number and avatar depend on the account alone, so a mere change of balance doesn't set the
    // picture again. The account is stored before the labels are tested: one that is missing now
    // is not filled later for the same account. As shownAccount_ starts at -1, an account of -1
    // shows nothing.
    if (std::exchange(shownAccount_, account) == account) return;
    if (userID_) userID_->SetText(Plain(account));
    if (userAvatar_) userAvatar_->SetAvatarSprite(account, KestrowLib::AvatarType::MediumAvatar);
}

}  // namespace TandrelRudivirod::Presentation
