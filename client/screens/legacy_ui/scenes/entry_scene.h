#pragma once

#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/shell/entry/entry_steps.h"

namespace KestrowLib {

/// The entry scene of the older family, see EntrySteps. It asks for the content by labels only as it is left.
class EntryScene : public SpriteScene {
public:
    static void Describe(engine::ClassBuilder<EntryScene>& type);

    SceneType GetSceneType() const override { return SceneType::Entry; }
    void FinishTravelToScene(const std::string& sceneName, const std::string&, const engine::ValueList&) override {
        EntrySteps::TravelToScene(sceneName);
    }

protected:
    void OnAwake() override;
    void OnStart() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override;
    void OnLobbyJoin() override;
    bool HasMenuMetroButton() const override { return false; }

private:
    std::shared_ptr<EntrySteps> steps_;
};

/// By another name in some scene files.
class LoginSceneLoader : public EntryScene {};

}  // namespace KestrowLib
