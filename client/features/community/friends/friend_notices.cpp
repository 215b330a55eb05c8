#include "client/features/community/friends/friend_notices.h"

#include <algorithm>

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_presence.h"
#include "client/screens/views/screen_queue.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr double SecondsToGather = 3, SecondsBetweenNotices = 180, SecondsUntilToldAgain = 1'800;
constexpr float SecondsShown = 7;
constexpr std::size_t MostNames = 5;

/// "Ada, Bruno, Ines…"
std::string NamesOf(const std::vector<const FriendExtract*>& friends) {
    std::string names;
    for (std::size_t i = 0; i < std::min(friends.size(), MostNames); ++i)
        names += (i > 0 ? ", " : "") + DisplayNameOf(*friends[i]);
    return friends.size() > MostNames ? names + "…" : names;
}

}  // namespace

FriendNotices& FriendNotices::Get() { return engine::Application::Current().Get<FriendNotices>(); }

void FriendNotices::Add(const FriendExtract& newcomer) {
    const double now = engine::RealSeconds();
    const auto told = toldAt_.find(newcomer.Id);
    if (told != toldAt_.end() && now < told->second + SecondsUntilToldAgain) return;
    if (std::ranges::count(come_, newcomer.Id) == 0) come_.push_back(newcomer.Id);
    if (!std::exchange(isWaiting_, true)) TellLater(std::max(SecondsToGather, nextAt_ - now));
}

void FriendNotices::Forget() {
    isWaiting_ = false;
    come_.clear();
    toldAt_.clear();
    nextAt_ = 0;
}

engine::Task<> FriendNotices::TellLater(double seconds) {
    co_await engine::Delay(float(seconds));
    Kestrow::SDK::Views::ScreenQueue::Current().Add(
        *this, [this] { return Tell(); }, ScreenMoment::InLobby);
}

/// Who has left meanwhile may be told of next time.
engine::Task<> FriendNotices::Tell() {
    isWaiting_ = false;
    std::vector<const FriendExtract*> here;
    for (const std::int64_t each : std::exchange(come_, {})) {
        const FriendExtract* const known = FriendListManager::Get().FindFriend(each);
        if (known && known->IsOnline) here.push_back(known);
    }
    if (here.empty()) return engine::Task<>::Done();
    const double now = engine::RealSeconds();
    nextAt_ = now + SecondsBetweenNotices;
    for (const FriendExtract* const each : here) toldAt_[each->Id] = now;
    const ILocales& texts = ILocales::Current();
    if (here.size() == 1)
        IToasts::Current().AddFriend(here[0]->Id, DisplayNameOf(*here[0]), SecondsShown);
    else
        IToasts::Current().AddNews(texts.Get("Friends.HereNow", {texts.CI().Format(std::int64_t(here.size()), "N0")}),
                                   NamesOf(here), SecondsShown);
    return engine::Task<>::Done();
}

}  // namespace KestrowLib
