#include "client/match/board/messages/board_messages_manager.h"

#include "client/base/core/ioc/active_container.h"

namespace TandrelRudivirod::Presentation {

void BoardMessagesManager::Describe(ClassBuilder<BoardMessagesManager>& type) {
    using Self = BoardMessagesManager;
    type.Base<Actor>()
        .Inject(&Self::messages_)
        .Inject(&Self::seats_)
        .Field("boardMessageTemplate", &Self::boardMessageTemplate_)
        .Field("boardMessagePosition", &Self::boardMessagePosition_)
        .Field("waitTime", &Self::waitTime_)
        .Field("colorDefinition", &Self::colorDefinition_)
        .Field("container", &Self::container_)
        .Field("amountToPool", &Self::amountToPool_);
}

void BoardMessagesManager::OnStart() {
    Actor::OnStart();
    messages_->WaitSeconds = waitTime_;
    for (int i = 0; i < amountToPool_; ++i) GetAndAddNewMessage();
    messages_->OnShowMessage.AddListener<&BoardMessagesManager::Show>(this);
    messages_->OnHideMessage.AddListener<&BoardMessagesManager::Hide>(this);
}

BoardMessage& BoardMessagesManager::GetAndAddNewMessage() {
    SceneObject& made = KestrowLib::IOC::ActiveContainer::Instantiate(boardMessageTemplate_, container_.Get(),
                                                                      boardMessagePosition_, true, false);
    made.SetActive(false);
    pooledObjects_.push_back(made.Get<BoardMessage>());
    return *pooledObjects_.back();
}

BoardMessage& BoardMessagesManager::TakeMessage() {
    for (const auto& message : pooledObjects_)
        if (message && !message->Object().IsActiveInHierarchy()) return *message;
    return GetAndAddNewMessage();
}

void BoardMessagesManager::Show(BoardMessage::MessageType type, int position) {
    currentMessage_ = &TakeMessage();
    const auto* player = position < 0 ? seats_->GetCurrentPlayerPlaying() : seats_->GetPlayerWithPosition(position);
    if (!player) return;
    static const std::vector<Domain::TintData::PlayerTintColors> NoColors;
    currentMessage_->Setup(player->Position, player->ShownName(), type,
                           colorDefinition_ ? colorDefinition_->tintColors : NoColors);
    currentMessage_->Show();
}

void BoardMessagesManager::Hide() {
    if (const auto message = std::exchange(currentMessage_, nullptr)) message->Object().SetActive(false);
}

}  // namespace TandrelRudivirod::Presentation
