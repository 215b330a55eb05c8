/*
 * Declares the settings group that remembers fetched bundles, together with the event type that
 * goes with its changes.
 */
#pragma once

#include <map>
#include <string>

#include "client/servers/settings/server/bundle_item.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

struct LocalBundleCacheChangedEvent : BaseSettingsChangedEvent<class LocalBundleCache> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The bundles that this device has fetched, by their guids.
class LocalBundleCache : public SettingsGroup<LocalBundleCache, LocalBundleCacheChangedEvent> {
public:
    // What is kept for one guid. The base name is needed because the bundle manager knows bundles
    // by it and not by guid.
    struct Item : Kestrow::SDK::Serialization::Record<Item> {
        std::string BaseName;
        std::int32_t Version = 0;

        static void Describe(ClassBuilder<Item>& type);
        // AddBundle uses this to detect a change, so a new field has to be compared here too, or
        // its changes would be neither stored nor announced.
        friend bool operator==(const Item& a, const Item& b) {
            return a.BaseName == b.BaseName && a.Version == b.Version;
        }
    };
    std::map<std::string, Item> Bundles;

    void AddBundle(const BundleItem& bundle);
    /// It is in use now.
    bool IsLoaded(const std::string& guid) const;

    static void Describe(ClassBuilder<LocalBundleCache>& type);
};

}  // namespace KestrowLib::Settings
