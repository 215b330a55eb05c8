/*
 * Keeps a catalogue that maps labels to assets in remote bundles, and opens those bundles on
 * request. Initialize must come first: it sets the remote path and the hash and reads the copy on
 * the device. UpdateCatalog replaces that with the server's edition; both go through Read, which
 * fills the entries and the source. Find then answers from memory and sets up shared RemoteBundle
 * objects without downloading, and DownloadDependencies gives them their handles.
 */
#include "client/screens/content/addressables/addressable_content.h"

#include <algorithm>

#include "client/base/util/text/path_utils.h"
#include "client/screens/content/addressables/addressable_content_logger.h"
#include "client/screens/content/downloads/download_controller.h"
#include "engine/data/json.h"
#include "engine/files/files.h"

namespace Kestrow::SDK::Addressable::Core {

using KestrowLib::DownloadController;

namespace {

constexpr std::size_t MostLocations = 100'000;

std::string TextOf(const engine::Table& table, const char* key) {
    const auto* text = table[key].If<std::string>();
    return text ? *text : "";
}

}  // namespace

std::string AddressableContent::StorePath() const {
    return KestrowLib::Utils::CombinePaths({engine::Application::Current().Settings().data, "addressables.json"});
}

void AddressableContent::Initialize(const std::string& remotePath, const std::string& hash) {
    remotePath_ = remotePath;
    hash_ = hash;
    // The old catalogue goes first: if the stored file is missing, unreadable or from another
    // path, Find has nothing to offer until an update succeeds.
    storedHash_.clear();
    entries_.clear();
    const auto table = engine::ParseJsonTable(engine::ReadWholeFile(StorePath()).value_or(""));
    const auto* catalog = table ? (*table)["catalog"].If<engine::Table>() : nullptr;
    // The stored hash may differ from the one just given. Its entries can be used all the same,
    // while IsUpdateRequired asks for the newer edition.
    if (catalog && TextOf(*table, "path") == remotePath && Read(*catalog)) storedHash_ = TextOf(*table, "hash");
}

bool AddressableContent::Read(const engine::Table& catalog) {
    const auto* locations = catalog["locations"].If<engine::ValueList>();
    if (!locations || locations->size() > MostLocations) return false;
    // Filled aside and moved in at the end: a refused catalogue has returned above and leaves the
    // entries in use untouched.
    std::vector<Entry> entries;
    for (const engine::Value& value : *locations) {
        const auto* location = value.If<engine::Table>();
        // An item that isn't a table is passed over without failing the whole catalogue.
        if (!location) continue;
        Entry entry{TextOf(*location, "key"), TextOf(*location, "asset"), TextOf(*location, "bundle"), {}};
        if (const auto* labels = (*location)["labels"].If<engine::ValueList>())
            for (const engine::Value& label : *labels)
                if (const auto* text = label.If<std::string>()) entry.labels.push_back(*text);
        entry.labels.push_back(entry.key);  // an address is a label of its own
        entries.push_back(std::move(entry));
    }
    entries_ = std::move(entries);
    source_ = TextOf(catalog, "source");
    return true;
}

engine::Task<> AddressableContent::UpdateCatalog() {
    auto* const downloads = DownloadController::Instance();
    if (!downloads) throw engine::OperationCanceledException();
    engine::CompletionSource<std::string> answered;
    const DownloadController::TextCompletion onCompleted(
        *this, [answered](bool success, const std::string& text) mutable { answered.Complete(success ? text : ""); });
    downloads->DownloadTextFile(remotePath_ + "/catalog.json?hash=" + hash_, KestrowLib::CacheType::None, {},
                                onCompleted);
    const std::string text = co_await answered.Task();
    const auto catalog = engine::ParseJsonTable(text);
    if (!catalog || !Read(*catalog)) throw engine::EngineException("There is no catalogue of content");
    // Set only once Read has accepted the catalogue; after a failure the old hash stays beside the
    // old entries.
    storedHash_ = hash_;
    const engine::Table stored{{"path", remotePath_}, {"hash", hash_}, {"catalog", *catalog}};
    // A failed write is logged and no more, since the new catalogue is already in memory.
    if (const auto problem =
            engine::ReplaceFile(StorePath(), engine::WriteJson(stored).value(), engine::FileSafety::Crash))
        AddressableContentLogger::AddressableContent().Error()("{0}", *problem);
}

std::shared_ptr<RemoteBundle> AddressableContent::BundleOf(const Entry& entry) {
    // Weak, so that this table keeps no bundle open. Entries that name the same bundle share one
    // RemoteBundle while somebody holds it; after that lock() gives null and a new one is made.
    std::weak_ptr<RemoteBundle>& known = bundles_[entry.bundle];
    if (auto bundle = known.lock()) return bundle;
    const auto bundle = std::make_shared<RemoteBundle>();
    try {
        bundle->item = KestrowLib::Settings::BundleItem::GetOrCreateBundle(source_, entry.bundle);
    } catch (const engine::EngineException& error) {
        // The weak pointer stays empty, so the next Find tries this bundle again.
        AddressableContentLogger::AddressableContent().Error()("{0}", error.what());
        return nullptr;
    }
    known = bundle;
    return bundle;
}

ResourceLocationList AddressableContent::Find(const std::vector<std::string>& labels, MergeMode mode) {
    ResourceLocationList found;
    for (const Entry& entry : entries_) {
        const auto isIts = [&](const std::string& label) {
            return std::ranges::find(entry.labels, label) != entry.labels.end();
        };
        // Without labels all_of would be true for every entry, so that case is settled first.
        // UseFirst looks at the first label alone. An entry with the key "card" and the label
        // "shop" fits {"shop", "sale"} under Union, but not under Intersection.
        const bool fits = labels.empty()                ? false
                          : mode == MergeMode::UseFirst ? isIts(labels.front())
                          : mode == MergeMode::Union    ? std::ranges::any_of(labels, isIts)
                                                        : std::ranges::all_of(labels, isIts);
        if (!fits) continue;
        if (auto bundle = BundleOf(entry)) found.push_back({entry.key, entry.asset, std::move(bundle)});
    }
    return found;
}

engine::Task<> AddressableContent::DownloadDependencies(ResourceLocationList locations,
                                                        engine::CancellationToken token) {
    for (const ResourceLocation& location : locations) {
        const auto bundle = location.Bundle;
        // Several locations may share a bundle: the first one opens it and the others are skipped
        // here.
        if (bundle->Content()) continue;
        auto* const downloads = DownloadController::Instance();
        if (!downloads) throw engine::OperationCanceledException();
        engine::CompletionSource<std::string> answered;
        const DownloadController::AssetBundleCompletion onCompleted(
            *this, [answered, bundle](const std::string& error, const Bundles::AssetBundleHandle& handle) mutable {
                // Stored before the answer is given, so that the handle is in place when the wait
                // below ends.
                if (error.empty()) bundle->handle = handle;
                answered.Complete(error);
            });
        downloads->DownloadAssetBundle(bundle->item->URL(), bundle->item->Version(), false, onCompleted);
        const auto answer = answered.Task();
        // Cancelling ends the wait for the answer; the download itself isn't told.
        const auto registration = token.Register([answered]() mutable { answered.Cancel(); });
        const std::string error = co_await answer;
        token.Unregister(registration);
        if (!error.empty()) throw engine::EngineException(error);
    }
}

}  // namespace Kestrow::SDK::Addressable::Core
