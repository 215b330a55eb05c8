#pragma once

#include <string>
#include <vector>

#include "client/features/options/options_popup.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Domain {
struct SettingsButtonHash;
}

namespace TandrelRudivirod::Presentation {

/// The options of the game. The server says which of its buttons are shown, and in which order; it knows them by the
/// names of their objects. The way out of the account is always there.
class GameSettingsPopup : public OptionsPopup {
public:
    static void Describe(engine::ClassBuilder<GameSettingsPopup>& type);

    /// Switches the buttons whose work a change of the account would cut short.
    void ToggleButtonsInteraction(bool interactable);

protected:
    void OnStart() override;
    engine::Tween Outro() override;

private:
    using ButtonSettings = std::vector<Domain::SettingsButtonHash>;

    void OnHelpButtonClicked();
    void OnSupportButtonClicked();
    void OnFollowButtonClicked();
    void OnTosButtonClicked();
    void OnPrivacyButtonClicked();
    void OnAdminButtonClicked();
    void OnFbButtonClicked();
    void OnLogOutButtonClicked();

    static void ArrangeButtons(engine::SceneObject& list, const ButtonSettings& settings);
    void BindButtons();
    engine::SceneObject* FindButton(const std::string& uid) const;
    void ShowInfo();

    engine::Ref<engine::SceneObject> topSettingsButtons_, mainSettingsButtons_, accountButtons_;
    engine::Ref<engine::TextRenderer> gameVersionText_, playerIdText_;
};

}  // namespace TandrelRudivirod::Presentation
