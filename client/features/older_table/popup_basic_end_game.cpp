/*
 * Fills the popup at the end of a match from the results of its players. UpdateObject reads each
 * result from a server object, and Init picks the one of the local player, which decides the
 * outcome, the texts, the amounts and the colours. The steps of Init pass that result along and
 * keep no copy of it. The widgets are fields registered in Describe, and containers are laid out
 * after the parts that don't apply have been hidden.
 */
#include "client/features/older_table/popup_basic_end_game.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/features/older_table/end_game_rows.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

namespace {

constexpr engine::Color PureGreen{0, 1, 0, 1}, PureRed{1, 0, 0, 1};

void WriteTo(const engine::Ref<engine::TextRenderer>& label, const std::string& text) {
    if (label) label->SetText(text);
}

/// With a sign in any case: "+0", "-3".
std::string Signed(std::int64_t number) { return (number < 0 ? "" : "+") + std::to_string(number); }

// Arranges the children at once; a missing container or one without a grid is left alone.
void LayOut(const engine::Ref<engine::SceneObject>& container) {
    if (auto* const grid = container ? container->Get<GridLayout>() : nullptr) grid->Layout();
}

std::string Without(std::string text, const std::string& part) {
    // Cuts out every occurrence and goes on searching from the same place, so "a.b.a" without "a"
    // is ".b.". An empty part has to be refused: it would be found again and again, and the loop
    // would never end.
    for (std::size_t at = 0; !part.empty() && (at = text.find(part, at)) != text.npos;) text.erase(at, part.size());
    return text;
}

/// The beginning of keys that there are: "timeout.lose" becomes "normal.lose".
std::string KnownReason(const MatchResult& result) {
    // Tries the server's reason itself, then the same ending under "normal", and at last falls
    // back on who has won. A key counts as known when its ".text" entry exists; the other entries,
    // such as ".title", aren't checked.
    const ILocales& texts = ILocales::Current();
    if (texts.HasKey(result.Reason + ".text")) return result.Reason;
    // The part before the first dot is cut off, and the dot stays. A reason without a dot is cut
    // off whole, so that "normal.text" is looked up.
    const std::string general = "normal" + Without(result.Reason, result.Reason.substr(0, result.Reason.find('.')));
    if (texts.HasKey(general + ".text")) return general;
    return result.IsWinner ? "normal.win" : "normal.lose";
}

}  // namespace

void MatchResult::UpdateObject(const ServerObject& source) {
    // A number that the server leaves out becomes -1. InitBenefits relies on this: coins below 1
    // are hidden, and points below 0 are shown as 0.
    IdUser = source.GetLong("idUser", -1);
    IsWinner = source.GetBool("isWinner", false);
    Reason = source.GetString("reason");
    Coins = source.GetLong("coins", -1);
    Points = source.GetLong("points", -1);
    Trophies = source.GetInt("trophies", -1);
    PiggyCoins = source.GetLong("piggyCoins", -1);
}

std::string MatchResult::ToString() const {
    return Extensions::MiscExt::Fmt(
        "[IdUser: {0}, IsWinner: {1}, Reason: {2}, Coins: {3}, Trophies: {4}, PiggyCoins: {5}, Points: {6}]", IdUser,
        IsWinner, Reason, Coins, Trophies, PiggyCoins, Points);
}

void PopupBasicEndGame::AvatarLayout::Describe(engine::ClassBuilder<AvatarLayout>& type) {
    type.Field("avatar", &AvatarLayout::avatar)
        .Field("spriteAvatar", &AvatarLayout::spriteAvatar)
        .Field("spriteCrown", &AvatarLayout::spriteCrown);
}

void PopupBasicEndGame::BenefitsLayout::Describe(engine::ClassBuilder<BenefitsLayout>& type) {
    type.Field("benefitsCoins", &BenefitsLayout::benefitsCoins)
        .Field("benefitsExperience", &BenefitsLayout::benefitsExperience)
        .Field("benefitsTrophy", &BenefitsLayout::benefitsTrophy)
        .Field("benefitsExpAmountLabel", &BenefitsLayout::benefitsExpAmountLabel)
        .Field("benefitsTrophyAmountLabel", &BenefitsLayout::benefitsTrophyAmountLabel)
        .Field("benefitsCoinAmountLabel", &BenefitsLayout::benefitsCoinAmountLabel)
        .Field("benefitsTrophySprite", &BenefitsLayout::benefitsTrophySprite);
}

void PopupBasicEndGame::Describe(engine::ClassBuilder<PopupBasicEndGame>& type) {
    type.Base<PopupEndGameBase>()
        .Field("benefitsContainer", &PopupBasicEndGame::benefitsContainer_)
        .Field("playerContainer", &PopupBasicEndGame::playerContainer_)
        .Field("avatarLayoutMain", &PopupBasicEndGame::avatarLayoutMain_)
        .Field("avatarLayoutPair", &PopupBasicEndGame::avatarLayoutPair_)
        .Field("benefitsLayout", &PopupBasicEndGame::benefitsLayout_)
        .Field("bandOutcomeBg", &PopupBasicEndGame::bandOutcomeBg_)
        .Field("bandOutcomeLabel", &PopupBasicEndGame::bandOutcomeLabel_)
        .Field("outcomeReasonLabel", &PopupBasicEndGame::outcomeReasonLabel_)
        .Field("buttonsContainer", &PopupBasicEndGame::buttonsContainer_)
        .Field("buttonBackToLobby", &PopupBasicEndGame::buttonBackToLobby_)
        .Field("buttonPlayAgain", &PopupBasicEndGame::buttonPlayAgain_)
        .Field("toLobbyButtonLabel", &PopupBasicEndGame::toLobbyButtonLabel_)
        .Field("rematchButtonLabel", &PopupBasicEndGame::rematchButtonLabel_);
}

