#pragma once

#include <memory>
#include <string>

#include "client/board/tint/tint_data.h"
#include "client/core/game_names.h"
#include "client/match/providers/player_status_provider.h"
#include "client/turn/neighbours/i_board_messages_service.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Shows the messages of the match on a plate: the player's name in the colour of the seat, and what happened.
class BoardMessagesManager : public Actor {
public:
    static void Describe(ClassBuilder<BoardMessagesManager>& type);

protected:
    void OnStart() override;

private:
    using BoardMessageType = Domain::Systems::BoardMessages::BoardMessageType;

    void Show(BoardMessageType type, int zone);
    void Hide();
    std::string NameOf(const KestrowLib::PlayerStatusDataWrapper& player) const;

    ServiceBridge<Domain::Systems::BoardMessages::IBoardMessagesService> messages_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> colors_;
    Ref<SceneObject> plate_;
    Ref<engine::TextRenderer> text_;
    float waitTime_ = 5;
};

}  // namespace TandrelRudivirod::Presentation
