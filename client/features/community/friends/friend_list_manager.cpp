#include "client/features/community/friends/friend_list_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/features/community/friends/friend_notices.h"
#include "client/features/community/friends/game_invitations.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

namespace Api = FriendsApiRequests;
using Kestrow::SDK::Http::Exceptions::IsRefusal;

constexpr float BackendSeconds = 1;

void Complain(const char* key) { IMessages::Current().ShowMessage(ILocales::Current().Get(key), FeedbackType::Error); }

/// None in the first moment of the program.
Player* ThePlayer() {
    GameClient* const client = GameClient::Get();
    return client ? &client->Player() : nullptr;
}

}  // namespace

FriendListManager& FriendListManager::Get() { return engine::Application::Current().Get<FriendListManager>(); }

void FriendListManager::Start() {
    SetCurrent(this);
    using Handler = ServerExtensionHandler;
    auto& events = IOC::ActiveContainer::Resolve<IServerEvents>().Service();
    events.SubscribeToServerExtension(*this, "friend.request", Handler::Of<&FriendListManager::OnFriendRequest>(this));
    events.SubscribeToServerExtension(*this, "friend.accept", Handler::Of<&FriendListManager::OnFriendAccepted>(this));
}

bool FriendListManager::Contains(const Notifications& list, std::int64_t accountId) {
    return std::ranges::find(list, accountId, &UserNotifcation::Id) != list.end();
}

bool FriendListManager::PreferedSort(const FriendExtract& one, const FriendExtract& other) {
    if (one.IsOnline != other.IsOnline) return one.IsOnline;
    if (one.Favourite != other.Favourite) return one.Favourite;
    return one.LastLogin > other.LastLogin;
}

bool FriendListManager::PerGameSort(const FriendExtract& one, const FriendExtract& other) {
    const auto isHere = [](const FriendExtract& each) {
        return each.IsOnline && each.VideoGame == IGameClient::Current().IdVideoGame();
    };
    if (isHere(one) != isHere(other)) return isHere(one);
    if (one.Favourite != other.Favourite) return one.Favourite;
    return one.LastLogin > other.LastLogin;
}

void FriendListManager::setPerGameComparer() {
    comparer_ = PerGameSort;
    std::ranges::stable_sort(friends_, comparer_);
    OnFriendsChanged.InvokeSafe();
}

const FriendExtract* FriendListManager::FindFriend(std::int64_t accountId) const {
    const auto found = std::ranges::find(friends_, accountId, &FriendExtract::Id);
    return found == friends_.end() ? nullptr : &*found;
}

void FriendListManager::TellOfNotifications() {
    Doors::Current().SetBadge("requests", receivedCount_);
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().UpdateNotifications();
    OnNotificationChange.InvokeSafe();
}

void FriendListManager::Forget() {
    ++fetches_;
    ++requestFetches_;
    ++accounts_;
    friends_.clear();
    list_ = requests_ = blockedList_ = ListState::Unknown;
    received_.clear();
    sent_.clear();
    blocked_.clear();
    gone_.clear();
    unanswered_ = {};
    FriendsConnected.clear();
    receivedCount_ = 0;
    MatchLog::Get().Forget();
    FriendNotices::Get().Forget();
    OnFriendsChanged.InvokeSafe();
    TellOfNotifications();
}

void FriendListManager::LoadFriends() {
    if (IsMissing(list_)) RequestFriendList();
}

void FriendListManager::LoadNotifications() {
    if (IsMissing(requests_)) RequestFriendRequests();
    if (IsMissing(blockedList_)) RequestBlockedList();
    TellOfNotifications();
}

bool FriendListManager::HasList() const {
    const GameClient* const client = GameClient::Get();
    return client && client->FeaturesFriends() && client->FriendListWidget();
}

void FriendListManager::ShowList() {
    if (HasList()) IPopups::Current().Open({.popup = "WidgetFriendList", .unique = true});
}

// Who comes and goes

void FriendListManager::AddFriends(const engine::GameServerArray& friends) {
    if (Player* const player = ThePlayer()) player->AddFriends(friends);
}

void FriendListManager::AddFriends(const std::vector<FriendExtract>& friends) {
    friends_ = friends;
    list_ = ListState::Known;
    std::ranges::stable_sort(friends_, comparer_);
    // Who has left meanwhile is told of when they come back.
    std::erase_if(FriendsConnected, [this](std::int64_t each) {
        const FriendExtract* const known = FindFriend(each);
        return !known || !known->IsOnline;
    });
    if (Player* const player = ThePlayer()) player->AddFriends(friends_);
    OnFriendsChanged.InvokeSafe();
}

void FriendListManager::UpdateFriend(const FriendExtract& newcomer) {
    std::erase_if(friends_, [&](const FriendExtract& each) { return each.Id == newcomer.Id; });
    friends_.insert(std::ranges::upper_bound(friends_, newcomer, comparer_), newcomer);
    if (!newcomer.IsOnline) FriendsConnected.erase(newcomer.Id);
    if (Player* const player = ThePlayer()) player->UpdateFriend(newcomer);
    OnFriendsChanged.InvokeSafe();
}