void PopupBasicEndGame::OnAwake() {
    PopupEndGameBase::OnAwake();
    DismissManualAbsent();
    if (buttonBackToLobby_) buttonBackToLobby_->OnTouched = Button::Callback::Of<&PopupBasicEndGame::ExitGame>(this);
    if (buttonPlayAgain_) buttonPlayAgain_->OnTouched = Button::Callback::Of<&PopupBasicEndGame::RepeatGame>(this);
}

void PopupBasicEndGame::Init(const std::vector<MatchResult>& matchResults) {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    // Gives a pointer into matchResults, or null if nobody matches. It is good for as long as the
    // vector is, so it must not be kept beyond this call.
    const auto find = [&](auto isMeant) {
        const auto found = std::find_if(matchResults.begin(), matchResults.end(), isMeant);
        return found == matchResults.end() ? nullptr : &*found;
    };
    const MatchResult* const own = find([&](const MatchResult& result) { return result.IdUser == player; });
    // Without a result for the local player none of the steps below runs, and texts, avatars and
    // buttons stay as they are.
    if (!own) return;
    InitCommon(own->IsWinner);
    // The partner is the first other player with the same outcome. In a game without pairs this
    // can be just another loser, but InitAvatars ignores it then.
    InitAvatars(*own, find([&](const MatchResult& result) {
        return result.IsWinner == own->IsWinner && result.IdUser != player;
    }));
    InitTranslations(*own);
    InitBenefits(*own);
    InitBottomButtons();
}

void PopupBasicEndGame::AvatarLayout::Show(const MatchResult& result) const {
    if (spriteAvatar) spriteAvatar->SetAvatarSprite(result.IdUser, AvatarType::MediumAvatar);
    // Goes by each player's own result, so both avatars of a winning pair wear the crown.
    SetActive(spriteCrown, result.IsWinner);
}

void PopupBasicEndGame::InitAvatars(const MatchResult& own, const MatchResult* partner) {
    avatarLayoutMain_.Show(own);
    if (RoomInfo::Current().Pairs) {
        // If the partner has no result, the second avatar is left as it is and not hidden.
        if (partner) avatarLayoutPair_.Show(*partner);
        return;
    }
    // Hidden before the layout, so that the container is arranged for one avatar.
    SetActive(avatarLayoutPair_.avatar, false);
    LayOut(playerContainer_);
}

void PopupBasicEndGame::InitTranslations(const MatchResult& own) {
    const ILocales& texts = ILocales::Current();
    const std::string reason = KnownReason(own);
    // Concerns the text of an ordinary loss alone; the title and the labels of the buttons keep to
    // the reason.
    const bool hasPaid = reason == "normal.lose" && IsCreditsPaidGame();
    WriteTo(bandOutcomeLabel_, texts.Get(reason + ".title"));
    // Some servers say it in words, as the newer results show it: no key has a space.
    const bool isInWords = own.Reason.find(' ') != std::string::npos;
    // A sentence from the server is shown here word for word and even goes before the text for
    // paid games. The other labels still need a key, so they use the one that KnownReason has
    // found.
    WriteTo(outcomeReasonLabel_, isInWords ? own.Reason : texts.Get(hasPaid ? "normal.paid.text" : reason + ".text"));
    WriteTo(rematchButtonLabel_, texts.Get(reason + ".rematch"));
    WriteTo(toLobbyButtonLabel_, texts.Get(reason + ".tolobby"));
}

void PopupBasicEndGame::InitBenefits(const MatchResult& own) {
    using Kestrow::SDK::Extensions::ColorExtensions::HexToColor;
    if (bandOutcomeBg_)
        bandOutcomeBg_->SetColor(own.IsWinner ? HexToColor("00CC48FF", PureGreen) : HexToColor("FF1600FF", PureRed));
    const BenefitsLayout& benefits = benefitsLayout_;
    // What doesn't apply has to be hidden before the container is laid out, so that the grid is
    // arranged with the final set.
    if (!Settings::DefaultGameServerSettings::Current().NewRankingActive) SetActive(benefits.benefitsTrophy, false);
    // Covers both a win of 0 and the -1 of a result without coins. The label is written below all
    // the same, but its row is hidden then.
    if (own.Coins < 1) SetActive(benefits.benefitsCoins, false);
    LayOut(benefitsContainer_);
    WriteTo(benefits.benefitsCoinAmountLabel, "+" + Extensions::MiscExt::ToStringLocale(own.Coins));
    WriteTo(benefits.benefitsExpAmountLabel,
            "+" + Extensions::MiscExt::ToStringLocale(std::max<std::int64_t>(own.Points, 0)));
    // Trophies can be lost too, so the sign follows the number, whereas coins and points have a
    // fixed plus.
    WriteTo(benefits.benefitsTrophyAmountLabel, Signed(own.Trophies));
    ShowSprite(benefits.benefitsTrophySprite.Get(), own.IsWinner ? "trophy-win" : "trophy-lose");
}

void PopupBasicEndGame::InitBottomButtons() {
    // Either condition is enough to take away the button for another game; the way back to the
    // lobby stays.
    if (IsCreditsPaidGame() || RoomInfo::Current().HidesButtons()) HideButtonContinue();
    // Comes after the hiding, so that the buttons that remain are the ones arranged.
    if (buttonsContainer_) buttonsContainer_->LayoutLater();
}

void PopupBasicEndGame::HideButtonContinue() { SetActive(buttonPlayAgain_, false); }

}  // namespace KestrowLib
