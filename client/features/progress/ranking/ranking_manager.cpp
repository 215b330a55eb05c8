#include "client/features/progress/ranking/ranking_manager.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/date/date_utils.h"
#include "client/features/lobby/doors.h"
#include "client/features/progress/ranking/ranking_api_requests.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {
namespace {

constexpr engine::TimeSpan CacheTime = Extensions::TimeDateExt::Minutes(2);
/// Of the game server's ranking.
constexpr std::size_t MostLines = 11;

/// The game server sends a line as [account, name, -, points, level].
UserRank ReadLine(const engine::GameServerArray& line, int position) {
    const auto entry = [&line](std::size_t index) {
        const engine::GameServerValue* const value = line.FindValue(index);
        return value ? value->ToValue() : engine::Value();
    };
    UserRank rank;
    const engine::Value name = entry(1);
    rank.IdUser = entry(0).ToInt64();
    rank.Nickname = name.If<std::string>() ? *name.If<std::string>() : "";
    rank.WeekTrophies = std::int32_t(entry(3).ToInt64());
    rank.Position = position;
    rank.Level = std::int32_t(entry(4).ToInt64());
    rank.IsExperience = true;
    return rank;
}

/// Nothing when the answer got lost, or when a late one has come to an earlier question for the other week.
engine::Task<std::optional<std::vector<UserRank>>> AskForWeek(bool isLast) {
    const auto answer = co_await GameRequests::RequestRankingRanking.Ask(std::int16_t(isLast), false);
    if (!answer.Success()) co_return std::nullopt;
    const engine::GameServerObject params = answer.Result->Params();
    if (params.ContainsKey("rtp") == isLast) co_return std::nullopt;
    std::vector<UserRank> ranking;
    if (const auto* const lines = params.Find<engine::GameServerArray>("rt"))
        for (const engine::GameServerValue& line : *lines) {
            const auto* const entries = line.If<engine::GameServerArray>();
            if (entries && ranking.size() < MostLines) ranking.push_back(ReadLine(*entries, int(ranking.size()) + 1));
        }
    co_return ranking;
}

/// The older lobby has a screen of its own for the ranking by experience.
const char* Screen() {
    const bool isOlder = !RankingManager::IsNewRankingActive() && Settings::SceneSettings::Current().UseAltLobbyScene();
    return isOlder ? "PopupRanking" : "PopupRankingCrowns";
}

}  // namespace

RankingManager& RankingManager::Current() { return engine::Application::Current().Get<RankingManager>(); }

void RankingManager::Start() {
    ConnectionEvents::OnPlayerGone.AddListener<&RankingManager::Forget>(this);
    Doors::Current().SetOpener("ranking", {*this, [this] { RequestRanking(); }});
}

bool RankingManager::IsNewRankingActive() { return Settings::DefaultGameServerSettings::Current().NewRankingActive; }

std::int64_t RankingManager::SecondsLeft() const {
    return (data_.EndOfLeaguesTimeStamp - TimeUtils::CurrentAdjustedServerTimeMillis()) / 1000;
}

void RankingManager::Forget() {
    data_ = {};
    rankingResultTimestamp_ = 0;
    opening_.reset();  // the next player doesn't wait for it
}

bool RankingManager::IsKnown() const {
    return rankingResultTimestamp_ != 0 && (data_.EndOfLeaguesTimeStamp <= 0 || SecondsLeft() > 0);
}

void RankingManager::RequestRanking() {
    const std::chrono::milliseconds age(TimeUtils::CurrentTimeMillis() - rankingResultTimestamp_);
    if (IsKnown() && age.count() >= 0 && age < CacheTime)
        OpenPopupRankingCached();
    else if (!opening_ || opening_->IsDone())
        opening_ = RequestRankingWithoutCache();
}

void RankingManager::OpenPopupRankingCached() { IPopups::Current().Open({.popup = Screen(), .unique = true}); }

/// On a slow line the player may sit at a table by then.
engine::Task<> RankingManager::RequestRankingWithoutCache() {
    LoadingCover cover;
    const engine::Ref place(CurrentScene::Get());
    const Answer load = Load();
    const std::optional<bool> isThere = co_await load;
    cover.Hide();
    if (!place) co_return;
    if (isThere == true) co_return OpenPopupRankingCached();
    NodePopups::ShowErrorMessage(isThere ? "PopupRanking.Empty" : "PopupRanking.TryAgain", FeedbackType::Neutral);
}

