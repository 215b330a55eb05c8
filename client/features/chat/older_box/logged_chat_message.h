#pragma once

#include "client/features/chat/messages/message_item.h"
#include "client/features/chat/older_box/twitter_status.h"
#include "client/servers/settings/environment.h"

namespace KestrowLib {

/// A line of the older chat that no player of the game has written: what the game says now and then, or what one of its
/// accounts has written elsewhere. A tap on one with an address opens that.
class LoggedChatMessage : public ChatMessageItem {
public:
    static ChatMessageItemPtr Announcement(const std::string& text, const std::string& url = {});
    /// With its picture in the size that comes nearest to the width, in pixels.
    static ChatMessageItemPtr Tweet(const Model::Twitter::TwitterStatus& status, float width);

    LoggedChatMessage(const GenericSystemMessage& message, std::string url, WebPictures pictures);

    DeviceType Device = DeviceType::Unsupported;  ///< which shows it; otherwise all do
    bool HideFlagNotification = false;            ///< doesn't count as unread

    const std::string& URL() const { return url_; }
    const WebPictures* Pictures() const override { return &pictures_; }

private:
    std::string url_;
    WebPictures pictures_;
};

/// What the game says in turn: the texts "Chat.Periodic.….msg" of the string tables, each with its address. It goes on
/// where it stopped when the player comes to another scene.
class PeriodicMessages {
public:
    static PeriodicMessages& Current();
    /// When the next one is due; else none.
    ChatMessageItemPtr Next();

private:
    double nextMessageTime_ = -1;  ///< in game time
    std::size_t messageIndex_ = 0;
};

}  // namespace KestrowLib
