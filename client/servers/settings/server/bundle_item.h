#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/errors.h"
#include "engine/types/type.h"

namespace KestrowLib::Settings {

/// What a bundle holds, and where it comes from. Values combine.
enum class BundleType : std::int32_t {
    None = 0,
    Collection = 2,  ///< sprites, in a file for each detail of the screen
    ShoutBank = 4,   ///< sounds
    Scene = 8,
    SpriteAtlas = 16,  ///< sprites, in a file for large screens and one for others
    Addressable = 32,
    CollectionNoPlatforms = 1026,  ///< one file for all screens
    SpriteAtlasNoPlatforms = 2064,
    PreInstalled = 1048576,  ///< it came with the game
    CollectionPreInstalled = 1048578,
    ShoutBankPreInstalled = 1048580,
    ScenePreInstalled = 1048584,
    SpriteAtlasPreInstalled = 1048592,
    CollectionNoPlatformsPreInstalled = 1049602,
    SpriteAtlasNoPlatformsPreInstalled = 1050640,
};
std::vector<engine::EnumValue> EnumNames(BundleType*);

class InvalidBundleString : public engine::EngineException {
public:
    using EngineException::EngineException;
};

/// A bundle of content as a bundle string names it: "name@guid@version@type", where the type may be left out.
class BundleItem {
public:
    static constexpr char SEPARATOR = '@';
    static constexpr std::size_t NAME_INDEX = 0, GUID_INDEX = 1, VERSION_INDEX = 2, TYPE_INDEX = 3;

    /// One for each text in the whole run. `externalSource` is the folder that the server keeps its bundles in; the
    /// first one counts. Throws an InvalidBundleString.
    static std::shared_ptr<BundleItem> GetOrCreateBundle(const std::string& externalSource,
                                                         const std::string& bundleString);
    /// Throws an InvalidBundleString, also for names that would lead out of a folder, and an EngineException for a type
    /// that nobody knows.
    void Parse(const std::string& externalSource, const std::string& bundleString);

    const std::string& GUID() const { return guid_; }
    /// With the ending of the file that fits this screen: "ui@2x".
    const std::string& Name() const { return name_; }
    const std::string& BaseName() const { return baseName_; }
    /// 0 for none.
    std::int32_t Version() const { return version_; }
    BundleType Type() const { return type_; }
    bool IsPreInstalled() const { return CheckType(BundleType::PreInstalled); }
    /// It has all of these bits.
    bool CheckType(BundleType type) const { return (std::int32_t(type_) & std::int32_t(type)) == std::int32_t(type); }

    std::string FileName, FolderName;
    std::string LocalPath;  ///< where it would lie among the files of the game
    std::string RemoteURL;  ///< empty while no source is known
    /// Nothing changes once one is known.
    void SetSource(const std::string& externalSource);
    /// The one of the two that counts.
    const std::string& URL() const { return IsPreInstalled() ? LocalPath : RemoteURL; }

    static std::string GenerateBundleFolder(const std::string& name, const std::string& guid) {
        return name + SEPARATOR + guid;
    }

private:
    std::string guid_, name_, baseName_;
    BundleType type_ = BundleType::None;
    std::int32_t version_ = 0;
};

/// Bundles that are handled as one.
struct MasterBundleItem {
    std::string Name;
    std::vector<std::shared_ptr<BundleItem>> Bundles;
};

}  // namespace KestrowLib::Settings
