#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/serialization/hashable.h"
#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/screens/content/resources/redirector.h"

namespace KestrowLib {

/// Where an asset comes from.
enum class StringAssetRefType : std::int32_t {
    AssetDatabase,  ///< the authoring tool; nothing in the game
    Resources,      ///< what came with the game, see Redirector
    ResourcesGame,  ///< the same in the folder of the game's name
    Bundles,        ///< a bundle that is loaded: "bundle:asset", or one name for both
};
inline auto EnumNames(StringAssetRefType*) {
    return std::vector<engine::EnumValue>{{"AssetDatabase", 0}, {"Resources", 1}, {"ResourcesGame", 2}, {"Bundles", 3}};
}

/// An asset by its path, loaded when it is first needed and held from then on:
///   const auto card = StringAssetRef::CreateOrNull("Menus/Card", StringAssetRefType::Resources);
///   if (card) card->LoadObject<engine::SceneObject>();
/// Two of them are equal when path and type are, loaded or not.
class StringAssetRef : public virtual engine::Tracked {
public:
    static constexpr const char* INVALID_BUNDLE_NAME = "INVALID_BUNDLE_NAME";

    /// Of the further arguments only the first counts, as the name that makes a reference to a bundle valid.
    StringAssetRef(std::string path, StringAssetRefType type, const std::vector<std::string>& args = {});
    /// None when the reference isn't valid.
    static std::shared_ptr<StringAssetRef> CreateOrNull(const std::string& path, StringAssetRefType type,
                                                        const std::vector<std::string>& args = {});

    const std::string& AssetPath() const { return assetPath_; }
    /// The path as the source knows it; for a bundle the name that was given.
    const std::string& AssetRef() const { return assetRef_; }
    StringAssetRefType RefType() const { return refType_; }
    /// The name of its file.
    std::string AssetName() const;
    /// Something came with the game under this path; a bundle may be there or not.
    bool IsValid() const;
    bool IsLoaded() const { return loaded_ != nullptr; }

    /// What is held, if it is a T.
    template <class T>
    std::shared_ptr<T> GetLoadedAsset() const {
        return std::dynamic_pointer_cast<T>(loaded_);
    }

    /// The asset or none, handed to the callback as well. After a failure the next call tries again.
    template <class T>
    std::shared_ptr<T> LoadObject(const engine::Delegate<void(std::shared_ptr<T>)>& onFinished = {}) {
        return Finish(IsLoaded() ? GetLoadedAsset<T>() : Find<T>(), onFinished);
    }
    /// Answers only what is held already. Everything else comes by the callback: from a bundle before this returns,
    /// else in a later frame.
    template <class T>
    std::shared_ptr<T> LoadObjectAsync(engine::Delegate<void(std::shared_ptr<T>)> onFinished) {
        if (IsLoaded()) return Finish(GetLoadedAsset<T>(), onFinished);
        if (refType_ == StringAssetRefType::Bundles) Finish(Find<T>(), onFinished);
        const engine::Delegate<void(std::shared_ptr<T>)> finish(
            *this, [this, onFinished](std::shared_ptr<T> asset) { Finish(std::move(asset), onFinished); });
        if (refType_ == StringAssetRefType::Resources) Redirector::LoadResourceAsync<T>(assetRef_, finish);
        if (refType_ == StringAssetRefType::ResourcesGame) Redirector::LoadResourceAsyncGame<T>(assetRef_, finish);
        return nullptr;
    }
    /// Lets go of it, and asks the current scene to do so with all that nobody uses any more.
    void UnloadObject();

    struct BundleAndAsset {
        std::string bundle, asset;
    };
    /// In small letters.
    BundleAndAsset GetBundleAndAssetName() const;

    std::int32_t GetHashCode() const;
    std::string ToString() const { return "<StringAssetRef;" + assetRef_ + ":" + assetPath_ + ">"; }
    friend bool operator==(const StringAssetRef& a, const StringAssetRef& b) {
        return a.refType_ == b.refType_ && a.assetPath_ == b.assetPath_;
    }

private:
    template <class T>
    std::shared_ptr<T> Find() const {
        if (refType_ == StringAssetRefType::Resources) return Redirector::LoadResource<T>(assetRef_);
        if (refType_ == StringAssetRefType::ResourcesGame) return Redirector::LoadResourceGame<T>(assetRef_);
        if (refType_ != StringAssetRefType::Bundles) return nullptr;
        const auto [bundle, asset] = GetBundleAndAssetName();
        const auto* bundles = AssetBundleManager::Instance();
        return bundles ? bundles->LoadFromBundle<T>(bundle, asset) : nullptr;
    }
    template <class T>
    std::shared_ptr<T> Finish(std::shared_ptr<T> asset, const engine::Delegate<void(std::shared_ptr<T>)>& onFinished) {
        if constexpr (std::is_same_v<T, engine::SceneObject>)
            if (asset) asset->SetName(AssetName().substr(AssetName().rfind(':') + 1));
        if (asset)
            loaded_ = asset;
        else
            KWLog::W(CommonLogCategories::Core)("Failed to load StringAssetRef {0} ({1}).", assetPath_,
                                                engine::TypeOf<T>().Name());
        Kestrow::SDK::Extensions::SafeInvoke(onFinished, asset);
        return asset;
    }

    std::string assetPath_, assetRef_;
    StringAssetRefType refType_;
    std::shared_ptr<engine::Tracked> loaded_;
};

/// The same in settings and scene files.
struct EditableStringAssetRef : Kestrow::SDK::Serialization::Record<EditableStringAssetRef> {
    std::string Path;
    StringAssetRefType Type = StringAssetRefType::AssetDatabase;

    static void Describe(engine::ClassBuilder<EditableStringAssetRef>& type);
};

}  // namespace KestrowLib
