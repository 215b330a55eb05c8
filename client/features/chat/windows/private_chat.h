#pragma once

#include "client/features/chat/messages/conversations.h"
#include "client/features/chat/windows/chat_widget_manager.h"

namespace KestrowLib {

/// A talk with one other. It begins with its newest lines, from this device or from the server; older ones come when
/// the reader goes back to them.
class PrivateChatWidgetManager : public ChatWidgetManager {
public:
    static void Describe(engine::ClassBuilder<PrivateChatWidgetManager>& type);

    /// `lastMessage`: when its last one was sent; -1 where nobody knows.
    void Begin(std::int64_t partner, const std::string& nickName, std::int64_t lastMessage = -1);
    /// The account; none before it has begun.
    std::int64_t Receiver() const override { return partner_; }

protected:
    void OnAwake() override;
    void OnDie() override;
    std::span<const ButtonRule> ButtonRules() const override;
    bool ShouldShowMessage(const ChatMessageItem& item) const override;
    void Keep(const ChatMessageItemPtr& item) override;
    bool IsWaiting() const override { return isFirstPage_; }
    void OnStateChanged(ChatUIState former) override;

private:
    void End();
    void OnHistory(const ChatHistoryPage& page);
    bool EndsLater(const ChatMessageItems& items) const;
    ChatMessageItems OlderOnes(ChatMessageItems items) const;
    /// -1 when the oldest line has come since the talk was opened.
    std::int64_t OldestTime() const;
    void RequestHistoryBackward();
    /// Something may have been said while the line was broken, or the chat off.
    void Reload();

    engine::Ref<engine::TextRenderer> headerNameLabel_;
    std::shared_ptr<ChatMessageListProvider> lines_ = std::make_shared<ChatMessageListProvider>(0);
    std::int64_t partner_ = Nobody;
    bool isFirstPage_ = false;  ///< it is on its way
    bool isAsking_ = false;
    bool hasOlder_ = false;
    static constexpr std::int64_t Nobody = -1;
};

}  // namespace KestrowLib
