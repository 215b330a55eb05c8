#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/servers/settings/server/bundle_item.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// Content that can be downloaded.
struct BundleInventory : Record<BundleInventory> {
    std::map<std::string, std::vector<std::int32_t>> Masters;  ///< what belongs together: places in the list below
    std::vector<std::string> Bundles;                          ///< "name@guid@version", some with "@type"

    static BundleInventory Create() { return {}; }
    /// The inventory of a packaged text; an empty table without one.
    static engine::Table LoadFromResources(const std::string& path = "settings/BundleInventory");

    /// The bundles of that name, in small letters; none when the inventory lacks it. What is wrong with one of them is
    /// logged, and it is left out. An answer holds for the whole run, for all inventories, unless one is forced to look
    /// again.
    std::shared_ptr<MasterBundleItem> TryGetMasterBundle(const std::string& name, const std::string& externalSource,
                                                         bool force = false) const;

    static void Describe(ClassBuilder<BundleInventory>& type);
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

    /// From the inventory that came with the game, else from the server's; none when neither has it.
    std::shared_ptr<MasterBundleItem> FindMasterBundle(const std::string& name, bool force = false);

    void Deserialize(const engine::Table& hash) override;

    static void Describe(ClassBuilder<AssetBundleServerSettings>& type);

private:
    std::string source_;
    std::string externalBaseSource_;  ///< the folder that the document lies in, and the bundles with it
    std::optional<BundleInventory> localInventory_;
};

}  // namespace KestrowLib::Settings
