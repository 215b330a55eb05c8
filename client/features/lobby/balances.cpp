#include "client/features/lobby/balances.h"

#include "client/base/core/extensions/misc_ext.h"

namespace TandrelRudivirod::Presentation {

void HeaderCommonController::Describe(ClassBuilder<HeaderCommonController>& type) {
    type.Base<Actor>()
        .Field("softCurrencyText", &HeaderCommonController::softCurrencyText_)
        .Field("hardCurrencyText", &HeaderCommonController::hardCurrencyText_)
        .Field("tellsAtOnce", &HeaderCommonController::tellsAtOnce_);
}

void HeaderCommonController::OnStart() {
    Actor::OnStart();
    FollowPlayer(tellsAtOnce_ ? Patience::None : Patience::UntilTold);
}

void HeaderCommonController::OnPlayerChanged(const KestrowLib::UserVariables& player, bool) {
    const auto show = [](engine::TextRenderer* text, std::int64_t& last, std::int64_t amount) {
        if (!text || std::exchange(last, amount) == amount) return;
        text->SetText(KestrowLib::Extensions::MiscExt::ToStringLocaleShortened(amount));
    };
    show(softCurrencyText_.Get(), lastSoftCurrencyAmount_, player.Coins);
    show(hardCurrencyText_.Get(), lastHardCurrencyAmount_, player.Credits);
}

void PlayerProfile::Describe(ClassBuilder<PlayerProfile>& type) {
    type.Base<Actor>()
        .Inject(&PlayerProfile::lobbyMode_)
        .Field("userName", &PlayerProfile::userName_)
        .Field("userID", &PlayerProfile::userID_)
        .Field("userLevel", &PlayerProfile::userLevel_)
        .Field("userAvatar", &PlayerProfile::userAvatar_);
}

void PlayerProfile::OnStart() {
    Actor::OnStart();
    FollowPlayer();
}

void PlayerProfile::OnPlayerChanged(const KestrowLib::UserVariables& player, bool) {
    const std::string name = player.NickName();
    const bool isNew = std::exchange(lastNickname_, name) != name;
    if (userName_ && (isNew || shownAccount_ < 0)) userName_->SetText(lobbyMode_->GetPlayerNickName());
    if (userLevel_) userLevel_->SetText(std::to_string(player.Level()));
    const std::int64_t account = lobbyMode_->GetPlayerKestrowId();
    if (std::exchange(shownAccount_, account) == account) return;
    if (userID_) userID_->SetText(std::to_string(account));
    ShowFace();
}

void PlayerProfile::ShowFace() {
    const auto onAnswer = [this](bool isThere) { isThere ? again_.Settle() : again_.Later(); };
    if (userAvatar_)
        userAvatar_->SetAvatarSprite(shownAccount_, KestrowLib::AvatarType::MediumAvatar, {*this, onAnswer});
}

}  // namespace TandrelRudivirod::Presentation
