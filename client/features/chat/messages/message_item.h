#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/neighbours/i_chat_message_item.h"
#include "client/base/core/neighbours/i_chat_service.h"
#include "client/base/core/serialization/hashable.h"
#include "client/features/goods/records/older_benefit.h"
#include "client/screens/legacy_ui/lists/data_provider.h"

namespace KestrowLib {

using Kestrow::SDK::Serialization::Record;
using Kestrow::SDK::Services::Chat::GenericSystemMessage;
using Kestrow::SDK::Services::Chat::MessageType;

/// What a message says besides its words. The sender's client writes it, and it is kept with the message.
struct ChatMessageItemMetaInfo : Record<ChatMessageItemMetaInfo> {
    std::string MessageType;                               ///< by name; others than those of the enumeration are users'
    std::string MessageColorBackground, MessageColorText;  ///< "#5A2E91"
    std::string Room;                                      ///< that the sender had chosen
    engine::Table Extensions;
    bool TranslatedFromSender = true;  ///< in the sender's language; otherwise each receiver looks it up
    std::string LocaleKey;             ///< of a ready phrase
    std::string Pack, Url;             ///< of a sticker

    static void Describe(ClassBuilder<ChatMessageItemMetaInfo>& type);
};

/// A message as it came, and as it is kept in past talks.
struct ChatMessageItemData : Record<ChatMessageItemData> {
    bool IsLobbyMessage = false;
    std::int64_t SenderId = 0;
    std::int64_t RoomId = 0;
    std::int64_t ReceiverId = 0;    ///< 0: everybody
    std::int64_t TimeStamp = 0;     ///< the server's, in milliseconds since 1970; -1 while the message is new
    std::int64_t ReceivedTime = 0;  ///< on this device; 0 for one of a past talk
    std::string Message, SenderName;
    std::string Locale;  ///< the sender's language
    std::string Country;
    ChatMessageItemMetaInfo Meta;
    std::vector<Core::Benefit> Benefits;  ///< the sender's; not kept

    static void Describe(ClassBuilder<ChatMessageItemData>& type);
    bool HasBenefit(Core::BenefitDesc benefit) const;
};

/// A line of a chat, wherever it came from. Lists show it as it is.
class ChatMessageItem : public UITypes::DataProvider, public Kestrow::SDK::Services::Chat::IChatMessageItem {
public:
    explicit ChatMessageItem(KestrowLib::ChatMessageItemData data, std::optional<GenericSystemMessage> system = {});

    const KestrowLib::ChatMessageItemData& ChatMessageItemData() const { return data_; }
    MessageType GetMessageType() const override { return type_; }
    bool IsSenderSelf() const override;
    /// What the player reads: a phrase in the player's own language.
    std::string Text() const;
    /// What the game says, if it is the game that says it.
    const GenericSystemMessage* SystemMessage() const { return system_ ? &*system_ : nullptr; }

    /// Pictures from the web, of those who have no account here.
    struct WebPictures {
        std::string face;
        std::string below;  ///< the words
        float aspect = 2;   ///< of that one: its width to its height
    };
    virtual const WebPictures* Pictures() const { return nullptr; }

    void UpdateChatMessage(std::string content) { data_.Message = std::move(content); }
    /// Past talks only say from which account a line is.
    void SetSenderName(std::string name) { data_.SenderName = std::move(name); }

    std::int64_t SenderId() const override { return data_.SenderId; }
    std::string Message() const override {
        return system_ ? system_->Text() : IsKey() ? data_.Meta.LocaleKey : data_.Message;
    }
    bool IsTranslatedFromSender() const override { return data_.Meta.TranslatedFromSender; }
    /// Any player can write any address into a message: one that doesn't lie on the content server is none, unless the
    /// game offers that sticker itself.
    std::string StickerUrl() const override;

private:
    bool IsKey() const { return type_ == MessageType::Instant && !IsTranslatedFromSender(); }

    KestrowLib::ChatMessageItemData data_;
    MessageType type_;
    std::optional<GenericSystemMessage> system_;
};
using ChatMessageItemPtr = std::shared_ptr<ChatMessageItem>;
using ChatMessageItems = std::vector<ChatMessageItemPtr>;

/// Makes the items from what servers and files hold. Words and names of players lose what could disturb others' lines.
namespace ChatMessageItemFactory {

/// Of "lobby.message". None without a sender, and for one who pretends to be the game.
ChatMessageItemPtr Create(const engine::GameServerObject& message);
/// The "history" of a talk, in its order.
ChatMessageItems Create(const engine::GameServerArray& history);
/// As ChatMessageItemData::ToHash wrote it.
ChatMessageItemPtr Create(const engine::Table& record);
ChatMessageItemPtr CreateSystem(const GenericSystemMessage& message);
/// A line that nobody has sent, as in the tutorial.
ChatMessageItemPtr CreateUser(std::int64_t userId, const std::string& userName, const std::string& message);

}  // namespace ChatMessageItemFactory
}  // namespace KestrowLib
