#include "client/features/progress/ranking/ranking_manager.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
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

void SayThereIsNothing() { NodePopups::ShowErrorMessage("PopupRanking.Empty", FeedbackType::Neutral); }

void SayTryAgain() { NodePopups::ShowErrorMessage("PopupRanking.TryAgain", FeedbackType::Neutral); }

}  // namespace

RankingManager& RankingManager::Current() { return engine::Application::Current().Get<RankingManager>(); }

void RankingManager::Start() {
    auto& events = IOC::ActiveContainer::Resolve<IServerEvents>().Service();
    events.SubscribeToServerExtension(*this, "ranking.ranking",
                                      ServerExtensionHandler::Of<&RankingManager::OnReceivedRanking>(this));
    Doors::Current().SetOpener("ranking", {*this, [this] { RequestRanking(); }});
}

bool RankingManager::IsNewRankingActive() { return Settings::DefaultGameServerSettings::Current().NewRankingActive; }

std::int64_t RankingManager::SecondsLeft() const {
    return (data_.EndOfLeaguesTimeStamp - TimeUtils::CurrentAdjustedServerTimeMillis()) / 1000;
}

void RankingManager::OpenPopupRankingCached() {
    const bool isOlder = !IsNewRankingActive() && Settings::SceneSettings::Current().UseAltLobbyScene();
    IPopups::Current().Open({.popup = isOlder ? "PopupRanking" : "PopupRankingCrowns", .unique = true});
}

// By trophies

bool RankingManager::IsKnown() const {
    const bool isOwn = player_ != 0 && player_ == IGameClient::Current().GetPlayerKestrowId();
    return isOwn && (data_.EndOfLeaguesTimeStamp <= 0 || SecondsLeft() > 0);
}

void RankingManager::RequestRanking() {
    const std::chrono::milliseconds age(TimeUtils::CurrentTimeMillis() - rankingResultTimestamp_);
    if (!IsNewRankingActive())
        RequestOlderRanking();
    else if (IsKnown() && age.count() >= 0 && age < CacheTime)
        OpenPopupRankingCached();
    else
        RequestRankingWithoutCache();
}

engine::Task<> RankingManager::RequestRankingWithoutCache() {
    if (std::exchange(isLoading_, true)) co_return;
    LoadingCover cover;
    const engine::Ref place(CurrentScene::Get());
    bool isThere = false;
    try {
        isThere = co_await Load();
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        isLoading_ = false;
        co_return;
    } catch (const std::exception&) {
        // The player hears of it below.
    }
    isLoading_ = false;
    cover.Hide();
    if (!place) co_return;  // on a slow line the player may sit at a table by now
    isThere ? OpenPopupRankingCached() : SayTryAgain();
}

/// What was known stays until all of the new is there. False when there is no league.
engine::Task<bool> RankingManager::Load() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const bool isKnown = IsKnown();
    PopupRankingCrownsData data;
    if (isKnown) data = data_;
    int league = league_;
    if (!isKnown) {
        const TrophiesLeaguePagination leagues = co_await RankingApiRequests::GetLeagues();
        if (leagues.Values.empty()) co_return false;
        const TrophiesLeague& own = leagues.Values.front();
        league = own.League;
        data.EndOfLeaguesTimeStamp = leagues.EndOfLeagues;
        if (!own.BenefitsByPos.empty()) data.Benefit = std::make_shared<BenefitWrapper>(own.BenefitsByPos.front());
    }
    data.Ranking = co_await RankingApiRequests::GetRanking(league, false, RANKING_ELEMENTS);
    if (!isKnown) {
        data.RankingLastWeek = co_await RankingApiRequests::GetRanking(league, true, RANKING_ELEMENTS);
    }
    data_ = std::move(data);
    league_ = league;
    player_ = player;
    rankingResultTimestamp_ = TimeUtils::CurrentTimeMillis();
    OnChanged.InvokeSafe();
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
    data_ = {.Ranking = GetAMockedRank(), .RankingLastWeek = GetAMockedRank()};
    data_.EndOfLeaguesTimeStamp = leagues.EndOfLeagues;
    if (!leagues.Values.empty() && !leagues.Values.front().BenefitsByPos.empty())
        data_.Benefit = std::make_shared<BenefitWrapper>(leagues.Values.front().BenefitsByPos.front());
    player_ = 0;  // nobody's: the next request is for the real ones
    OnChanged.InvokeSafe();
    OpenPopupRankingCached();
}

// By experience

engine::Task<> RankingManager::RequestOlderRanking() {
    if (std::exchange(isLoading_, true)) co_return;
    LoadingCover cover;
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const auto status = co_await GameRequests::RequestRankingStatus.Ask();
    isLoading_ = false;
    cover.Hide();
    if (player != IGameClient::Current().GetPlayerKestrowId()) co_return;
    status.Success() ? OnReceivedRankingStatus(status.Result->Params()) : SayTryAgain();
}

void RankingManager::OnReceivedRankingStatus(const engine::GameServerObject& params) {
    if (!params.Find<engine::GameServerArray>("rt")) return SayThereIsNothing();
    const ServerObject status(params);
    data_ = {};
    player_ = 0;
    data_.EndOfLeaguesTimeStamp = status.GetLong("nr", -1);
    data_.Benefit = Core::Benefit::CreateOrNull(status.GetObject("rw"));
    GameRequests::RequestRankingRanking(0);
    GameRequests::RequestRankingRanking(1);
    OpenPopupRankingCached();
}

void RankingManager::OnReceivedRanking(const engine::GameServerObject& params) {
    const auto* const lines = params.Find<engine::GameServerArray>("rt");
    if (!lines) return SayThereIsNothing();
    std::vector<UserRank>& ranking = params.ContainsKey("rtp") ? data_.Ranking : data_.RankingLastWeek;
    ranking.clear();
    for (const engine::GameServerValue& line : *lines) {
        const auto* const entries = line.If<engine::GameServerArray>();
        if (entries && ranking.size() < MostLines) ranking.push_back(ReadLine(*entries, int(ranking.size()) + 1));
    }
    OnChanged.InvokeSafe();
}

}  // namespace KestrowLib
