#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/base/core/events/app_events.h"
#include "client/base/core/react/event.h"
#include "client/features/rewards/gifts/gift_manager.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What the wheel of fortune takes to turn: nothing now and then, a ticket that the player has, or money. It knows from
/// the login on, and the door to the wheel has a badge while there is something to win for nothing.
///   ExtraBonus::Current().Open();
class ExtraBonus : public virtual engine::Tracked {
public:
    enum class Mode { Free, Payment, Reward, Disabled };
    static constexpr std::int64_t LeastPause = 30'000;  ///< milliseconds between two questions

    static constexpr const char* SpecialTicket = "ticket.special";
    static constexpr const char* RewardTicket = "ticket.reward";
    static constexpr const char* VideoTicket = "ticket.video";

    static ExtraBonus& Current();
    /// With the program.
    void Start();

    Mode CurrentMode() const { return mode_; }
    /// On the server's clock, in milliseconds; when it turns for nothing again.
    std::int64_t NextCollect() const { return nextCollect_; }
    Kestrow::SDK::React::Event<> OnChanged;

    /// Asks the backend.
    engine::Task<> Refresh();
    /// Whatever wheel there is now, unless one is open.
    void Open();
    static void SayThereIsNone();

    /// The player has seen a video for a spin, and hasn't got the wheel yet: remembered on the device, so that no
    /// failed call and no sudden end costs another video.
    static bool IsVideoUnpaid();
    static void SetVideoUnpaid(bool isUnpaid);

    // The wheels that tickets turn. False when none opens.

    /// Without a ticket of that sort campaigns may know what to do. The screen is covered until something comes.
    static engine::Task<bool> TryOpenNoCurrencyRoulette(std::string ticketType, std::string decisionPoint = "NONE");
    /// Whichever wheel the campaign of that moment brings.
    static engine::Task<> OpenByCampaign(std::string decisionPoint);
    /// With `sells` it also opens for players who have to buy their ticket first.
    static engine::Task<bool> TryOpenVipRoulette(bool sells);

private:
    /// What is missing is asked for by itself then.
    void OnLogin(const Events::AppLoginEvent&) {
        if (!again_.IsMissing()) Refresh();
    }
    void OnLogout(const Events::AppLogoutEvent&) {
        again_.Settle();
        Set(Mode::Disabled);
    }
    /// A gift may be a ticket for the wheel.
    void OnGift(const PostCollectGiftEvent&) { Refresh(); }
    void Set(Mode mode);
    engine::Task<> OpenWhatThereIs();
    engine::Task<> RefreshAt(std::int64_t time);
    void OpenFree();

    Mode mode_ = Mode::Disabled;
    std::int64_t nextCollect_ = 0;
    int questions_ = 0;  ///< only the answer to the last one counts
    int answered_ = 0;   ///< the last question when the mode was set
    std::optional<engine::Task<>> opening_;
    AskAgain again_{{*this, [this] { Refresh(); }}};
};

}  // namespace KestrowLib
