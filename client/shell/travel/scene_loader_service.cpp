/*
 * Loads scenes by name after the redirector has had the chance to put another name in place of the
 * one asked for. The group loader goes through the same service, so the children of a group are
 * redirected too.
 */
#include "client/shell/travel/scene_loader_service.h"

#include "client/base/core/neighbours/i_redirector.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Scenes {

ISceneLoaderService::Operation SceneLoaderService::LoadAsync(const std::string& sceneName, LoadSceneMode mode) {
    auto& scenes = engine::Application::Current().Scenes();
    const std::string scene = KestrowLib::IRedirector::Current().RedirectScene(sceneName);
    return mode == LoadSceneMode::Single ? scenes.Load(scene) : scenes.LoadAdditive(scene);
}

KestrowLib::Core::ScenesLogic::IScene* DefaultSceneLoaderService::GetCurrentScene() const {
    return KestrowLib::CurrentScene::Get();
}

SceneType DefaultSceneLoaderService::GetPreviousSceneType() const { return KestrowLib::CurrentScene::PreviousType(); }

engine::Task<> ScenesGroupLoader::LoadAsync(ScenesGroupData group) {
    std::vector<engine::Task<>> loads;
    // All loads are started before the first is awaited, so the children may arrive in any order.
    // An empty entry, or a child for which the service returns no operation, is skipped and
    // doesn't hold up the rest.
    for (const auto& child : group.childScenes)
        if (const auto load = child ? scenes_->LoadAdditiveAsync(child->Name()) : nullptr)
            loads.push_back(load->Done());
    co_await engine::WhenAll(std::move(loads));
}

void ScenesGroupLoader::Describe(engine::ClassBuilder<ScenesGroupLoader>& type) {
    type.Implements<IScenesGroupLoader>().Inject(&ScenesGroupLoader::scenes_);
}

}  // namespace Kestrow::SDK::Scenes
