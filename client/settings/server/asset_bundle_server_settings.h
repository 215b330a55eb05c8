#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// Content that can be downloaded.
struct BundleInventory : Record<BundleInventory> {
    std::map<std::string, std::vector<std::int32_t>> Masters;  ///< what belongs together: places in the list below
    std::vector<std::string> Bundles;                          ///< "name@guid@version", some with "@type"

    static void Describe(ClassBuilder<BundleInventory>& type) {
        type.With(NameAttribute("inventory"))
            .Field("masters", &BundleInventory::Masters)
            .Field("bundles", &BundleInventory::Bundles);
    }
};

struct AssetBundleServerSettingsChangedEvent : BaseSettingsChangedEvent<class AssetBundleServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// A document of its own, which may be long. Its address is kept with it: the content lies beside it.
class AssetBundleServerSettings
    : public SettingsGroup<AssetBundleServerSettings, AssetBundleServerSettingsChangedEvent> {
public:
    BundleInventory Inventory;

    std::string ExternalSource() const override { return source_; }
    void SetExternalSource(std::string url) override { source_ = std::move(url); }

    static void Describe(ClassBuilder<AssetBundleServerSettings>& type) {
        type.With(NameAttribute("bundles"))
            .With(SettingAttribute(false, {}, "bundle_inventory"))
            .Field("inventory", &AssetBundleServerSettings::Inventory)
            .Field("source", &AssetBundleServerSettings::source_);
    }

private:
    std::string source_;
};

}  // namespace KestrowLib::Settings
