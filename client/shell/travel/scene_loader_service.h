#pragma once

#include <memory>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/shell/scenes/i_scene.h"
#include "client/shell/travel/scenes_group.h"
#include "engine/scene/scene_manager.h"

namespace Kestrow::SDK::Scenes {

enum class LoadSceneMode {
    Single,    ///< in place of all that are loaded
    Additive,  ///< beside them
};

/// Loads scenes by their names, wherever this game has them. To take the player to another screen use the Traveler.
class ISceneLoaderService : public KestrowLib::IOC::IService {
public:
    using Operation = std::shared_ptr<engine::SceneOperation>;

    /// None when there is no such scene; that is logged.
    virtual Operation LoadAsync(const std::string& sceneName, LoadSceneMode mode) = 0;
    virtual Operation LoadAdditiveAsync(const std::string& sceneName) = 0;
    /// None while a travel replaces it.
    virtual KestrowLib::Core::ScenesLogic::IScene* GetCurrentScene() const = 0;
    /// What the player saw before the last travel.
    virtual SceneType GetPreviousSceneType() const = 0;
};

class SceneLoaderService : public ISceneLoaderService {
public:
    Operation LoadAsync(const std::string& sceneName, LoadSceneMode mode) override;
    Operation LoadAdditiveAsync(const std::string& sceneName) override {
        return LoadAsync(sceneName, LoadSceneMode::Additive);
    }
};

class DefaultSceneLoaderService : public SceneLoaderService {
public:
    KestrowLib::Core::ScenesLogic::IScene* GetCurrentScene() const override;
    SceneType GetPreviousSceneType() const override;
};

/// Adds the children of a group of scenes to their parent.
class IScenesGroupLoader : public KestrowLib::IOC::IService {
public:
    /// Ends when all are there. One that is missing is logged and left out.
    virtual engine::Task<> LoadAsync(ScenesGroupData group) = 0;
};

class ScenesGroupLoader : public IScenesGroupLoader {
public:
    static void Describe(engine::ClassBuilder<ScenesGroupLoader>& type);
    engine::Task<> LoadAsync(ScenesGroupData group) override;

private:
    KestrowLib::IOC::ServiceBridge<ISceneLoaderService> scenes_;
};

}  // namespace Kestrow::SDK::Scenes
