#include "engine/assets/asset_library.h"

#include "engine/console/console.h"

namespace engine {

std::shared_ptr<Tracked> AssetLibrary::Load(const Type& type, const std::string& path) {
    const auto kind = kinds_.find(&type);
    if (kind == kinds_.end()) {
        LogError("Nothing is known to load '" + path + "' as " + type.Name());
        return nullptr;
    }
    auto& known = kind->second.loaded[path];
    if (auto present = known.lock()) return present;
    auto loaded = kind->second.load(path);
    kind->second.loaded[path] = loaded;
    return loaded;
}

}  // namespace engine
