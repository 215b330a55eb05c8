#include "client/features/chat/older_box/widget_chat.h"

#include <algorithm>

#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/uri_utils.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/panels/report_popups.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/instant_chat_server_settings.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"

namespace {

using namespace KestrowLib;

constexpr int MaxNumberCachedMessages = 20;
constexpr std::size_t QueuedMessagesSize = 50;
constexpr float PartOfPicture = 0.4f;  ///< of the screen's width
constexpr float BadgeInset = 10;

}  // namespace

void WidgetChat::Describe(engine::ClassBuilder<WidgetChat>& type) {
    type.Base<Widget>()
        .Field("line", &WidgetChat::line_)
        .Field("lineMessage", &WidgetChat::lineMessage_)
        .Field("rollButton", &WidgetChat::rollButton_)
        .Field("window", &WidgetChat::window_)
        .Field("dim", &WidgetChat::dim_)
        .Field("list", &WidgetChat::list_)
        .Field("textField", &WidgetChat::textField_)
        .Field("hideMiniChat", &WidgetChat::hideMiniChat_);
}

WidgetChat::WidgetChat() : queuedMessages_(QueuedMessagesSize) { PropagateTouch = PropagateTouchPassThrough = true; }

void WidgetChat::OnAwake() {
    Widget::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
    Object().Add<ChatWidgetContainer>();
    PublicTalk::Current().LeaveTable();  // each older table has a box of its own
    messages_ = std::make_shared<ChatMessageListProvider>(MaxNumberCachedMessages);
    ChatMessageManager::Current().OnAnyLanguageReceived.AddListener<&WidgetChat::OnMessage>(this);
    ChatMessageManager::Current().OnPlayerForgotten.AddListener<&WidgetChat::OnPlayerForgotten>(this);
    FriendListManager::Get().OnNotificationChange.AddListener<&WidgetChat::OnBlockedChanged>(this);
    textField_->RegisterOnSubmitDelegate(ITextField::OnSubmit::Of<&WidgetChat::OnEnteredChatMessage>(this));
    rollButton_->OnTouched += Button::Callback(*this, [this](Button&) { RequestToggleFullChat(); });
    OnChildTouched("Line", [this] { RequestToggleFullChat(); });
    OnChildTouched("ButtonClose", [this] { RequestToggleFullChat(); });
    OnChildTouched("ButtonSend", [this] { textField_->Submit(); });
    OnChildTouched("ReportButton", [this] { OpenRules(); });
    line_->DisableNode();
    leavingLine_ = InstantiateObject(line_->Object(), line_->Object().Parent()).Get<Node>();
    leavingLine_->Object().SetName("LeavingLine");
    rollButton_->Object().SetActive(!hideMiniChat_);
    dim_->SetOpacity(0);
}

void WidgetChat::OnStart() {
    Widget::OnStart();
    const bool isInLobby = ICurrentScene::Current().IsLobby();
    hearsLobby_ = isInLobby && Settings::BaseGameSettings::Current().HasLobbyChat;
    if (isInLobby && !hearsLobby_) return Object().SetActive(false);
    list_->SetData(messages_);
    badge_.Attach(*rollButton_, Badge::Corner::UpperRight, BadgeInset);
    CurrentScene::Get()->BaseScene().OnGatherUnreadCount.push_back(
        engine::Delegate<int()>::Of<&WidgetChat::UnreadMessages>(this));
}

// What comes in

void WidgetChat::RegisterServerCommands() {
    Widget::RegisterServerCommands();
    SubscribeToServerExtension("lobby.message", ServerExtensionHandler::Of<&WidgetChat::OnAnnouncement>(this));
    const auto& twitter = ChatSettings::Configuration().Twitter;
    if (twitter.Enabled && !twitter.Accounts.empty())
        SubscribeToServerExtension("twitter.status", ServerExtensionHandler::Of<&WidgetChat::OnTweet>(this));
}

