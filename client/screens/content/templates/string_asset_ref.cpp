#include "client/screens/content/templates/string_asset_ref.h"

#include "client/base/core/neighbours/i_current_scene.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

StringAssetRef::StringAssetRef(std::string path, StringAssetRefType type, const std::vector<std::string>& args)
    : assetPath_(std::move(path)), refType_(type) {
    if (type == StringAssetRefType::Bundles)
        assetRef_ = args.empty() ? INVALID_BUNDLE_NAME : args.front();
    else if (type != StringAssetRefType::AssetDatabase)
        assetRef_ = Redirector::NormalizePath(assetPath_, true);
}

std::shared_ptr<StringAssetRef> StringAssetRef::CreateOrNull(const std::string& path, StringAssetRefType type,
                                                             const std::vector<std::string>& args) {
    try {
        const auto reference = std::make_shared<StringAssetRef>(path, type, args);
        return reference->IsValid() ? reference : nullptr;
    } catch (...) {
        KWLog::F(CommonLogCategories::Editor, std::current_exception())("Failed to create asset reference");
        return nullptr;
    }
}

std::string StringAssetRef::AssetName() const {
    if (assetPath_.empty()) return assetRef_;
    const std::string file = assetPath_.substr(assetPath_.find_last_of("/\\") + 1);
    return file.substr(0, file.rfind('.'));
}

bool StringAssetRef::IsValid() const {
    switch (refType_) {
        case StringAssetRefType::Bundles:
            return !assetRef_.empty() && !assetPath_.empty();
        case StringAssetRefType::ResourcesGame:
            return Redirector::GameExists(assetRef_);
        case StringAssetRefType::Resources:
            return Redirector::Exists(assetRef_);
        default:
            return false;
    }
}

void StringAssetRef::UnloadObject() {
    if (loaded_) KWLog::L(CommonLogCategories::TrackDestroys)("Unload Obj {0}", AssetName());
    loaded_.reset();
    ICurrentScene::Current().UnloadUnusedAssets();
}

StringAssetRef::BundleAndAsset StringAssetRef::GetBundleAndAssetName() const {
    const std::string name =
        engine::Culture::Invariant().ToLower(assetPath_.find(':') == assetPath_.npos ? AssetName() : assetPath_);
    const std::size_t colon = name.find(':');
    if (colon == name.npos) return {name, name};
    const std::string asset = name.substr(colon + 1);
    return {name.substr(0, colon), asset.substr(0, asset.find(':'))};
}

std::int32_t StringAssetRef::GetHashCode() const {
    return std::int32_t(std::hash<std::string>()(assetPath_)) ^ std::int32_t(refType_);
}

void EditableStringAssetRef::Describe(engine::ClassBuilder<EditableStringAssetRef>& type) {
    type.Field("Path", &EditableStringAssetRef::Path).Field("Type", &EditableStringAssetRef::Type);
}

}  // namespace KestrowLib
