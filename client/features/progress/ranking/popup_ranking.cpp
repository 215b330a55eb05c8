#include "client/features/progress/ranking/popup_ranking.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/features/progress/ranking/ranking_player_widget.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {
namespace {

constexpr engine::Color Chosen = engine::Color::Hex(0xFFC94A), Other = engine::Color::Hex(0xFFFFFF);

Friend PlayerOf(const UserRank& line) {
    Friend player{engine::GameServerObject()};
    player.KestrowId = line.IdUser;
    player.Realname = line.Nickname;
    player.Level = line.Level;
    player.WeekPoints = line.WeekTrophies;
    return player;
}

}  // namespace

void PopupRanking::Describe(engine::ClassBuilder<PopupRanking>& type) {
    type.Base<Popup>().Field("empty", &PopupRanking::empty_).Field("players", &PopupRanking::players_);
}

void PopupRanking::OnAwake() {
    Popup::OnAwake();
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnChildTouched("ThisWeekTab", [this] { Choose(false); });
    OnChildTouched("LastWeekTab", [this] { Choose(true); });
}

/// Not before: the players' widgets wake after this one.
void PopupRanking::OnStart() {
    Popup::OnStart();
    RankingManager::Current().OnChanged.AddListener<&PopupRanking::Show>(this);
    Choose(false);
}

void PopupRanking::Choose(bool isLastWeek) {
    isLastWeek_ = isLastWeek;
    if (auto* const tab = GetChildSprite("ThisWeekTab")) tab->SetColor(isLastWeek ? Other : Chosen);
    if (auto* const tab = GetChildSprite("LastWeekTab")) tab->SetColor(isLastWeek ? Chosen : Other);
    Show();
}

void PopupRanking::Show() {
    const PopupRankingCrownsData& data = RankingManager::Current().Data();
    const std::vector<UserRank>& ranking = isLastWeek_ ? data.RankingLastWeek : data.Ranking;
    empty_->SetActive(ranking.empty());
    ShowPrize(ranking.empty() ? nullptr : data.Benefit.get());
    for (std::size_t i = 0; i < players_.size(); ++i) {
        players_[i]->Object().SetActive(i < ranking.size());
        if (i < ranking.size()) players_[i]->Init(PlayerOf(ranking[i]), DefaultZ(), true, int(i));
    }
}

void PopupRanking::ShowPrize(const Core::IGive* benefit) {
    const RankingPrize prize(benefit);
    Extensions::MiscExt::SetActive(GetChildSceneObject("Prize"), prize.Money || prize.Item);
    if (prize.Money) {
        ShowSprite(GetChildSprite("SpritePrize"), prize.IsCredits ? "credits" : "coin");
        SetChildText("LabelPrize", Extensions::MiscExt::ToStringLocale(*prize.Money));
    } else if (prize.Item) {
        DownloadImage(prize.Picture, GetChildSceneObject("SpritePrize"));
        SetChildText("LabelPrize", prize.Item->Title);
    }
}

void PopupRanking::OnUpdate() {
    Popup::OnUpdate();
    const std::int64_t seconds = std::max<std::int64_t>(0, RankingManager::Current().SecondsLeft());
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    if (seconds == 0) RankingManager::Current().AwaitNextWeek();
    const std::string time = TimeUtils::ParseTime(seconds, TimeUtils::DisplayType::OneDataLocalized);
    SetChildText("LabelTitleNextReward",
                 seconds > 0 ? ILocales::Current().Get("PopupRanking.TimeLeft", {time}) : std::string());
}

}  // namespace KestrowLib
