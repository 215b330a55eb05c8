#include "client/features/chat/older_box/logged_chat_message.h"

#include "client/features/chat/settings/chat_settings.h"
#include "client/screens/content/texts/locales.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

using Model::Twitter::TwitterMediaEntity;
using Model::Twitter::TwitterStatus;

/// Those of this game, then those of all games.
std::vector<std::string> PeriodicTexts(const std::string& kind) {
    std::vector<std::string> texts;
    for (const char* const group : {"Game", "Common"})
        for (std::string& text : Locales::Instance().GetMatching(std::string(R"(^Chat\.Periodic\.)") + group +
                                                                 R"(\.Messages\..*\.)" + kind + "$"))
            texts.push_back(std::move(text));
    return texts;
}

ChatMessageItemData DataOf(const GenericSystemMessage& message) {
    ChatMessageItemData data;
    data.SenderName = message.UserNick;
    data.Meta.MessageType = "System";
    return data;
}

}  // namespace

LoggedChatMessage::LoggedChatMessage(const GenericSystemMessage& message, std::string url, WebPictures pictures)
    : ChatMessageItem(DataOf(message), message), url_(std::move(url)), pictures_(std::move(pictures)) {}

ChatMessageItemPtr LoggedChatMessage::Announcement(const std::string& text, const std::string& url) {
    GenericSystemMessage message;
    message.Message = text;
    return std::make_shared<LoggedChatMessage>(message, url, WebPictures());
}

ChatMessageItemPtr LoggedChatMessage::Tweet(const TwitterStatus& status, float width) {
    GenericSystemMessage message;
    message.Message = status.GetText();
    message.TypeSystemDataMessage = "tweet";
    message.UserNick = status.User.DisplayName;
    WebPictures pictures{.face = status.User.ProfileImageURL};
    if (const auto entity = status.GetFirstValidEntity()) {
        auto* const media = dynamic_cast<TwitterMediaEntity*>(entity.get());
        if (media && media->CalcBestSize(width) && media->BestSize->AspectRation > 0)
            pictures.aspect = media->BestSize->AspectRation;
        pictures.below = entity->GetRemoteResource();
    }
    return std::make_shared<LoggedChatMessage>(message, status.GetStatusURL(), pictures);
}

PeriodicMessages& PeriodicMessages::Current() { return engine::Application::Current().Get<PeriodicMessages>(); }

ChatMessageItemPtr PeriodicMessages::Next() {
    const auto& settings = ChatSettings::Configuration().Periodic;
    const double now = engine::Application::Current().Clock().Time();
    if (!settings.Enabled || settings.Interval < 1 || now <= nextMessageTime_) return nullptr;
    nextMessageTime_ = now + settings.Interval;
    const auto messages = PeriodicTexts("msg"), addresses = PeriodicTexts("url");
    if (messages.empty() || messages.size() != addresses.size()) return nullptr;
    const std::size_t index = messageIndex_++ % messages.size();
    return LoggedChatMessage::Announcement(messages[index], addresses[index]);
}

}  // namespace KestrowLib
