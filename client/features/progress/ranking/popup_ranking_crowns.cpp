#include "client/features/progress/ranking/popup_ranking_crowns.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/progress/ranking/friends_ranking.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/gfx/sprite.h"

namespace KestrowLib {
namespace {

constexpr const char* TabTexts[] = {"PopupRanking.ThisWeek", "PopupRanking.LastWeek", "PopupRanking.Friends"};
constexpr std::size_t ThisWeek = 0, LastWeek = 1, Friends = 2;
constexpr engine::Color ChosenText = engine::Color::Hex(0x2B2140), OtherText = engine::Color::White();

}  // namespace

// Players

void WidgetRankingCrownsUser::Describe(engine::ClassBuilder<WidgetRankingCrownsUser>& type) {
    type.Base<Actor>()
        .Field("userAvatar", &WidgetRankingCrownsUser::userAvatar_)
        .Field("labelUserNick", &WidgetRankingCrownsUser::labelUserNick_)
        .Field("labelTrophies", &WidgetRankingCrownsUser::labelTrophies_)
        .Field("labelPosition", &WidgetRankingCrownsUser::labelPosition_)
        .Field("labelLevel", &WidgetRankingCrownsUser::labelLevel_)
        .Field("icon", &WidgetRankingCrownsUser::icon_);
}

void WidgetRankingCrownsUser::Init(const UserRank& player) {
    userAvatar_->Show(player.IdUser);
    labelUserNick_->SetText(player.Nickname);
    labelTrophies_->SetText(Extensions::MiscExt::ToStringLocale(player.WeekTrophies));
    if (labelPosition_) labelPosition_->SetText(player.Position > 0 ? std::to_string(player.Position) : "");
    ShowLevel(player.Level);
    if (!icon_) return;
    const char* const icon = player.IsExperience ? "icon_star" : "icon_trophy";
    icon_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(icon));
}

void WidgetRankingCrownsUser::ShowLevel(std::int32_t level) {
    constexpr float NameAbove = 14;
    if (!labelLevel_) return;
    labelLevel_->Object().SetActive(level > 0);
    labelLevel_->SetLabelText("PopupUserProfile.Level", {level});
    auto& name = labelUserNick_->Object().MakeTransform<engine::RectTransform>();
    name.SetAnchoredPosition({name.AnchoredPosition().x, level > 0 ? NameAbove : 0});
}

void WidgetRankingCrownsContent::Show(std::vector<UserRank> players) {
    players_ = std::move(players);
    Refresh();
}

void WidgetRankingCrownsContent::ShowCell(engine::SceneObject& cell, int index) {
    cell.Get<WidgetRankingCrownsUser>()->Init(players_[std::size_t(index)]);
}

// The screen

void PopupRankingCrowns::Describe(engine::ClassBuilder<PopupRankingCrowns>& type) {
    using Self = PopupRankingCrowns;
    type.Base<BaseUIView>()
        .Field("buttonClose", &Self::buttonClose_)
        .Field("tabButtons", &Self::tabButtons_)
        .Field("chosenFace", &Self::chosenFace_)
        .Field("otherFace", &Self::otherFace_)
        .Field("coins", &Self::coins_)
        .Field("credits", &Self::credits_)
        .Field("top3", &Self::top3_)
        .Field("steps", &Self::steps_)
        .Field("crown", &Self::crown_)
        .Field("topRemaining", &Self::topRemaining_)
        .Field("own", &Self::own_)
        .Field("labelEmpty", &Self::labelEmpty_)
        .Field("prize", &Self::prize_)
        .Field("labelTitleNextReward", &Self::labelTitleNextReward_)
        .Field("labelPrize", &Self::labelPrize_)
        .Field("spritePrize", &Self::spritePrize_)
        .Field("picturePrize", &Self::picturePrize_);
}

engine::Task<> PopupRankingCrowns::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    for (std::size_t i = 0; i < tabButtons_.size(); ++i) {
        tabButtons_[i]->Object().FindChild("Label")->Get<LocalizedLabel>()->SetLabelText(TabTexts[i]);
        tabButtons_[i]->OnClick.AddListener({*this, [this, i] { Choose(i); }});
    }
    RankingManager::Current().OnChanged.AddListener<&PopupRankingCrowns::Show>(this);
    RankingManager::Current().OnChanged.AddListener<&PopupRankingCrowns::RequestFriends>(this);
    FriendsRanking::Current().OnChanged.AddListener<&PopupRankingCrowns::Show>(this);
    FriendListManager::Get().OnFriendsChanged.AddListener<&PopupRankingCrowns::RequestFriends>(this);
    Choose(0);
    return BaseUIView::Initialize(parameters);
}

