#pragma once

#include <memory>
#include <vector>

#include "client/match/board/messages/board_message.h"
#include "client/match/model/providers/player_status_provider.h"

namespace TandrelRudivirod::Presentation {

/// Shows the messages of the match, each on an object of a pool.
class BoardMessagesManager : public Actor {
public:
    static void Describe(ClassBuilder<BoardMessagesManager>& type);

    BoardMessage& GetAndAddNewMessage();

protected:
    void OnStart() override;

private:
    void Show(BoardMessage::MessageType type, int position);
    void Hide();
    BoardMessage& TakeMessage();

    ServiceBridge<Domain::Systems::BoardMessages::IBoardMessagesService> messages_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    std::shared_ptr<const SceneObject> boardMessageTemplate_;
    engine::Vec3 boardMessagePosition_;
    float waitTime_ = 5;
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> colorDefinition_;
    Ref<SceneObject> container_;
    int amountToPool_ = 1;
    std::vector<Ref<BoardMessage>> pooledObjects_;
    Ref<BoardMessage> currentMessage_;
};

}  // namespace TandrelRudivirod::Presentation
