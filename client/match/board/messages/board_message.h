#pragma once

#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/tint/tint_data.h"
#include "client/match/turn/neighbours/i_board_messages_service.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// One line over the board: the player's name in the colour of the seat, and what happened.
class BoardMessage : public Actor {
public:
    using MessageType = Domain::Systems::BoardMessages::IBoardMessagesService::MessageType;
    static constexpr const char* NICKNAME_COLOR_ID = "BoardMessageName";

    static void Describe(ClassBuilder<BoardMessage>& type);

    void Setup(int position, const std::string& nickname, MessageType type,
               const std::vector<Domain::TintData::PlayerTintColors>& tintColors);
    /// The message comes in.
    void Show();
    /// Everything of it is where it was before it came in.
    void ResetTransform();

    /// "#FF7F00"
    static std::string ColorCode(const engine::Color& color);

private:
    Ref<engine::TextRenderer> messageText_;
    Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer> sequencer_;
    engine::Color defaultTextColor_ = engine::Color::White();
};

}  // namespace TandrelRudivirod::Presentation
