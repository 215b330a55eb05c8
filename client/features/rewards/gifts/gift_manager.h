#pragma once

#include <map>
#include <optional>
#include <vector>

#include "client/base/core/events/managed_event.h"
#include "client/features/rewards/gifts/show_gift_service.h"

namespace KestrowLib {

/// Presents have come, and are about to be shown; told by the global event manager.
struct PreCollectGiftsEvent : Events::IManagedEvent {
    explicit PreCollectGiftsEvent(std::vector<GiftPtr> gifts) : Gifts(std::move(gifts)) {}
    std::vector<GiftPtr> Gifts;
};

/// The player has taken a present; told by the global event manager once the backend has answered.
struct PostCollectGiftEvent : Events::IManagedEvent {
    PostCollectGiftEvent(GiftPtr gift, bool success) : Gift(std::move(gift)), Success(success) {}
    GiftPtr Gift;
    bool Success;
};

/// Brings the player the presents that wait at the backend, one after the other. The game server counts them with each
/// sign of life: as long as it knows of more than are on their way to the player, the backend is asked which.
class DefaultGiftManager : public virtual engine::Tracked {
public:
    static constexpr double SECONDS_BETWEEN_CHECKS = 30;  ///< while the count stays the same

    /// Once the services are there.
    void Start();

    void CheckForGifts(int count);
    /// How many wait for the player, are shown or being collected.
    int CountKnown() const;

private:
    void OnControllerReady();
    engine::Task<> Refresh();
    void Queue(const engine::ValueList& gifts);
    engine::Task<> OpenOneGift(GiftPtr gift);
    engine::Task<> CollectGift(GiftPtr gift);
    engine::Task<std::optional<bool>> Collect(std::int32_t id);

    std::map<std::int32_t, std::weak_ptr<const GiftModel>> known_;  ///< by id: nobody gets one twice
    std::optional<std::pair<std::int64_t, int>> counted_;           ///< for whom, and how many
    double lastCheck_ = 0;
    bool isDue_ = false, isRefreshing_ = false;
};

}  // namespace KestrowLib
