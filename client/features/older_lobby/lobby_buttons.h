#pragma once

#include <string>
#include <vector>

#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/menus/badge.h"
#include "client/screens/legacy_ui/menus/lobby_button.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"

namespace KestrowLib {

/// A button of the backend that also opens the options menu, with a badge for people who want to be friends.
class LobbyMenuMetroButton : public LobbyButton {
public:
    static void Describe(engine::ClassBuilder<LobbyMenuMetroButton>& type);

protected:
    void OnStart() override;
    void LaunchCommand() override;

private:
    int UpdateNotificationCount();

    Badge badge_;
};

/// A button that the server lays over another one of the lobby, which it replaces once its picture has come.
class GenericLobbyButton : public Button, public ILobbyWidget {
public:
    static void Describe(engine::ClassBuilder<GenericLobbyButton>& type);

    void Configure(const engine::Table& parameters, engine::SceneObject* objToOverride) override;

protected:
    void OnAwake() override;

private:
    void OnTap(Button&);
    void OnPicture(bool success);

    engine::Table parameters_;
    engine::Ref<engine::SceneObject> covered_;
};

/// Stacks the side buttons that the server has chosen for newcomers, or for everybody else; the others are off. Those
/// that are a LobbyButton get what the backend has for them: the part of its lobby whose content says {"button": NAME}.
class LobbyButtonsManager : public Node, public ILobbyWidget {
public:
    static void Describe(engine::ClassBuilder<LobbyButtonsManager>& type);

    /// Once.
    void Init(bool newbie);
    /// From the scene: {"newbie": …}.
    void Configure(const engine::Table& content, engine::SceneObject*) override;

    /// From the top.
    const std::vector<engine::Ref<engine::SceneObject>>& Buttons() const { return buttons_; }
    engine::SceneObject* FirstButton() const { return buttons_.empty() ? nullptr : buttons_.front().Get(); }
    engine::SceneObject* LastButton() const { return buttons_.empty() ? nullptr : buttons_.back().Get(); }

private:
    engine::Task<> ConfigureOffers();

    std::vector<engine::Ref<engine::SceneObject>> buttons_;
};

class LobbyUserAvatarWidget : public UserAvatarWidget {
public:
    static void Describe(engine::ClassBuilder<LobbyUserAvatarWidget>& type);

protected:
    void SetAvatar(Avatar& thumb) override;
};

}  // namespace KestrowLib
