#pragma once

#include "client/shell/entry/entry_steps.h"
#include "client/shell/scenes/scene.h"

namespace TandrelRudivirod::Application::ScenesLogic {

/// The scene behind the splash, see EntrySteps. It is left as soon as the server puts the player somewhere, or the
/// player has to log in.
class EntryScene : public KestrowLib::Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<EntryScene>& type);

    SceneType GetSceneType() const override { return SceneType::Entry; }
    void FinishTravelToScene(const std::string& sceneName, const std::string&, const engine::ValueList&) override {
        KestrowLib::EntrySteps::TravelToScene(sceneName);
    }

protected:
    void OnAwake() override;
    void OnStart() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override;
    void OnLobbyJoin() override;

private:
    SceneGroup gameSceneGroupAsset_, lobbySceneGroupAsset_;
    std::shared_ptr<KestrowLib::EntrySteps> steps_;
};

}  // namespace TandrelRudivirod::Application::ScenesLogic
