#pragma once

#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib {

/// What the player knows of a collection.
struct UserCollection : Kestrow::SDK::Serialization::Record<UserCollection> {
    std::string Uid;
    std::int32_t NumCollectiblesCollectedChecked = 0;  ///< how many things they had when they looked last
    std::int64_t LastCheckedDate = 0;                  ///< on the server's clock, in milliseconds; 0: never
    bool HasRewardPending = false;

    static void Describe(ClassBuilder<UserCollection>& type);
};

struct UserCollectionsSettingsChangedEvent : BaseSettingsChangedEvent<class UserCollectionsSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// What the player knows of all collections, on this device and at the backend.
class UserCollectionsSettings : public SettingsGroup<UserCollectionsSettings, UserCollectionsSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<UserCollectionsSettings>& type);

    /// Valid until the next change; none for a collection that nobody has heard of.
    static const UserCollection* GetUserCollection(const std::string& uid);
    /// With the number of things in it the player has seen it now.
    static void UpdateUserCollection(const std::string& uid, bool rewardPending, std::int32_t numCollected = -1);
    /// Stores what has changed, and sends it: once for all collections of an answer.
    static void CollectionsSettingsUpdated();

private:
    std::vector<UserCollection> userCollections_;
    bool isUpdated_ = false;
};

}  // namespace KestrowLib
