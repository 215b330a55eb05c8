#pragma once

#include <memory>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/features/options/options_popup.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The options that slide in from the right while a game is on: besides the sound what leads out of it, to the store,
/// to another game server or to the login.
class PopupConfiguration : public OptionsPopup {
public:
    static void Describe(engine::ClassBuilder<PopupConfiguration>& type);

protected:
    void OnStart() override;
    engine::Tween Outro() override;

private:
    void OnMoreCoins();
    void OnFbMatch();
    void OnLogout();

    void BindButtons();
    void ShowHosts();
    void OnHostChosen(const KestrowLib::HostItem& host);
    void OnMigrationFinished(bool success);
    /// Units to the right.
    engine::Tween Slide(float way);

    engine::Ref<engine::SceneObject> buttons_;
    engine::Ref<engine::SceneObject> hosts_;
    engine::Ref<engine::Transform> fold_;
    engine::Ref<engine::TextRenderer> version_;
    std::shared_ptr<const engine::SceneObject> host_;
    std::shared_ptr<const engine::Sprite> currentHost_;
};

}  // namespace TandrelRudivirod::Presentation
