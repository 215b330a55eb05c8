#pragma once

#include <memory>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/frame/buttons/buttons_preferences.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

/// A button that the backend has described: its picture or text, whether it is there, and what a tap does.
class RemoteButton : public Actor {
public:
    static void Describe(ClassBuilder<RemoteButton>& type);

    /// Once.
    void Initialize(const KestrowLib::Settings::ButtonComponent& component);

protected:
    // What a tap does.
    virtual void LaunchDecisionPoint();
    virtual void LaunchCommand();
    virtual void LaunchNative() {}

private:
    Ref<Kestrow::SDK::UI::Button> remoteButton_;
    Ref<SceneObject> nativeLayer_;  ///< seen without a picture from the backend
    Ref<Kestrow::SDK::UI::RemoteImage> remoteLayer_;
    Ref<engine::TextRenderer> textToTranslate_;
    KestrowLib::Settings::ButtonComponent buttonConfig_;
};

/// Fills the places of a screen with the buttons that the backend has for it, in their order. They stay empty until it
/// answers.
class RemoteButtonsManager : public Actor {
public:
    static void Describe(ClassBuilder<RemoteButtonsManager>& type);

protected:
    void OnAwake() override;

private:
    engine::Task<> Load();

    std::vector<Ref<engine::RectTransform>> virtualButtonPositions_;
    std::shared_ptr<const SceneObject> buttonTemplate_;
    KestrowLib::ButtonsPreferencesManager::GameUIZones gameUIZone_{};
    bool isFilled_ = false;
    KestrowLib::AskAgain again_{{*this, [this] { Load(); }}};
};

}  // namespace TandrelRudivirod::Presentation
