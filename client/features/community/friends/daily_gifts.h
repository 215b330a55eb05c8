#pragma once

#include "client/base/core/react/event.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What friends have given each other today, as the backend counts it.
struct GiftsInfo : ServerObjectWrapper<GiftsInfo> {
    std::vector<std::int64_t> SentToUsers, ReceivedFromUsers;
    std::int32_t MaxDailyGiftsSent = 0, MaxDailyGiftsCollect = 0;

    void UpdateObject(const ServerObject& source);
};

/// The presents that the player gives friends: each friend one a day, and so many of them.
///   if (DailyGifts::Get().CanSendTo(account)) co_await DailyGifts::Get().PostSendGift({account});
class DailyGifts : public virtual engine::Tracked {
public:
    DailyGifts();
    static DailyGifts& Get();

    /// Unless it is known.
    void Load();
    void Forget();
    const GiftsInfo& Today() const { return today_; }
    bool CanSendTo(std::int64_t account) const;
    bool HasSentTo(std::int64_t account) const;
    /// Who may get one, and who has got one: the lists of friends mark them, whichever answer comes first.
    Kestrow::SDK::React::Event<> OnChanged;

    engine::Task<> GetSentGift();
    /// What became of them. Those that were lost can be sent again, those that were refused can't today.
    enum class Delivery { Arrived, Refused, Lost, Unknown };
    /// They count as sent at once: the backend would refuse a second tap.
    engine::Task<Delivery> PostSendGift(std::vector<std::int64_t> friendIds);
    Kestrow::SDK::React::Event<> OnGiftSent;

private:
    engine::Task<> AskInAnHour();

    GiftsInfo today_;
    std::int64_t knownUntil_ = 0;  ///< on the server's clock
    int version_ = 0;              ///< of what is known
    AskAgain again_{engine::Delegate<void()>::Of<&DailyGifts::Load>(this)};
};

}  // namespace KestrowLib