/// What is said in the lobby isn't heard at a table.
bool WidgetChat::Hears(bool isLobbyMessage) const {
    const bool isHere = !isLobbyMessage || hearsLobby_ || ICurrentScene::Current().IsLobby();
    return isHere && IChatService::Current().IsChatEnabled();
}

void WidgetChat::OnMessage(const ChatMessageItemPtr& item) {
    const ChatMessageItemData& data = item->ChatMessageItemData();
    if (data.ReceiverId != ChatMessageManager::Everybody || !Hears(data.IsLobbyMessage)) return;
    const bool isFromNobody = data.SenderId == 0 && data.SenderName.empty();
    AddNewMessage(isFromNobody ? LoggedChatMessage::Announcement(data.Message) : item);
}

/// What the server says without a sender.
void WidgetChat::OnAnnouncement(const engine::GameServerObject& message) {
    const engine::GameServerArray parts = Read::GetArray(message, "d", nullptr);
    if (!parts || Read::GetArray(parts, 4, nullptr)) return;
    const std::string text(engine::Trim(Read::GetString(parts, 0, "")));
    const bool isPhrase = Settings::InstantChatServerSettings::IsItem(text);
    if (!text.empty() && !isPhrase && Hears(Read::GetString(message, "z", "LOBBY") == "LOBBY"))
        AddNewMessage(LoggedChatMessage::Announcement(text));
}

void WidgetChat::OnTweet(const engine::GameServerObject& params) {
    const auto status = Model::Twitter::TwitterStatus::CreateOrEmpty(params);
    const auto isSame = [name = engine::FoldCase(status.User.ScreenName)](const std::string& account) {
        return engine::FoldCase(account) == name;
    };
    if (std::ranges::none_of(ChatSettings::Configuration().Twitter.Accounts, isSame))
        return KWLog::W(CommonLogCategories::Chat)("No Valid twitter accounts configured. No tweets will be shown.");
    AddNewMessage(LoggedChatMessage::Tweet(status, ScreenUtils::GetScreenRect().width * PartOfPicture));
}

bool WidgetChat::IsChatMessageValid(const ChatMessageItem& message) const {
    const auto* const line = dynamic_cast<const LoggedChatMessage*>(&message);
    const bool isForOthers =
        line && line->Device != DeviceType::Unsupported && line->Device != ProjectSettings::Device();
    return !isForOthers && !IFriends::Current().IsBlocked(message.SenderId()) &&
           std::ranges::all_of(OnCheckValidMessage, [&](const auto& check) {
               return !check.IsAlive() || check(message, ChatSettings::ChatLocale());
           });
}

void WidgetChat::AddNewMessage(const ChatMessageItemPtr& message) {
    if (!IsChatMessageValid(*message)) return;
    messages_->Enqueue(message);
    if (messages_->Count() > messages_->Capacity()) {
        KWLog::L(CommonLogCategories::Chat)(
            "TOO MUCH CHAT ... cleaning cachedMessages:{0} maxNumberCachedMessages:{1} children:{2}",
            std::int64_t(messages_->Count()), std::int64_t(messages_->Capacity()),
            std::int64_t(list_->Object().Children().size()));
        messages_->Dequeue();
    }
    messages_->NotifyChanged();
    queuedMessages_.Enqueue(message);
    hasNew_ = true;
}

void WidgetChat::QueueNewMessage(const ChatMessageItemPtr& message) {
    if (!IsChatMessageValid(*message)) return;
    if (pendingMessages_.empty()) nextQueuedMessageTime_ = -1;
    pendingMessages_.push_back(message);
}

void WidgetChat::ClearCachedMessages() {
    if (messages_->Clear()) messages_->NotifyChanged();
    hasNew_ = false;
}

void WidgetChat::OnBlockedChanged() {
    const auto isBlocked = [](const ChatMessageItem& item) { return IFriends::Current().IsBlocked(item.SenderId()); };
    if (messages_->RemoveAll(isBlocked)) messages_->NotifyChanged();
    if (!currentMessage_ || !isBlocked(*currentMessage_)) return;
    currentMessage_ = nullptr;
    line_->Object().SetActive(false);
}

