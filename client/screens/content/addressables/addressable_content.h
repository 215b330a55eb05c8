#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/screens/content/downloads/shared_content.h"
#include "client/servers/settings/server/bundle_item.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Addressable::Core {

/// How the finds of several labels combine.
enum class MergeMode { UseFirst, Union, Intersection };

/// A bundle that content was found in. It is open for as long as somebody holds it and has opened it.
struct RemoteBundle {
    std::shared_ptr<KestrowLib::Settings::BundleItem> item;
    Bundles::AssetBundleHandle handle{};

    engine::ContentBundle* Content() const { return handle.IsValid() ? handle.Data()->Data().get() : nullptr; }
};

/// A piece of content under its labels.
struct ResourceLocation {
    std::string PrimaryKey;
    std::string Asset;  ///< the path in its bundle, without extension: "templates/card"
    std::shared_ptr<RemoteBundle> Bundle;
};
using ResourceLocationList = std::vector<ResourceLocation>;

/// The catalogue of content that is found by labels instead of bundles. It lies on the content server, as
///   {"source": "https://…", "locations": [{"key": "card", "asset": "templates/card", "labels": ["shop"],
///                                          "bundle": "shop@1a2b@7"}]}
/// where the source is the folder of the bundles, and the device keeps the last one. AddressableLoader is the way to
/// it.
class AddressableContent : public virtual engine::Tracked {
public:
    static AddressableContent& Current() { return engine::Application::Current().Get<AddressableContent>(); }

    /// Where the catalogue is, and what tells its editions apart. Takes the one on the device, if it is from there.
    void Initialize(const std::string& remotePath, const std::string& hash);
    bool IsUpdateRequired() const { return storedHash_ != hash_; }
    /// Throws an engine::EngineException when none comes that can be read; the old one stays then.
    engine::Task<> UpdateCatalog();

    ResourceLocationList Find(const std::vector<std::string>& labels, MergeMode mode);
    /// Opens the bundles that the content lies in. Throws an engine::EngineException when one can't be had.
    engine::Task<> DownloadDependencies(ResourceLocationList locations, engine::CancellationToken token = {});

private:
    struct Entry {
        std::string key, asset, bundle;
        std::vector<std::string> labels;
    };
    bool Read(const engine::Table& catalog);
    std::shared_ptr<RemoteBundle> BundleOf(const Entry& entry);
    std::string StorePath() const;

    std::string remotePath_, hash_, storedHash_, source_;
    std::vector<Entry> entries_;
    std::map<std::string, std::weak_ptr<RemoteBundle>> bundles_;
};

}  // namespace Kestrow::SDK::Addressable::Core
