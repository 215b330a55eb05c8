/*
 * Shares one object per hash among all who show it and drops it when the last of them goes.
 * `shared_` has one handle of its own for each entry, and a callback on the count notices when
 * that is the only one left. `kept_` may hold a second one, which keeps the content past its last
 * viewer. Resize creates `kept_`, so it has to come before the calls that use it.
 */
#include "client/screens/content/downloads/live_content.h"

#include <algorithm>
#include <utility>

namespace KestrowLib {

using Kestrow::SDK::SharedPointers::ISharedPointer;

LiveContent::Handle LiveContent::Find(const std::string& hash) {
    const auto found = shared_.find(hash);
    if (found == shared_.end() || !found->second.IsValid()) return {};
    kept_->GetFromCache(hash);  // it was used
    return found->second.MakeShareable();
}

LiveContent::Handle LiveContent::Share(const Content& content, const std::string& hash) {
    // If a valid entry is there already, `content` is ignored and the caller gets the first one.
    Handle& shared = shared_[hash];
    if (!shared.IsValid()) {
        shared = Handle::MakeShareable(content);
        // With a viewer, `shared_` and `kept_` the count is 3; it falls to 2 when the viewer goes,
        // and to 1 once `kept_` lets go too, which releases the entry.
        content->OnDecrement = {*this, [this, hash](ISharedPointer& pointer) {
                                    if (pointer.RefCount() == 1) Release(hash);  // only this one is left
                                }};
    }
    return shared.MakeShareable();
}

void LiveContent::Release(const std::string& hash) {
    const auto found = shared_.find(hash);
    if (found == shared_.end()) return;
    // The handle is taken out of the map and its callback cleared before it dies, so its own
    // decrement can't lead back here.
    Handle last = std::move(found->second);
    shared_.erase(found);
    if (last.Data()) last.Data()->OnDecrement = nullptr;
}

void LiveContent::Keep(const std::string& hash, const Handle& handle) {
    if (handle.IsValid()) kept_->AddToCache(hash, handle.MakeShareable());
}

void LiveContent::Resize(std::int64_t bytes) {
    bytes = std::max<std::int64_t>(0, bytes);
    // Another size means a new, empty cache; the same size leaves what is kept alone.
    if (!kept_ || kept_->MaxCacheSize() != bytes) kept_ = std::make_unique<Cache>(bytes);
}

void LiveContent::Forget(const std::string& hash) {
    // This may already release the entry through the callback; Release then finds nothing and
    // returns.
    kept_->RemoveFromCache(hash);
    Release(hash);
}

void LiveContent::ForgetAll() {
    // Callbacks go first, so that clearing `kept_` calls no Release.
    for (const auto& [hash, shared] : std::exchange(shared_, {}))
        if (shared.Data()) shared.Data()->OnDecrement = nullptr;
    kept_->Clear();
}

}  // namespace KestrowLib
