#include "client/features/community/friends/daily_gifts.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

std::string PathOfGifts() {
    return RESTClient::MakePath("/game/gift/{0}/{1}/dailyGifts",
                                {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()});
}

}  // namespace

void GiftsInfo::UpdateObject(const ServerObject& source) {
    SentToUsers = source.GetLongArray("sentToUsers");
    ReceivedFromUsers = source.GetLongArray("receivedFromUsers");
    MaxDailyGiftsSent = source.GetInt("maxDailyGiftsSent", 0);
    MaxDailyGiftsCollect = source.GetInt("maxDailyGiftsCollect", 0);
}

DailyGifts::DailyGifts() { ConnectionEvents::OnPlayerGone.AddListener<&DailyGifts::Forget>(this); }

DailyGifts& DailyGifts::Get() { return engine::Application::Current().Get<DailyGifts>(); }

void DailyGifts::Load() {
    if (TimeUtils::CurrentAdjustedServerTimeMillis() >= knownUntil_) GetSentGift();
}

void DailyGifts::Forget() {
    today_ = {};
    knownUntil_ = 0;
    ++version_;
    again_.Settle();
    OnChanged.InvokeSafe();
}

bool DailyGifts::CanSendTo(std::int64_t account) const {
    return std::int32_t(today_.SentToUsers.size()) < today_.MaxDailyGiftsSent && !HasSentTo(account);
}

bool DailyGifts::HasSentTo(std::int64_t account) const {
    return std::ranges::find(today_.SentToUsers, account) != today_.SentToUsers.end();
}

engine::Task<> DailyGifts::GetSentGift() {
    try {
        const std::string path = PathOfGifts();
        const GiftsInfo answer = co_await Backend::Get<GiftsInfo>(path);
        today_ = answer;
        again_.Settle();
        knownUntil_ = TimeUtils::NextServerHour();
        AskInAnHour();
        OnChanged.InvokeSafe();
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Friends)("Failed to handle get sent gifts {0}", error.what());
        if (!Kestrow::SDK::Http::Exceptions::IsRefusal(error)) again_.Later();
    }
}

/// Who looks at the list over midnight can give again.
engine::Task<> DailyGifts::AskInAnHour() {
    const int version = ++version_;
    const std::function<bool()> isOver = [this, version, end = knownUntil_] {
        return version != version_ || TimeUtils::CurrentAdjustedServerTimeMillis() >= end;
    };
    co_await engine::Until(isOver);
    if (version == version_) GetSentGift();
}

engine::Task<DailyGifts::Delivery> DailyGifts::PostSendGift(std::vector<std::int64_t> friendIds) {
    today_.SentToUsers.insert(today_.SentToUsers.end(), friendIds.begin(), friendIds.end());
    OnChanged.InvokeSafe();
    engine::ValueList ids;
    for (const std::int64_t id : friendIds) ids.push_back(std::to_string(id));
    Delivery delivery = Delivery::Unknown;
    try {
        const std::string path = PathOfGifts();
        const engine::Table query{{"idFriends", ids}};
        co_await Backend::Post(path, query);
        delivery = Delivery::Arrived;
    } catch (const engine::OperationCanceledException&) {
        throw;  // somebody else plays by now
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Friends)("Failed to handle send gift {0}", error.what());
        if (Kestrow::SDK::Http::Exceptions::IsRefusal(error)) delivery = Delivery::Refused;
    }
    if (delivery != Delivery::Arrived) {
        knownUntil_ = 0;
        co_await GetSentGift();
    }
    if (delivery == Delivery::Unknown && knownUntil_ != 0) {  // only the answer may have got lost
        const bool isThere = std::ranges::all_of(friendIds, [this](std::int64_t id) { return HasSentTo(id); });
        delivery = isThere ? Delivery::Arrived : Delivery::Lost;
    }
    if (delivery == Delivery::Arrived) OnGiftSent.InvokeSafe();
    co_return delivery;
}

}  // namespace KestrowLib