/// The clocks of the servers don't agree to the second: it is asked for after a pause.
void RankingManager::AwaitNextWeek() {
    if (data_.EndOfLeaguesTimeStamp > 0) nextWeek_.Later();
}

engine::Task<> RankingManager::BringNextWeek() {
    if (SecondsLeft() > 0 || !IPopups::Current().IsOpen(Screen())) co_return nextWeek_.Settle();
    nextWeek_.Later();
    const Answer load = Load();
    co_await load;
    if (SecondsLeft() > 0) nextWeek_.Settle();
}

/// What was known stays until all of the new is there.
RankingManager::Answer RankingManager::Load() { return IsNewRankingActive() ? LoadLeague() : LoadOlder(); }

void RankingManager::Take(PopupRankingCrownsData data, std::int64_t loadedAt) {
    data_ = std::move(data);
    rankingResultTimestamp_ = loadedAt;
    OnChanged.InvokeSafe();
}

// By trophies

RankingManager::Answer RankingManager::LoadLeague() {
    const bool isKnown = IsKnown();
    PopupRankingCrownsData data;
    if (isKnown) data = data_;
    int league = league_;
    try {
        if (!isKnown) {
            const TrophiesLeaguePagination leagues = co_await RankingApiRequests::GetLeagues();
            if (leagues.Values.empty()) co_return std::nullopt;
            const TrophiesLeague& own = leagues.Values.front();
            league = own.League;
            data.EndOfLeaguesTimeStamp = leagues.EndOfLeagues;
            if (!own.BenefitsByPos.empty()) data.Benefit = std::make_shared<BenefitWrapper>(own.BenefitsByPos.front());
        }
        data.Ranking = co_await RankingApiRequests::GetRanking(league, false, RANKING_ELEMENTS);
        if (!isKnown) data.RankingLastWeek = co_await RankingApiRequests::GetRanking(league, true, RANKING_ELEMENTS);
    } catch (const engine::OperationCanceledException&) {
        throw;  // somebody else plays by now
    } catch (const std::exception&) {
        co_return std::nullopt;
    }
    league_ = league;
    Take(std::move(data), TimeUtils::CurrentTimeMillis());
    co_return true;
}

std::vector<UserRank> RankingManager::GetAMockedRank() {
    std::vector<UserRank> ranking(51);
    for (int i = 0; i < int(ranking.size()); ++i) {
        UserRank& line = ranking[std::size_t(i)];
        line.Position = i + 1;
        line.IdUser = line.Position;
        line.Nickname = "User" + std::to_string(line.Position);
        line.WeekTrophies = 500 - line.Position;
    }
    return ranking;
}

engine::Task<> RankingManager::OpenMockedRank() {
    const TrophiesLeaguePagination leagues = co_await RankingApiRequests::GetLeagues();
    PopupRankingCrownsData data{.Ranking = GetAMockedRank(), .RankingLastWeek = GetAMockedRank()};
    data.EndOfLeaguesTimeStamp = leagues.EndOfLeagues;
    if (!leagues.Values.empty() && !leagues.Values.front().BenefitsByPos.empty())
        data.Benefit = std::make_shared<BenefitWrapper>(leagues.Values.front().BenefitsByPos.front());
    Take(std::move(data), 0);  // the next request is for the real ones
    OpenPopupRankingCached();
}

// By experience

/// Asked for anew each time.
RankingManager::Answer RankingManager::LoadOlder() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const auto status = co_await GameRequests::RequestRankingStatus.Ask();
    if (!status.Success()) co_return std::nullopt;
    const engine::GameServerObject params = status.Result->Params();
    if (!params.Find<engine::GameServerArray>("rt")) co_return false;
    const auto thisWeek = co_await AskForWeek(false);
    if (!thisWeek) co_return std::nullopt;
    const auto lastWeek = co_await AskForWeek(true);
    if (!lastWeek || player != IGameClient::Current().GetPlayerKestrowId()) co_return std::nullopt;
    PopupRankingCrownsData data{.Ranking = *thisWeek, .RankingLastWeek = *lastWeek};
    data.EndOfLeaguesTimeStamp = ServerObject(params).GetLong("nr", -1);
    data.Benefit = Core::Benefit::CreateOrNull(ServerObject(params).GetObject("rw"));
    Take(std::move(data), 0);
    co_return true;
}

}  // namespace KestrowLib
