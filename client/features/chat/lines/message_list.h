#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/event.h"
#include "client/features/chat/messages/message_item.h"
#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "client/servers/settings/server/feature_service.h"

namespace KestrowLib {

/// The oldest first.
using ChatMessageListProvider = UITypes::QueueDataProvider<ChatMessageItem>;

/// A line of a chat: of the looks that it has as children, the one for its message is on, see ChatMessageDecorator.
class ChatMessagePooledElement : public UI::ScrollListElement<ChatMessageItem> {
public:
    static void Describe(engine::ClassBuilder<ChatMessagePooledElement>& type);

    /// The message that stands for the whole chat while that is closed: in one line, so wide.
    void ShowInTextField(const ChatMessageItemPtr& item, float width);

protected:
    void UpdateElements() override;

private:
    void Decorate(const ChatMessageItem& item, float width, bool compact);
};

/// The messages of a chat. It stays with the newest one as long as that is seen: when others come, when the keyboard
/// takes the half of the screen, when the phone is turned. Whoever reads further up isn't disturbed.
class ChatMessagePooledList : public UI::ScrollListPooled<ChatMessagePooledElement> {
public:
    static void Describe(engine::ClassBuilder<ChatMessagePooledList>& type);

    /// With true when the newest messages are out of sight, with false when they are seen again.
    Kestrow::SDK::React::Event<bool> OnScrollPending;
    /// The reader comes to the first one that there is.
    Kestrow::SDK::React::Event<> OnOlderWanted;

    bool IsShowingLastMessages() const;
    /// Goes to the newest one with the next change.
    void ForceScrollToEndNextRefresh() { follows_ = true; }
    void ForceRefreshList();
    /// The words have another size.
    void ApplyTextSizePreset();
    float Width() const { return ViewSize().x; }

protected:
    void OnAwake() override;
    void OnLateUpdate() override;
    void RefreshList() override;
    void ProcessVisibilityChanges() override;

private:
    engine::Vec2 ViewSize() const;
    /// Nobody drags it, and it doesn't glide.
    bool IsAtRest() const { return !IsDragging() && !IsMoving(); }
    void FollowWhatCameMeanwhile();

    IOC::ServiceBridge<Settings::IFeatureService> features_;
    engine::Vec2 shownSize_;
    bool follows_ = true;  ///< goes to the newest one as soon as it rests
    bool isAtEnd_ = true;
    DataProviderPtr lastRead_;  ///< the newest one when another came while the list was moved
};

}  // namespace KestrowLib
