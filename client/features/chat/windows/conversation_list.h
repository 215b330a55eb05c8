#pragma once

#include "client/features/chat/messages/conversations.h"
#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using ChatConversationListProvider = UITypes::ListDataProvider<ChatConversationItem>;

/// A talk: with whom, how it went on last, and when. A tap opens it.
class ChatConversationPooledElement : public UI::ScrollListElement<ChatConversationItem> {
public:
    static void Describe(engine::ClassBuilder<ChatConversationPooledElement>& type);

protected:
    void OnAwake() override;
    void UpdateElements() override;

private:
    engine::Ref<AvatarRemoteSprite> avatar_;
    engine::Ref<engine::TextRenderer> userName_, conversation_, date_;
    engine::Ref<engine::SceneObject> friendIcon_;
    engine::Ref<Button> button_;
};

/// All talks of the player, the newest first.
class ChatConversationPooledList : public UI::ScrollListPooled<ChatConversationPooledElement> {
public:
    static void Describe(engine::ClassBuilder<ChatConversationPooledList>& type);

    engine::Delegate<void(const ChatConversationItem&)> OnConversationSelected;

protected:
    void OnAwake() override;

private:
    void OnMessage(const ChatMessageItemPtr& item);
    void OnConversations(const ChatConversations& conversations);

    engine::Ref<engine::SceneObject> notice_;  ///< while there are none
    std::shared_ptr<ChatConversationListProvider> conversations_ = std::make_shared<ChatConversationListProvider>();
};

}  // namespace KestrowLib
