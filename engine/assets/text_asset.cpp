#include "engine/assets/text_asset.h"

#include "engine/assets/packaged_files.h"

namespace engine {

std::shared_ptr<TextAsset> TextAsset::Load(const std::string& path) {
    for (const char* extension : {".txt", ".json", ".properties", ".xml"}) {
        auto text = ReadPackagedFile(path + extension);
        if (!text) continue;
        const auto asset = std::make_shared<TextAsset>();
        asset->name = path.substr(path.rfind('/') + 1);
        asset->text = std::move(*text);
        return asset;
    }
    return nullptr;
}

}  // namespace engine
