#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation::Ui {

namespace Popups {
class InstantChatPopup;
}

namespace Chat {

/// The button that opens the phrases and stickers of a match, and closes them again. What the player does in the match
/// is folded away in the meantime.
class ChatButtons : public Actor {
public:
    static void Describe(ClassBuilder<ChatButtons>& type);

    void OpenInstantChat();
    /// As it is while they are closed, or while they are open.
    void ShowInstantChatButton(bool isShown);

protected:
    void OnStart() override;

private:
    Ref<Popups::InstantChatPopup> instantChatSelector_;
    Ref<engine::Transform> dicePanel_;
    Ref<Kestrow::SDK::UI::Button> button_;
    Ref<engine::SpriteRenderer> instantChatButtonIcon_;
    std::shared_ptr<const engine::Sprite> originalIcon_, closeIcon_;
};

}  // namespace Chat
}  // namespace TandrelRudivirod::Presentation::Ui
