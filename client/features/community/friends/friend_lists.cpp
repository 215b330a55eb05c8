// What the backend says of friends, requests and blocked players.

#include "client/base/core/diagnostics/kw_log.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/servers/net/http/backoff.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

namespace Api = FriendsApiRequests;

void FriendListManager::LogFailure(const char* text, const std::exception& error) {
    KWLog::W(CommonLogCategories::Friends)(text, error.what());
}

/// Who asked while the player was away is missing in a list that is known.
void FriendListManager::RequestLists() {
    requests_ == ListState::Unknown ? RequestFriendRequestsCount() : RequestFriendRequests();
    RequestFriendList();
    RequestBlockedList();
}

// What got no good answer

/// Nobody else asks for these before the next login.
engine::Task<> FriendListManager::AskAgain() {
    if (std::exchange(asksAgainFor_, accounts_) == accounts_) co_return;
    const int account = accounts_;
    constexpr float LongestPause = 60;
    Backoff pauses(2, LongestPause, 2);
    pauses.Duration(false);  // of the question that has failed
    while (!unanswered_.IsEmpty()) {
        co_await engine::Delay(pauses.Duration(true));
        if (account != accounts_) co_return;
        const Unanswered now = std::exchange(unanswered_, {});
        if (now.friends) co_await RequestFriendList();
        if (now.requests) co_await RequestFriendRequests();
        if (now.blocked) co_await RequestBlockedList();
        for (const std::int64_t each : now.people) co_await FetchInfo(each);
        if (account != accounts_) co_return;
    }
    asksAgainFor_ = Nobody;
}

// The lists

engine::Task<> FriendListManager::RequestFriendList() {
    const int own = ++fetches_;
    unanswered_.friends = false;
    const std::set<std::int64_t> gone = gone_;
    if (IsMissing(list_)) {
        Begin(list_);
        OnFriendsChanged.InvokeSafe();
    }
    Api::Friends answer;
    try {
        answer = co_await Api::GetListOfFriends();
        KWLog::L(CommonLogCategories::Friends)("Parsing received List of friends.");
    } catch (const std::exception& error) {
        LogFailure("Get list of friends failed: {0}", error);
        if (own != fetches_) co_return;
        Fail(list_);
        unanswered_.friends = true;
        AskAgain();
        co_return OnFriendsChanged.InvokeSafe();
    }
    if (own != fetches_) co_return;  // of somebody else, or older than the next one
    // Who is removed while the answer is on its way is still in it.
    std::erase_if(gone_, [&](std::int64_t each) { return gone.contains(each); });
    Friends friends(answer.Values.begin(), answer.Values.end());
    std::erase_if(friends, [this](const FriendExtract& each) { return gone_.contains(each.Id); });
    // The scene also tells who is around.
    if (auto* const scene = friends.empty() ? nullptr : CurrentScene::Get())
        scene->BaseScene().OnReceivedNewListFriends(friends);
    else
        AddFriends(friends);
}

void FriendListManager::RequestFriendInfo(std::int64_t accountId, bool) { FetchInfo(accountId); }

/// Whether they are here is what the backend says by then.
engine::Task<> FriendListManager::FetchInfo(std::int64_t accountId) {
    Api::FriendInfo answer;
    try {
        answer = co_await Api::GetFriendInfo(accountId);
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Friends)("Get info of friend[{0}] failed: {1}", accountId, error.what());
        if (!Kestrow::SDK::Http::Exceptions::IsRefusal(error)) {
            unanswered_.people.insert(accountId);
            AskAgain();
        }
        co_return;
    }
    if (answer.Id == -1 && FindFriend(accountId)) RequestFriendList();  // has removed the player
    if (answer.Id == -1 || gone_.contains(answer.Id)) co_return;
    auto* const scene = CurrentScene::Get();
    if (scene && answer.IsOnline) co_return scene->BaseScene().OnReceivedNewFriend(answer);
    UpdateFriend(answer);
    if (scene) scene->BaseScene().OnFriendOffline(answer);
}

engine::Task<> FriendListManager::RequestFriendRequestsCount() {
    const int own = ++requestFetches_;
    unanswered_.requests = false;
    try {
        const Api::Notifications answer = co_await Api::GetListOfRequests(-1, 0, 0);
        KWLog::L(CommonLogCategories::Friends)("Parsing received Count of UserFriendRequest.");
        if (own != requestFetches_) co_return;
        receivedCount_ = answer.TotalAmount;
        TellOfNotifications();
    } catch (const std::exception& error) {
        LogFailure("Get count of FriendRequests didn't success: {0}", error);
        if (own != requestFetches_) co_return;
        unanswered_.requests = true;
        AskAgain();
    }
}

engine::Task<> FriendListManager::RequestFriendRequests() {
    const int own = ++requestFetches_;
    unanswered_.requests = false;
    Begin(requests_);
    try {
        const Api::Notifications answer = co_await Api::GetListOfRequests();
        KWLog::L(CommonLogCategories::Friends)("Parsing received List of UserFriendRequest.");
        if (own != requestFetches_) co_return;
        received_.clear();
        sent_.clear();
        for (const UserNotifcation& each : answer.Values) (each.IsSent ? sent_ : received_).push_back(each);
        receivedCount_ = answer.TotalAmount;
        requests_ = ListState::Known;
    } catch (const std::exception& error) {
        LogFailure("Get list of FriendRequests didn't success: {0}", error);
        if (own != requestFetches_) co_return;
        Fail(requests_);
        unanswered_.requests = true;
        AskAgain();
    }
    TellOfNotifications();
}

engine::Task<> FriendListManager::RequestBlockedList() {
    unanswered_.blocked = false;
    Begin(blockedList_);
    try {
        const Api::Notifications answer = co_await Api::GetListOfFriendsBanned();
        KWLog::L(CommonLogCategories::Friends)("Parsing received List of banned.");
        blocked_ = answer.Values;
        blockedList_ = ListState::Known;
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        LogFailure("Get list of banned didn't success: {0}", error);
        Fail(blockedList_);
        unanswered_.blocked = true;
        AskAgain();
    }
    TellOfNotifications();
}

}  // namespace KestrowLib
