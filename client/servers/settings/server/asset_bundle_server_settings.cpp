/*
 * Finds the bundles that belong to a master name. AssetBundleServerSettings asks the packaged
 * inventory first and the server's second; each turns its list of places into shared BundleItem
 * objects. What is found goes into one store of the application, keyed by name alone, so both
 * inventories share the answers.
 */
#include "client/servers/settings/server/asset_bundle_server_settings.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/text/uri.h"
#include "client/servers/settings/settings_constants.h"
#include "engine/app/application.h"

namespace KestrowLib::Settings {
namespace {

struct ResolvedMasterBundles {
    std::map<std::string, std::shared_ptr<MasterBundleItem>> items;
};

}  // namespace

void BundleInventory::Describe(ClassBuilder<BundleInventory>& type) {
    type.With(NameAttribute("inventory"))
        .Field("masters", &BundleInventory::Masters)
        .Field("bundles", &BundleInventory::Bundles);
}

engine::Table BundleInventory::LoadFromResources(const std::string& path) {
    return SettingsConstants::LoadHash(path).value_or(engine::Table());
}

std::shared_ptr<MasterBundleItem> BundleInventory::TryGetMasterBundle(const std::string& name,
                                                                      const std::string& externalSource,
                                                                      bool force) const {
    // Shared by all inventories: a name that one has resolved is also known to the others, even if
    // they don't list it.
    auto& resolved = engine::Application::Current().Get<ResolvedMasterBundles>().items;
    if (const auto known = resolved.find(name); !force && known != resolved.end()) {
        // The bundles may have been made before the address was known; those that have a remote
        // address keep it.
        for (const auto& bundle : known->second->Bundles) bundle->SetSource(externalSource);
        return known->second;
    }
    const auto master = Masters.find(name);
    // A miss isn't stored, so a later inventory can still supply the name.
    if (master == Masters.end() || Bundles.empty()) return nullptr;
    const auto item = std::make_shared<MasterBundleItem>(MasterBundleItem{name, {}});
    for (const std::int32_t index : master->second) {
        // Skips places outside the list: with three bundles, 0 to 2 count, and -1 or 3 are passed
        // over.
        if (index < 0 || std::size_t(index) >= Bundles.size()) continue;
        // Caught inside the loop, so that one bad entry doesn't cost the others.
        try {
            item->Bundles.push_back(BundleItem::GetOrCreateBundle(externalSource, Bundles[std::size_t(index)]));
        } catch (const engine::EngineException& error) {
            KWLog::E(CommonLogCategories::AssetBundles)("{0}", error.what());
        }
    }
    // Stored even when no bundle was left, so an empty item is an answer too. A forced search
    // replaces the earlier one.
    return resolved[name] = item;
}

void AssetBundleServerSettings::Describe(ClassBuilder<AssetBundleServerSettings>& type) {
    type.With(NameAttribute("bundles"))
        .With(SettingAttribute(false, {}, "bundle_inventory"))
        .Field("inventory", &AssetBundleServerSettings::Inventory)
        .Field("source", &AssetBundleServerSettings::source_);
}

std::shared_ptr<MasterBundleItem> AssetBundleServerSettings::FindMasterBundle(const std::string& name, bool force) {
    using Kestrow::SDK::UriExtensions::Uri;
    // Worked out at the first search that has an address. If it can't be parsed, the base stays
    // empty and the next search tries again.
    if (externalBaseSource_.empty() && !source_.empty())
        if (const auto source = Uri::Parse(source_)) externalBaseSource_ = source->ToBaseUri().ToString();
    if (localInventory_)
        if (auto packaged = localInventory_->TryGetMasterBundle(name, externalBaseSource_, force)) return packaged;
    return Inventory.TryGetMasterBundle(name, externalBaseSource_, force);
}

void AssetBundleServerSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    // The packaged inventory is loaded once; later documents replace only the server's part.
    if (localInventory_) return;
    localInventory_.emplace();
    localInventory_->FromHash(BundleInventory::LoadFromResources());
}

}  // namespace KestrowLib::Settings