/// Whoever only goes from one room to the next was here before.
void FriendListManager::AnnounceFriend(const FriendExtract& newcomer) {
    const GameClient* const client = GameClient::Get();
    const FriendExtract* const known = FindFriend(newcomer.Id);
    if (!client || !client->FeaturesFriendsConnectionToasts() || !IsListKnown() || (known && known->IsOnline)) return;
    FriendNotices::Get().Add(newcomer);
}

void FriendListManager::SetOffline(std::int64_t accountId) {
    const FriendExtract* const known = FindFriend(accountId);
    if (!known || !known->IsOnline) return;
    FriendExtract gone = *known;
    gone.IsOnline = false;
    UpdateFriend(gone);
}

void FriendListManager::RemoveFriend(std::int64_t accountId) {
    gone_.insert(accountId);
    FriendsConnected.erase(accountId);
    std::erase_if(friends_, [=](const FriendExtract& each) { return each.Id == accountId; });
    if (Player* const player = ThePlayer()) player->RemoveFriend(accountId);
    OnFriendsChanged.InvokeSafe();
}

void FriendListManager::OnFriendAccepted(const engine::GameServerObject& params) {
    const std::int64_t id = ServerObjectUtils::GetLong(params, "idUser", -1);
    if (id == -1) return;
    gone_.erase(id);
    std::erase_if(sent_, [id](const UserNotifcation& each) { return each.Id == id; });
    FetchInfo(id);
    TellOfNotifications();
}

// What the player wants

engine::Task<FriendListManager::Verdict> FriendListManager::Ask(Api::Done call, const char* failure, const char* done,
                                                                std::int64_t accountId) {
    Verdict verdict = Verdict::Agreed;
    try {
        co_await call;
        KWLog::L(CommonLogCategories::Friends)(done, accountId);
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        verdict = Verdict::Late;
    } catch (const std::exception& error) {
        LogFailure(failure, error);
        const bool isTooMany =
            engine::Culture::Invariant().ToUpper(error.what()).find("FRIENDS_MAX_BANNED") != std::string::npos;
        verdict = isTooMany ? Verdict::TooManyBlocked : IsRefusal(error) ? Verdict::Refused : Verdict::Failed;
    }
    co_return verdict;
}

engine::Task<bool> FriendListManager::WaitForBackend() {
    const int account = accounts_;
    co_await engine::Delay(BackendSeconds);
    co_return account == accounts_;
}

/// The lists are asked for anew after each wish that has come to nothing: they show what became of it.
void FriendListManager::SayWhyNot(Verdict verdict) {
    if (verdict == Verdict::Refused) IToasts::Current().SayThatItFailed();
    if (verdict == Verdict::Failed) IToasts::Current().SayWhatBecameOfIt({});
}

/// What showed at once is taken back. The answer alone may have been lost: the next list knows.
void FriendListManager::TakeBack(const FriendExtract& former, Verdict verdict) {
    gone_.erase(former.Id);
    UpdateFriend(former);
    RequestFriendList();
    SayWhyNot(verdict);
}

FriendListManager::Done FriendListManager::ChangeFriendFavourite(std::int64_t friendId, bool favourite) {
    const FriendExtract* const known = FindFriend(friendId);
    if (!known) co_return false;
    FriendExtract changed = *known;
    changed.Favourite = favourite;
    UpdateFriend(changed);
    const Verdict verdict = co_await Ask(Api::PutFriendFavourite(friendId, favourite), "Couldn't favourite friend! {0}",
                                         "Favourite friend state changed {0}", friendId);
    if (verdict == Verdict::Agreed || verdict == Verdict::Late) co_return verdict == Verdict::Agreed;
    if (const FriendExtract* const now = FindFriend(friendId)) {
        FriendExtract former = *now;
        former.Favourite = !favourite;
        TakeBack(former, verdict);
    }
    co_return false;
}

FriendListManager::Done FriendListManager::DeleteFriend(std::int64_t friendId) {
    const FriendExtract* const known = FindFriend(friendId);
    const std::optional<FriendExtract> former = known ? std::optional(*known) : std::nullopt;
    RemoveFriend(friendId);
    const Verdict verdict =
        co_await Ask(Api::DeleteFriend(friendId), "Couldn't remove friend! {0}", "Removed friend {0}", friendId);
    if (former && verdict != Verdict::Agreed && verdict != Verdict::Late) TakeBack(*former, verdict);
    co_return verdict == Verdict::Agreed;
}

FriendListManager::Done FriendListManager::SendFriendRequest(std::int64_t accountId) {
    const Verdict verdict = co_await Ask(Api::PostFriendRequest(accountId), "Failed to send friend request {0}",
                                         "Sent friend request to ID {0}", accountId);
    if (verdict == Verdict::Late) co_return false;
    if (verdict == Verdict::Agreed)
        IToasts::Current().FireInfoToast("", ILocales::Current().Get("Friends.Requests.OnItsWay"));
    else if (verdict == Verdict::Failed)
        SayWhyNot(verdict);
    else
        Complain("PopupError.FriendsLimit");
    RequestFriendRequests();
    co_return verdict == Verdict::Agreed;
}

