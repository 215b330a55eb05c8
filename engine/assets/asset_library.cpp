/*
 * Finds the loader for a type and hands out the asset that somebody still holds, or loads it anew.
 */
#include "engine/assets/asset_library.h"

#include "engine/console/console.h"

namespace engine {

// Goes from the type up through its bases, so the nearest loader wins.
AssetLibrary::Kind* AssetLibrary::KindOf(const Type& type) {
    for (const Type* base = &type; base; base = base->Base())
        if (const auto kind = kinds_.find(base); kind != kinds_.end()) return &kind->second;
    return nullptr;
}

std::shared_ptr<Tracked> AssetLibrary::Load(const Type& type, const std::string& path) {
    Kind* const kind = KindOf(type);
    if (!kind) {
        LogError("Nothing is known to load '" + path + "' as " + type.Name());
        return nullptr;
    }
    // An asset that nobody holds any more, or that failed to load, has expired here and is tried
    // again.
    if (auto present = kind->loaded[path].lock()) return present;
    if (!kind->loading.insert(path).second) {
        LogError("'" + path + "' can't be loaded: it is part of itself");
        return nullptr;
    }
    // Takes the path out again even when the loader throws; otherwise it would count as part of
    // itself for good.
    const struct Scope {
        Kind& kind;
        const std::string& path;
        ~Scope() { kind.loading.erase(path); }
    } scope{*kind, path};
    auto loaded = kind->load(path);
    kind->loaded[path] = loaded;
    return loaded;
}

}  // namespace engine
