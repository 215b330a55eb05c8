#pragma once

#include <set>

#include "client/base/core/react/event.h"
#include "client/features/community/friends/friends_api_requests.h"
#include "client/features/community/friends/list_notice.h"
#include "client/features/community/friends/match_log.h"

namespace KestrowLib {

/// The player's friends, those who want to be friends, and those whom the player doesn't want to hear of: the one place
/// through which all screens act on them.
///   FriendListManager::Get().OnFriendsChanged.AddListener<&FriendList::Refresh>(this);
///   co_await FriendListManager::Get().SendFriendRequest(account);
/// It belongs to the account that is logged in. What the player does to these lists shows at once; when the backend
/// doesn't agree, it is taken back and the player hears of it. Blocking waits for the backend.
class FriendListManager : public IFriends {
public:
    using ListState = UI::Friends::ListState;
    using Friends = std::vector<FriendExtract>;
    using Notifications = std::vector<UserNotifcation>;

    static FriendListManager& Get();
    /// Once the services are there.
    void Start();

    /// Friends who are online come first, then favourites, then those who were here last.
    const Friends& FriendList() const { return friends_; }
    static bool PreferedSort(const FriendExtract& one, const FriendExtract& other);
    /// The preferred order, but only friends who are in this game count as online.
    static bool PerGameSort(const FriendExtract& one, const FriendExtract& other);
    /// From now on the list has that order.
    void setPerGameComparer();
    /// Has them fetched, unless they are known or on their way: the first answer may have been lost.
    void LoadFriends();
    /// The backend has told them.
    bool IsListKnown() const { return list_ == ListState::Known; }
    ListState StateOfList() const { return list_; }
    /// None for a stranger.
    const FriendExtract* FindFriend(std::int64_t accountId) const;
    Kestrow::SDK::React::Event<> OnFriendsChanged;

    /// Who waits for the player's answer, whose answer the player waits for, and who isn't heard.
    const Notifications& ReceivedRequestList() const { return received_; }
    const Notifications& SentRequestList() const { return sent_; }
    const Notifications& BlockedList() const { return blocked_; }
    static bool Contains(const Notifications& list, std::int64_t accountId);
    /// How many wait for an answer: known before they are.
    int ReceivedNotificationsCount() const { return receivedCount_; }
    /// Has the lists fetched, unless they are known or on their way.
    void LoadNotifications();
    /// How far the slower of these lists has come.
    ListState StateOfNotifications() const { return std::min(requests_, blockedList_); }
    Kestrow::SDK::React::Event<> OnNotificationChange;

    // What the player wants. Each tells whether it worked.

    using Done = engine::Task<bool>;
    Done ChangeFriendFavourite(std::int64_t friendId, bool favourite);
    Done DeleteFriend(std::int64_t friendId);
    Done SendFriendRequest(std::int64_t accountId);
    Done DeleteFriendRequest(std::int64_t accountId);
    Done HandleFriendRequest(std::int64_t accountId, bool accept);
    Done HandleBlockFriend(std::int64_t accountId, bool block);

    /// Whoever opens it becomes a friend of the player. Empty when it can't be made.
    engine::Task<std::string> MakeFriendLink();

    engine::Task<> RequestFriendList();
    engine::Task<> RequestFriendRequests();
    engine::Task<> RequestBlockedList();

    // IFriends

    void RequestLists() override;
    void Forget() override;
    engine::Task<bool> PutFriendLink(std::string link) override;
    void AddFriends(const engine::GameServerArray& friends) override;
    void AddFriends(const std::vector<FriendExtract>& friends) override;
    void UpdateFriend(const FriendExtract& newcomer) override;
    void AnnounceFriend(const FriendExtract& newcomer) override;
    void SetOffline(std::int64_t accountId) override;
    void RequestFriendInfo(std::int64_t accountId, bool online) override;
    bool IsBlocked(std::int64_t accountId) const override { return Contains(blocked_, accountId); }
    bool HasList() const override;
    void ShowList() override;
    void RefreshMatchList() override { MatchLog::Get().Refresh(); }

private:
    engine::Task<> RequestFriendRequestsCount();
    engine::Task<> FetchInfo(std::int64_t accountId);
    /// For what is unanswered, after a growing pause each time.
    engine::Task<> AskAgain();
    static void LogFailure(const char* text, const std::exception& error);
    void OnFriendRequest(const engine::GameServerObject&) { RequestFriendRequests(); }
    void OnFriendAccepted(const engine::GameServerObject& params);

    enum class Verdict {
        Agreed,
        Refused,
        TooManyBlocked,
        Failed,  ///< nobody knows
        Late     ///< another player is here by then
    };
    /// Writes one of the texts to the log: with what went wrong, or with the account.
    engine::Task<Verdict> Ask(FriendsApiRequests::Done call, const char* failure, const char* done,
                              std::int64_t accountId = 0);
    /// The backend's lists agree only a moment after its answers.
    engine::Task<bool> WaitForBackend();
    engine::Task<> CatchUpOnBlocked(std::int64_t accountId, bool block);
    static void SayWhyNot(Verdict verdict);
    void TakeBack(const FriendExtract& former, Verdict verdict);
    void BringBack(const Notifications& before, std::int64_t accountId, Notifications& list);
    void RemoveFriend(std::int64_t accountId);
    void RemoveReceived(std::int64_t accountId);
    void TellOfNotifications();

    Friends friends_;
    bool (*comparer_)(const FriendExtract&, const FriendExtract&) = PreferedSort;
    ListState list_{}, requests_{}, blockedList_{};
    Notifications received_, sent_, blocked_;
    int receivedCount_ = 0;
    std::set<std::int64_t> gone_;      ///< news of them are late
    std::set<std::int64_t> blocking_;  ///< or the opposite: a second tap would be refused
    struct Unanswered {
        bool friends = false, requests = false, blocked = false;
        std::set<std::int64_t> people{};
        bool IsEmpty() const { return !friends && !requests && !blocked && people.empty(); }
    };
    Unanswered unanswered_;  ///< or with an error
    int fetches_ = 0, requestFetches_ = 0;
    int accounts_ = 0;  ///< answers may come when another player is here
    static constexpr int Nobody = -1;
    int asksAgainFor_ = Nobody;  ///< whose questions are asked again
};

}  // namespace KestrowLib
