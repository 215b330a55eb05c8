#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/content/pictures/remote_image.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Chat {

/// What a player says, beside the player's box. One bubble is for texts, another one for stickers.
class ChatBubble : public Actor {
public:
    static void Describe(ClassBuilder<ChatBubble>& type);

    /// For as long as the server wants them to be seen.
    engine::Task<> Show(const std::string& text);
    engine::Task<> ShowImage(const std::string& address);
    void Hide();

private:
    engine::Task<> StayForAWhile();

    Ref<engine::TextRenderer> text_;
    Ref<Kestrow::SDK::UI::RemoteImage> image_;
    Ref<SceneObject> bubble_;  ///< what is seen of it
    engine::CancellationSource stay_;
};

}  // namespace TandrelRudivirod::Presentation::Ui::Chat
