#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/screens/content/downloads/download_controller.h"
#include "engine/gfx/sprite_collection.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The pictures that the content server gives a scene to dress in: the frame of a board, the background of the lobby.
/// They come as one picture with a description of what lies where in it:
///   co_await RemoteAtlasManager::Instance()->LoadRemoteAtlas(folder, fallbackFolder);
///   RemoteAtlasManager::RequestSprite("FrontLeft", callback);
/// There is one such atlas at a time; a new one takes the place of the former when all of it has come.
class RemoteAtlasManager : public PersistentSingleton<RemoteAtlasManager, ReuseSceneObject> {
public:
    using SpritePtr = std::shared_ptr<const engine::Sprite>;
    using OnSprite = engine::Delegate<void(const SpritePtr&)>;

    /// What the sprites of the older screens may take from it.
    static constexpr std::string_view ValidSpriteNamesGame[] = {"BackCenterTop", "BackCenterBottom", "BackDownLeft",
                                                                "BackDownRight", "BackLeftTop",      "BackLeftBottom",
                                                                "BackRightTop",  "BackRightBottom",  "FrontLeft"};

    /// Both files come from the first folder, or else both from the second: a description fits only the picture beside
    /// it. Ends when the atlas is there or has failed; then the former one stays.
    engine::Task<> LoadRemoteAtlas(std::string remoteAtlasPath, std::string fallbackPath);
    void ClearCachedData();

    static bool IsForGame(std::string_view spriteName);
    /// Calls back as soon as an atlas has it, perhaps at once.
    static void RequestSprite(const std::string& spriteName, OnSprite onSprite);

private:
    using TextureHandle = DownloadController::TextureHandle;

    struct Waiting {
        std::string spriteName;
        OnSprite onSprite;
    };

    engine::Task<std::optional<engine::Table>> DownloadDescription(std::string folder);
    engine::Task<TextureHandle> DownloadPicture(std::string folder);
    /// False when the folder lacks one of the two.
    engine::Task<bool> LoadFolder(std::string folder);
    void Use(const engine::Table& description, const TextureHandle& picture);

    std::shared_ptr<const engine::SpriteCollection> atlas_;
    TextureHandle texture_;
    std::vector<Waiting> waiting_;
};

}  // namespace KestrowLib
