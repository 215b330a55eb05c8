#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/content/pictures/remote_image.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation::Ui::Chat {

/// What a player says, beside the player's box: towards the board, so that neither names nor dice are covered. One
/// bubble is for texts, another one for stickers.
class ChatBubble : public Actor {
public:
    static void Describe(ClassBuilder<ChatBubble>& type);

    /// For as long as the server wants them to be seen. What comes next takes the place of what is there.
    void Show(const std::string& text);
    /// Once the picture is there, if it comes.
    void ShowImage(const std::string& address);
    void Hide();

protected:
    void OnAwake() override;

private:
    engine::Task<> StayForAWhile();
    void TurnToBoard();

    Ref<engine::TextRenderer> text_;
    Ref<Kestrow::SDK::UI::RemoteImage> image_;
    Ref<SceneObject> bubble_;          ///< what is seen of it
    Ref<engine::RectTransform> tail_;  ///< towards whoever speaks
    float distance_ = 0, tailDistance_ = 0;
    std::optional<float> seconds_;
    engine::CancellationSource stay_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Chat
