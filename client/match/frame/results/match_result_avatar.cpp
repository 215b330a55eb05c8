/*
 * Fills the entry of one player in the results. Initialize takes the signs, the trophy and the
 * prize from the given Look, but finds name and level by the account among the seats. It ends in
 * ShowCoins, which can also be called alone to change the prize later.
 */
#include "client/match/frame/results/match_result_avatar.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/neighbours/i_locales.h"

namespace TandrelRudivirod::Presentation {

using KestrowLib::Extensions::MiscExt::SetActive;

void MatchResultAvatar::Describe(ClassBuilder<MatchResultAvatar>& type) {
    using Self = MatchResultAvatar;
    type.Base<Actor>()
        .Inject(&Self::seats_)
        .Field("remoteImage", &Self::remoteImage_)
        .Field("userNickname", &Self::userNickname_)
        .Field("userLevel", &Self::userLevel_)
        .Field("prizeText", &Self::prizeText_)
        .Field("teamALabel", &Self::teamALabel_)
        .Field("teamBLabel", &Self::teamBLabel_)
        .Field("trophyIcon", &Self::trophyIcon_)
        .Field("prizePanel", &Self::prizePanel_);
}

void MatchResultAvatar::Initialize(const Look& look) {
    Object().SetActive(true);
    SetActive(teamALabel_, look.teamA);
    SetActive(teamBLabel_, look.teamB);
    SetActive(trophyIcon_, look.isWinner);
    if (remoteImage_) remoteImage_->SetAvatarSprite(look.account, KestrowLib::AvatarType::MediumAvatar);

    // Who has left long ago may be unknown here.
    const auto& texts = KestrowLib::ILocales::Current();
    // Null for an unknown account: the name then falls back to a general text and the level stays
    // empty.
    const auto* const player = seats_->GetPlayerWithId(look.account);
    if (userNickname_) userNickname_->SetText(player ? player->ShownName() : texts.Get("Generic.Player"));
    if (userLevel_) userLevel_->SetText(player ? std::to_string(player->Level) : "");
    // The parent goes off too, with whatever else it holds around the empty level. It is set both
    // ways, so an entry that is filled again gets it back.
    if (userLevel_) userLevel_->Object().Parent()->SetActive(player != nullptr);

    ShowCoins(look.coins.value_or(0));
}

// A prize of 250 shows the panel; 0 or less hides it. A Look without coins arrives here as 0.
void MatchResultAvatar::ShowCoins(double coins) {
    if (prizeText_) prizeText_->SetText(KestrowLib::Extensions::MiscExt::ToStringLocale(coins));
    SetActive(prizePanel_, coins > 0);
}

}  // namespace TandrelRudivirod::Presentation
