#include "client/features/progress/ranking/friends_ranking.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_presence.h"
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

}  // namespace

FriendsRanking& FriendsRanking::Current() { return engine::Application::Current().Get<FriendsRanking>(); }

engine::Task<> FriendsRanking::Request() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    if (player_ != player) ranking_.clear();  // they are somebody else's friends
    const std::int64_t age = TimeUtils::CurrentTimeMillis() - loadedAt_;
    if (isLoading_ || (player_ == player && age >= 0 && age < FriendsCacheTime)) co_return;
    isLoading_ = true;
    LoadingCover cover;
    co_await Load(player);
    cover.Hide();
    isLoading_ = false;
    OnChanged.InvokeSafe();
}

/// One after the other: the game server takes one such question at a time. A friend of whom it says nothing is left
/// out. When the line dies on the way, those who are known count only until somebody asks again.
engine::Task<> FriendsRanking::Load(std::int64_t player) {
    std::vector<UserRank> ranking;
    if (const UserVariables* const own = IGameClient::Current().PlayerVariables())
        ranking.push_back(RankOf(player, own->NickName(), own->Level(), own->WeekPoints));
    const FriendListManager::Friends friends = WhomToAsk();
    bool isWhole = true;
    for (const FriendExtract& one : friends) {
        const auto answer = co_await GameRequests::RequestBasicVariables.Ask(one.Id);
        isWhole = answer.Success();
        if (!isWhole) break;
        const ServerObject profile(answer.Result->Params());
        const auto points = profile.GetLongArray("p");  // in all, level, part of it, this week
        if (profile.GetLong("id", 0) == one.Id && points.size() > 3)
            ranking.push_back(RankOf(one.Id, DisplayNameOf(one), points[1], points[3]));
    }
    if (!isWhole && player_ == player && ranking.size() <= ranking_.size()) co_return;
    std::ranges::stable_sort(ranking, std::greater(), &UserRank::WeekTrophies);
    for (std::size_t i = 0; i < ranking.size(); ++i) ranking[i].Position = std::int32_t(i) + 1;
    ranking_ = std::move(ranking);
    player_ = player;
    loadedAt_ = isWhole ? TimeUtils::CurrentTimeMillis() : 0;
}

}  // namespace KestrowLib
