#pragma once

#include <string>
#include <vector>

#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/menus/badge.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/settings/records/buttons_configuration.h"

namespace KestrowLib {

class RemoteSprite;

/// Asks the campaigns for the offer of the day. Without those of the backend the shop opens instead. Nothing happens
/// while a campaign is seen.
engine::Routine OpenDailyOffer(CurrencyType soldInShop);

/// A button of an older lobby that the backend describes: its picture, its text, whether it is there, and what a tap
/// does. Without a picture from the backend it looks as its template says.
class LobbyButton : public Button {
public:
    static constexpr int CORNER_BUTTON_INPUT_ORDER = -1;

    static void Describe(engine::ClassBuilder<LobbyButton>& type);

    /// As often as the backend changes its mind. With a low priority it only gets the touches that nobody else wants.
    virtual void Init(const Settings::ButtonComponent& component, bool lowPriorityInput = false);

    /// The buttons of the room go with the room's tab.
    void TabChanged(bool tabRoomActive);
    void SetButtonActive(bool active);
    int GetInputOrder() const override { return lowPriority_ ? CORNER_BUTTON_INPUT_ORDER : Button::GetInputOrder(); }

protected:
    // What a tap does.
    virtual void LaunchDecisionPoint();
    virtual void LaunchCommand();
    virtual void LaunchNative() {}

    const Settings::ButtonComponent& Config() const { return buttonConfig_; }
    bool IsNative() const { return isNative_; }
    RemoteSprite* RemoteLayer() const { return remoteLayer_.Get(); }

private:
    void ShowPicture();
    void CheckLobbyButtonVisibility() { Object().SetActive(!buttonHidden_ && buttonActive_); }

    engine::Ref<engine::SceneObject> nativeLayer_;
    engine::Ref<engine::TextRenderer> labelToTranslate_;
    engine::Ref<RemoteSprite> remoteLayer_;
    Settings::ButtonComponent buttonConfig_;
    Callback launch_;  ///< what the backend wants a tap to do, besides what others do with it
    bool buttonHidden_ = false, buttonActive_ = true;
    bool isNative_ = true;
    bool lowPriority_ = false;
};

/// Such a button that also opens the options menu, with a badge for people who want to be friends.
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