void WidgetChat::OnPlayerForgotten() {
    ClearCachedMessages();
    ClearQueuedMessages();
    unsent_.clear();
    queuedMessages_.Clear();
    currentMessage_ = nullptr;
    line_->Object().SetActive(false);
    ClearInput();
    CountUnread(0);
}

void WidgetChat::ReleaseMessages() {
    const double now = engine::Application::Current().Clock().Time();
    const std::int32_t rate = ChatSettings::Configuration().QueueRate;
    if (rate >= 0 && !pendingMessages_.empty() && now > nextQueuedMessageTime_) {
        nextQueuedMessageTime_ = now + rate;
        AddNewMessage(pendingMessages_.front());
        pendingMessages_.pop_front();
    }
    if (const ChatMessageItemPtr message = PeriodicMessages::Current().Next()) AddNewMessage(message);
}

// What goes out

void WidgetChat::OnEnteredChatMessage(ITextField& field) {
    const std::string text(engine::Trim(field.GetText()));
    if (text.empty()) return;
    const auto send = [this, text](bool isAllowed) {
        if (isAllowed && ChatClient::Get().Send(ChatMessageManager::Everybody, text, {}))
            LostWords::Current().Watch(ChatMessageManager::Everybody, text);
        else
            unsent_ = text;
    };
    const auto ask = [&] {
        ChatSendValidateEvent event;
        event.EventValidator = {*this, send};
        return event;
    };
    if (!Events::GlobalEventManager::TriggerEventConditional<ChatSendValidateEvent>(ask)) send(true);
    list_->ForceScrollToEndNextRefresh();
}

void WidgetChat::RequestInputFocus() { textField_->ShowKeyboard(); }
void WidgetChat::ClearInput() { textField_->SetText(""); }

void WidgetChat::OpenRules() {
    textField_->HideKeyboard();
    const auto onPreDestroy = [this](Popup&) {
        if (isUnrolled_ && !IsPopupOpen<PopupReportChat>()) RequestInputFocus();
    };
    PopupRules::Open(ReadRoom, {*this, onPreDestroy});
}

void WidgetChat::OpenLink(const std::string& url) {
    const auto uri = Kestrow::SDK::UriExtensions::Uri::Parse(url);
    if (!uri || (uri->scheme != "https" && uri->scheme != "http")) return;
    if (isUnrolled_) ToggleFullChat();
    Utils::OpenInWebView(url);
}

namespace KestrowLib {

bool ChatWidgetContainer::OnBackButtonPressed() {
    if (auto* const chat = Get<WidgetChat>()) chat->RequestToggleFullChat();
    return true;
}

void WidgetChatMessage::Describe(engine::ClassBuilder<WidgetChatMessage>& type) {
    type.Base<ScrollListElementBase>()
        .With(UI::UIWidgetAttribute{"Chats"})
        .With(UI::UIWidgetPooledAttribute(true, true, {10, -1, PoolBehaviorType::AutoGrow}));
}

void WidgetChatMessage::OnAwake() {
    ChatMessagePooledElement::OnAwake();
    const auto open = [this](Button&) {
        const auto* const line = dynamic_cast<const LoggedChatMessage*>(Data());
        auto* const chat = Object().GetInAncestors<WidgetChat>();
        if (line && chat) chat->OpenLink(line->URL());
    };
    for (Button* const button : Object().GetAllInTree<Button>(true))
        if (button->Object().Name() == "Bg") button->OnTouched += Button::Callback(*this, open);
}

void WidgetChatMessage::UpdateElements() {
    ChatMessagePooledElement::UpdateElements();
    const auto* const line = dynamic_cast<const LoggedChatMessage*>(Data());
    for (Button* const button : Object().GetAllInTree<Button>(true))
        if (button->Object().Name() == "Bg") button->HasInput = line && !line->URL().empty();
}

}  // namespace KestrowLib