void PopupRankingCrowns::Choose(std::size_t tab) {
    tab_ = tab;
    RequestFriends();
    for (std::size_t i = 0; i < tabButtons_.size(); ++i) {
        engine::SceneObject& button = tabButtons_[i]->Object();
        button.Get<engine::SpriteRenderer>()->SetSprite(i == tab ? chosenFace_ : otherFace_);
        button.FindChild("Label")->Get<engine::TextRenderer>()->SetColor(i == tab ? ChosenText : OtherText);
    }
    Show();
    RaisePodium();
}

/// Those whom a dead line keeps back are asked for again for as long as the player looks.
void PopupRankingCrowns::RequestFriends() {
    if (tab_ != Friends) return friendsAgain_.Settle();
    FriendsRanking::Current().Request();
    FriendsRanking::Current().IsWhole() ? friendsAgain_.Settle() : friendsAgain_.Later();
}

void PopupRankingCrowns::RaisePodium() {
    constexpr float Below = -450, Above = 360, Rise = 0.4f, Fall = 0.5f, Pause = 0.12f;
    const auto move = [](engine::RectTransform& part, engine::Vec2 from, engine::Vec2 to, float seconds) {
        engine::KillTweensOf(part);
        part.SetAnchoredPosition(from);
        return engine::MoveAnchoredTo(part, to, seconds);
    };
    float delay = 0;
    for (auto step = steps_.rbegin(); step != steps_.rend(); ++step, delay += Pause)
        move(**step, {0, Below}, {}, Rise).SetEase(engine::Ease::OutCubic).SetDelay(delay);
    if (!crownRest_) crownRest_ = crown_->AnchoredPosition();
    const engine::Vec2 rest = *crownRest_;
    move(*crown_, {rest.x, rest.y + Above}, rest, Fall).SetEase(engine::Ease::OutBounce).SetDelay(delay + Rise / 2);
}

const std::vector<UserRank>& PopupRankingCrowns::Players() const {
    const PopupRankingCrownsData& data = RankingManager::Current().Data();
    return tab_ == Friends    ? FriendsRanking::Current().Ranking()
           : tab_ == LastWeek ? data.RankingLastWeek
                              : data.Ranking;
}

void PopupRankingCrowns::Show() {
    const std::vector<UserRank>& players = Players();
    const std::size_t best = std::min(players.size(), top3_.size());
    for (std::size_t i = 0; i < top3_.size(); ++i) {
        top3_[i]->Object().SetActive(i < best);
        if (i < best) top3_[i]->Init(players[i]);
    }
    topRemaining_->Show({players.begin() + std::ptrdiff_t(best), players.end()});
    const bool isWhole = tab_ != Friends || FriendsRanking::Current().IsWhole();
    labelEmpty_->SetActive(isWhole && players.size() <= best);
    labelEmpty_->Get<LocalizedLabel>()->SetLabelText(players.empty() ? "PopupRanking.Empty"
                                                                     : "PopupRanking.NobodyElse");
    ShowOwn(players);
    ShowPrize(tab_ == Friends ? nullptr : RankingManager::Current().Data().Benefit.get());
}

/// Whoever isn't among the best sees at least what they have now.
void PopupRankingCrowns::ShowOwn(const std::vector<UserRank>& players) {
    const auto found = std::ranges::find(players, IGameClient::Current().GetPlayerKestrowId(), &UserRank::IdUser);
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    const bool isListed = found != players.end();
    const bool isShown = isListed || (tab_ == ThisWeek && player);
    own_->Object().SetActive(isShown);
    if (!isShown) return;
    if (isListed) return own_->Init(*found);
    UserRank own;
    own.IdUser = player->KestrowId();
    own.Nickname = player->NickName();
    own.IsExperience = !RankingManager::IsNewRankingActive();
    own.WeekTrophies = own.IsExperience ? std::int32_t(player->WeekPoints) : player->Trophies;
    own_->Init(own);
}

void PopupRankingCrowns::ShowPrize(const Core::IGive* benefit) {
    const RankingPrize prize(benefit);
    prize_->SetActive(prize.Money || prize.Item);
    if (prize.Money) {
        spritePrize_->SetSprite(prize.IsCredits ? credits_ : coins_);
        labelPrize_->SetText(Extensions::MiscExt::ToStringLocale(*prize.Money));
    } else if (prize.Item) {
        picturePrize_->SetSprite(prize.Picture);
        labelPrize_->SetText(prize.Item->Title);
    }
}

void PopupRankingCrowns::Frame() {
    const std::int64_t seconds = std::max<std::int64_t>(0, RankingManager::Current().SecondsLeft());
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    if (seconds == 0) RankingManager::Current().AwaitNextWeek();
    labelTitleNextReward_->Object().SetActive(seconds > 0);
    const std::string time = TimeUtils::ParseTime(seconds, TimeUtils::DisplayType::OneDataLocalized);
    if (seconds > 0) labelTitleNextReward_->SetLabelText("PopupRanking.TimeLeft", {time});
}

}  // namespace KestrowLib