FriendListManager::Done FriendListManager::DeleteFriendRequest(std::int64_t accountId) {
    const Notifications before = sent_;
    std::erase_if(sent_, [=](const UserNotifcation& each) { return each.Id == accountId; });
    TellOfNotifications();
    const Verdict verdict = co_await Ask(Api::DeleteFriendRequest(accountId), "Failed to handle friend deletion {0}",
                                         "Friend with ID {0} deleted", accountId);
    if (verdict == Verdict::Failed) BringBack(before, accountId, sent_);
    co_return verdict == Verdict::Agreed;
}

/// The request that the player has dealt with in vain. Nobody knows whether the backend has heard of it.
void FriendListManager::BringBack(const Notifications& before, std::int64_t accountId, Notifications& list) {
    const auto former = std::ranges::find(before, accountId, &UserNotifcation::Id);
    if (former != before.end() && !Contains(list, accountId)) {
        list.push_back(*former);
        receivedCount_ += &list == &received_ ? 1 : 0;
        TellOfNotifications();
    }
    SayWhyNot(Verdict::Failed);
    RequestFriendRequests();
}

void FriendListManager::RemoveReceived(std::int64_t accountId) {
    const auto removed = std::erase_if(received_, [=](const UserNotifcation& each) { return each.Id == accountId; });
    receivedCount_ = std::max(0, receivedCount_ - int(removed));
}

FriendListManager::Done FriendListManager::HandleFriendRequest(std::int64_t accountId, bool accept) {
    if (accept) gone_.erase(accountId);
    const Notifications before = received_;
    RemoveReceived(accountId);
    TellOfNotifications();
    const engine::Task<bool> pause = WaitForBackend();
    const char* const done = accept ? "Friend with ID {0} accepted" : "Friend with ID {0} rejected";
    const Verdict verdict = co_await Ask(Api::PutFriendRequestAction(accountId, accept),
                                         "Failed to handle friend request {0}", done, accountId);
    if (verdict == Verdict::Late) co_return false;
    if (verdict == Verdict::Refused) Complain("PopupError.FriendRequestCancelled");
    if (verdict == Verdict::Failed) BringBack(before, accountId, received_);
    if (!accept) co_return verdict == Verdict::Agreed;
    const bool isSamePlayer = co_await pause;
    if (isSamePlayer) FetchInfo(accountId);  // also when only the answer was lost
    co_return verdict == Verdict::Agreed;
}

FriendListManager::Done FriendListManager::HandleBlockFriend(std::int64_t accountId, bool block) {
    if (!blocking_.insert(accountId).second) co_return false;
    const Api::Done call = block ? Api::PostFriendBan(accountId) : Api::DeleteFriendBan(accountId);
    const char* const done = block ? "Friend with ID {0} blocked" : "Friend with ID {0} unblocked";
    const Verdict verdict = co_await Ask(call, "Failed to handle friend block {0}", done, accountId);
    blocking_.erase(accountId);
    if (verdict == Verdict::TooManyBlocked) Complain("Friends.MaxBlock");
    SayWhyNot(verdict);
    if (verdict == Verdict::Failed) RequestLists();
    if (verdict != Verdict::Agreed) co_return false;
    if (block) {
        RemoveReceived(accountId);
        std::erase_if(sent_, [=](const UserNotifcation& each) { return each.Id == accountId; });
        UserNotifcation blocked;  // until the list comes with all that is known
        blocked.Id = accountId;
        blocked_.push_back(blocked);
        RemoveFriend(accountId);
    } else {
        gone_.erase(accountId);
        std::erase_if(blocked_, [=](const UserNotifcation& each) { return each.Id == accountId; });
    }
    TellOfNotifications();
    CatchUpOnBlocked(accountId, block);
    co_return true;
}

engine::Task<> FriendListManager::CatchUpOnBlocked(std::int64_t accountId, bool block) {
    const bool isSamePlayer = co_await WaitForBackend();
    if (!isSamePlayer) co_return;
    RequestBlockedList();
    if (block) co_return;
    FetchInfo(accountId);
    RequestFriendRequests();
}

engine::Task<std::string> FriendListManager::MakeFriendLink() {
    try {
        const std::string link = co_await Api::PostFriendLink();
        if (link.starts_with("https://") || link.starts_with("http://")) co_return link;
        KWLog::W(CommonLogCategories::Friends)("This is no friend link: {0}", link);
    } catch (const std::exception& error) {
        LogFailure("Failed to make a friend link {0}", error);
    }
    co_return std::string();
}

engine::Task<bool> FriendListManager::PutFriendLink(std::string link) {
    const Verdict verdict =
        co_await Ask(Api::PutFriendLink(link), "Failed to handle put friend link {0}", "Friend link put");
    co_return verdict == Verdict::Agreed;
}

}  // namespace KestrowLib
