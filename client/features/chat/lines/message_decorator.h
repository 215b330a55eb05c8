#pragma once

#include "client/features/chat/messages/message_item.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::UI {

/// On which side of the chat a message stands.
enum class ChatSide { Left, Middle, Right };
std::vector<engine::EnumValue> EnumNames(ChatSide*);

/// One way in which a message can look, with a bubble around whatever it says. A row of the chat has one for each
/// sort, as children with the names of RootNameOf; a part that the template lacks isn't shown.
class ChatMessageDecorator : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ChatMessageDecorator>& type);
    /// "user_own", "system_default" …
    static std::string RootNameOf(const ChatMessageItem& item);

    /// In a chat so wide; compact: in one line, without a sticker's picture.
    void Decorate(const ChatMessageItem& item, float width, bool compact);

private:
    struct Colors {
        engine::Color text, background;
        bool isUsual = false;
    };
    Colors GetColors(const ChatMessageItem& item) const;

    void Write(const ChatMessageItem& item, const Colors& colors, float longest, bool compact);
    void ShowSender(const ChatMessageItem& item, const Colors& colors, bool hasBubble);
    void ShowFlag(const std::string& country);
    void ShowPrize(const GenericSystemMessage& message);
    void ShowWebPictures(const ChatMessageItem::WebPictures& pictures, bool compact);
    /// The bubble goes around the text, the name and the picture, the face beside it.
    void Arrange(bool hasBubble, float width, ChatSide side);
    ChatSide SideOf(const ChatMessageItem& item) const;
    /// With the gap beside it; 0 without one.
    float IconWidth() const;

    engine::Ref<engine::TextRenderer> message_, user_;
    engine::Ref<engine::SpriteRenderer> background_, flag_, icon_;
    engine::Ref<RemoteSprite> avatar_;         ///< an AvatarRemoteSprite, or a URLRemoteSprite
    engine::Ref<URLRemoteSprite> webPicture_;  ///< below the text
    engine::Ref<RemoteSprite> sticker_;
    engine::Ref<engine::SceneObject> images_;  ///< one for each prize, by its name
    ChatSide side_ = ChatSide::Left;
    engine::Color usualBackground_ = engine::Color::White();  ///< of people who have chosen none
};

}  // namespace KestrowLib::UI
