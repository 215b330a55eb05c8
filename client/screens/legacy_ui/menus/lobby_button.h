#pragma once

#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/settings/records/buttons_configuration.h"

namespace KestrowLib {

class LocalizedLabel;
class RemoteSprite;

/// A button that the backend describes: its picture, its text, whether it is there, and what a tap does. Without a
/// picture from the backend it looks as its template says.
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
    engine::Ref<LocalizedLabel> labelToTranslate_;
    engine::Ref<RemoteSprite> remoteLayer_;
    Settings::ButtonComponent buttonConfig_;
    Callback launch_;  ///< what the backend wants a tap to do, besides what others do with it
    bool buttonHidden_ = false, buttonActive_ = true;
    bool isNative_ = true;
    bool lowPriority_ = false;
};

}  // namespace KestrowLib
