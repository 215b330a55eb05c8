#include "client/features/progress/ranking/friends_ranking.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_presence.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

constexpr std::int64_t FriendsCacheTime = 120'000;

UserRank RankOf(std::int64_t account, std::string name, std::int64_t level, std::int64_t weekPoints) {
    UserRank rank;
    rank.IdUser = account;
    rank.Nickname = std::move(name);
    rank.Level = std::int32_t(level);
    rank.WeekTrophies = std::int32_t(weekPoints);
    rank.IsExperience = true;
    return rank;
}

/// Those who may lead. Who wasn't here all week has won nothing in it, and who has come far wins the most.
FriendListManager::Friends WhomToAsk() {
    constexpr std::int64_t Week = 7 * 86'400'000;
    const std::int64_t weekAgo = TimeUtils::CurrentAdjustedServerTimeMillis() - Week;
    const auto chances = [=](const FriendExtract& one) {
        return std::pair(one.IsOnline || one.LastLogin > weekAgo, one.Level);
    };
    FriendListManager::Friends friends = FriendListManager::Get().FriendList();
    std::ranges::stable_sort(friends, std::greater(), chances);
    if (friends.size() > FriendsRanking::MostFriends) friends.resize(FriendsRanking::MostFriends);
    return friends;
}

/// On a line that stood still, the answer to an earlier question may come first.
engine::Task<AsyncExtensionRequestResult> AskFor(std::int64_t account) {
    auto answer = co_await GameRequests::RequestBasicVariables.Ask(account);
    if (answer.Success() && ServerObject(answer.Result->Params()).GetLong("id", 0) != account)
        answer = co_await GameRequests::RequestBasicVariables.Ask(account);
    co_return answer;
}

std::set<std::int64_t> IdsOf(const FriendListManager::Friends& friends) {
    std::set<std::int64_t> ids;
    for (const FriendExtract& one : friends) ids.insert(one.Id);
    return ids;
}

}  // namespace

FriendsRanking::FriendsRanking() { ConnectionEvents::OnPlayerGone.AddListener<&FriendsRanking::Forget>(this); }

FriendsRanking& FriendsRanking::Current() { return engine::Application::Current().Get<FriendsRanking>(); }

void FriendsRanking::Forget() {
    ranking_.clear();
    friends_.reset();
}

bool FriendsRanking::IsWhole() const {
    return FriendListManager::Get().IsListKnown() && friends_ == IdsOf(WhomToAsk()) &&
           endOfWeek_ == RankingManager::Current().Data().EndOfLeaguesTimeStamp;
}

engine::Task<> FriendsRanking::Request() {
    const std::int64_t age = TimeUtils::CurrentTimeMillis() - loadedAt_;
    if (IsWhole() && age >= 0 && age < FriendsCacheTime) co_return;
    if (requests_++ > 0) co_return;
    std::optional<LoadingCover> cover;
    if (ranking_.empty()) cover.emplace();  // else it only gets newer, or longer
    do {
        requests_ = 1;
        co_await Load();
    } while (requests_ > 1 && !IsWhole());  // whoever asks meanwhile may have a new line
    requests_ = 0;
    cover.reset();
    OnChanged.InvokeSafe();
}

/// One after the other: the game server takes one such question at a time. A friend of whom it says nothing is left
/// out. When the line dies on the way, those who are known stand there until all are.
engine::Task<> FriendsRanking::Load() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const std::int64_t endOfWeek = RankingManager::Current().Data().EndOfLeaguesTimeStamp;
    std::vector<UserRank> ranking;
    if (const UserVariables* const own = IGameClient::Current().PlayerVariables())
        ranking.push_back(RankOf(player, own->NickName(), own->Level(), own->WeekPoints));
    const FriendListManager::Friends friends = WhomToAsk();
    bool isWhole = true;
    for (const FriendExtract& one : friends) {
        const auto answer = co_await AskFor(one.Id);
        if (player != IGameClient::Current().GetPlayerKestrowId()) co_return;
        isWhole = answer.Success();
        if (!isWhole) break;
        const ServerObject profile(answer.Result->Params());
        const auto points = profile.GetLongArray("p");  // in all, level, part of it, this week
        if (profile.GetLong("id", 0) == one.Id && points.size() > 3)
            ranking.push_back(RankOf(one.Id, DisplayNameOf(one), points[1], points[3]));
    }
    if (!isWhole && ranking.size() <= ranking_.size()) co_return;
    std::ranges::stable_sort(ranking, std::greater(), &UserRank::WeekTrophies);
    for (std::size_t i = 0; i < ranking.size(); ++i) ranking[i].Position = std::int32_t(i) + 1;
    ranking_ = std::move(ranking);
    friends_.reset();
    if (isWhole) friends_ = IdsOf(friends);
    endOfWeek_ = endOfWeek;
    loadedAt_ = TimeUtils::CurrentTimeMillis();
}

}  // namespace KestrowLib
