#include "client/features/community/panel/match_list_element_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project_settings.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Friends {
namespace {

/// A game that has no sides.
constexpr std::int32_t ID_WITHOUT_VERSUS_ICON = 3;

/// Only a match that has ended is lost.
const char* OutcomeOf(const Model::Match::Game& match, bool hasWon) {
    using Status = Model::Match::Game::EGameStatus;
    if (hasWon) return "Friends.Match.Winner";
    switch (match.GameStatus) {
        case Status::New:
        case Status::Running:
            return "Friends.Match.Running";
        case Status::Destroyed:
            return "Friends.Match.Destroyed";
        default:
            return "Friends.Match.Looser";
    }
}

}  // namespace

void MatchListElementWidget::Seat::Describe(engine::ClassBuilder<Seat>& type) {
    type.Field("face", &Seat::face).Field("laurel", &Seat::laurel).Field("name", &Seat::name);
}

void MatchListElementWidget::Describe(engine::ClassBuilder<MatchListElementWidget>& type) {
    using Self = MatchListElementWidget;
    type.Base<Actor>()
        .Field("card", &Self::card_)
        .Field("ground", &Self::ground_)
        .Field("game", &Self::game_)
        .Field("labelTitle", &Self::labelTitle_)
        .Field("labelDate", &Self::labelDate_)
        .Field("labelPriceAmount", &Self::labelPriceAmount_)
        .Field("gridPrice", &Self::gridPrice_)
        .Field("gridLayout", &Self::gridLayout_)
        .Field("avatars", &Self::avatars_)
        .Field("versusIcon0", &Self::versusIcon0_)
        .Field("versusIcon1", &Self::versusIcon1_)
        .Field("more", &Self::more_)
        .Field("winColor", &Self::winColor_)
        .Field("lossColor", &Self::lossColor_)
        .Field("winGround", &Self::winGround_)
        .Field("lossGround", &Self::lossGround_);
}

void MatchListElementWidget::OnAwake() {
    Actor::OnAwake();
    for (const auto& button : {card_, more_}) button->OnClick.AddListener<&MatchListElementWidget::Select>(this);
    for (const Seat& seat : avatars_) seat.face->OnOpened.AddListener<&MatchListElementWidget::Leave>(this);
}

void MatchListElementWidget::Show(const Model::Match::Game& match) {
    matchId_ = match.Id;
    const auto* const own = match.LocalPlayer();
    const bool hasWon = own && own->HasWon();
    const ILocales& texts = ILocales::Current();
    if (match.HasNamedTable())
        labelTitle_->SetText(match.PrettyName.empty() ? match.RoomName : match.PrettyName);
    else
        labelTitle_->SetText(texts.Get(OutcomeOf(match, hasWon)));
    labelTitle_->SetColor(hasWon ? winColor_ : lossColor_);
    ground_->SetColor(hasWon ? winGround_ : lossGround_);
    game_->SwitchTo(ProjectSettings::GetCDNIconUrl(Locales::LocalizedGameNameKey(match.VideoGame), "smallicon"));
    gridPrice_->SetActive(hasWon);
    if (hasWon) labelPriceAmount_->SetText(Extensions::MiscExt::ToStringLocale(own->WonCoins));
    const std::int64_t time = TimeUtils::GetOffsetedTimeSpanInMiliSeconds(match.EndDate);
    const auto date = TimeUtils::GetLocalDateTime(TimeUtils::DateTimeFromUnixTimestampMilliseconds(time));
    labelDate_->SetText(match.EndDate > 0 ? texts.CI().Format(date, "d") : "");
    ShowPlayers(match);
}

void MatchListElementWidget::ShowPlayers(const Model::Match::Game& match) {
    for (std::size_t i = 0; i < avatars_.size(); ++i) {
        const bool isThere = i < match.UserGameCoinsList.size();
        avatars_[i].face->Object().SetActive(isThere);
        if (!isThere) continue;
        const auto& player = match.UserGameCoinsList[i];
        avatars_[i].face->Show(player.UserId);
        avatars_[i].laurel->SetActive(player.HasWon());
        avatars_[i].name->SetText(player.Nickname);
    }
    const std::size_t count = match.UserGameCoinsList.size();
    const bool showsSides =
        Settings::BaseGameSettings::Current().UseVersusMatchList && match.VideoGame != ID_WITHOUT_VERSUS_ICON;
    versusIcon0_->SetActive(showsSides && (count == 2 || count == 3));
    versusIcon1_->SetActive(showsSides && (count == 3 || match.Pairs));
    gridLayout_->Rebuild();
}

}  // namespace KestrowLib::UI::Friends
