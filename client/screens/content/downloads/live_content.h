#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "client/base/util/collections/lru_cache.h"
#include "client/screens/content/downloads/shared_content.h"

namespace KestrowLib {

/// What was downloaded and is in memory: all that somebody shows, which everybody shares, and what was shown last.
class LiveContent : public engine::Tracked {
public:
    using Handle = Kestrow::SDK::SharedPointers::SharedPointerHandle<>;
    using Content = std::shared_ptr<Kestrow::SDK::SharedPointers::ISharedPointer>;

    ~LiveContent() override { EndWatch(); }

    /// A handle for one more who shows it; an invalid one when it isn't there.
    Handle Find(const std::string& hash);
    /// The one that everybody shares while anybody else holds it.
    Handle Share(const Content& content, const std::string& hash);
    /// Also when nobody shows it any more, as long as there is room.
    void Keep(const std::string& hash, const Handle& handle);
    void Resize(std::int64_t bytes);

    void Forget(const std::string& hash);
    /// Whoever holds something keeps it.
    void ForgetAll();

private:
    void Release(const std::string& hash);

    using Cache = Kestrow::SDK::Containers::LRUCache<Handle, Kestrow::SDK::Containers::SizeConstraint>;
    std::unordered_map<std::string, Handle> shared_;
    std::unique_ptr<Cache> kept_;
};

}  // namespace KestrowLib
