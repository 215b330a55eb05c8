#pragma once

#include "client/features/goods/inventory/granted_items.h"
#include "client/features/rewards/collections/collections_manager.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"

namespace KestrowLib {

/// What the collection brings next.
std::optional<NotificationProgressBenefitData> PrizeOf(const Collection& collection);

/// Tells the player how far a collection has come, when something that they have got belongs to it.
class NotificationsCollectionsProgressManager : public virtual engine::Tracked {
public:
    /// Once the services are there.
    void Start();

private:
    using Granted = Kestrow::SDK::Services::Feature::Items::Events::GrantInventoryItemsEvent;

    void OnGranted(const Granted&) { Compare(true); }
    /// With what the player has seen. Collections that are new to them begin with what they have by now, in silence.
    engine::Task<> Compare(bool hasNews);
    engine::Task<> CompareAll(bool hasNews);
    static void AddNotification(const Collection& collection, int before);

    std::optional<bool> due_;  ///< the next comparison, and whether the player has got something new
    bool isComparing_ = false;
};

/// The panel that says it. A touch leads to the collection.
class CollectionNotificationProgressWidget : public NotificationProgressWidget {
public:
    static void Describe(engine::ClassBuilder<CollectionNotificationProgressWidget>& type);

protected:
    void OnStart() override;

private:
    void OnNotificationTouched(Button&);
};

}  // namespace KestrowLib
