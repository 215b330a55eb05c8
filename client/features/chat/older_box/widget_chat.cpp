#include "client/features/chat/older_box/widget_chat.h"

#include <algorithm>

#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/uri_utils.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/panels/report_popups.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/scene/rect_transform.h"

namespace {

using namespace KestrowLib;

constexpr int QueuedMessagesSize = 50;
constexpr float RollTime = 0.35f;
/// How far a line comes up, and how far everything goes that leaves the screen.
constexpr float WayUp = 200, WayOut = 2000;
constexpr float PartOfPicture = 0.4f;  ///< of the screen's width
constexpr float DimOpacity = 0.7f;
constexpr float BadgeInset = 10;

double RealTime() { return engine::Application::Current().Clock().RealTime(); }
engine::RectTransform& RectOf(engine::Component& part) { return static_cast<engine::RectTransform&>(part.Transform()); }

}  // namespace

void WidgetChat::Describe(engine::ClassBuilder<WidgetChat>& type) {
    type.Base<Widget>()
        .Field("line", &WidgetChat::line_)
        .Field("lineMessage", &WidgetChat::lineMessage_)
        .Field("rollButton", &WidgetChat::rollButton_)
        .Field("window", &WidgetChat::window_)
        .Field("dim", &WidgetChat::dim_)
        .Field("list", &WidgetChat::list_)
        .Field("textField", &WidgetChat::textField_);
}

void WidgetChat::OnAwake() {
    Widget::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
    Object().Add<ChatWidgetContainer>();
    messages_ = std::make_shared<ChatMessageListProvider>(QueuedMessagesSize);
    ChatMessageManager::Current().OnChatMessageReceived.AddListener<&WidgetChat::OnMessage>(this);
    FriendListManager::Get().OnNotificationChange.AddListener<&WidgetChat::OnBlockedChanged>(this);
    textField_->RegisterOnSubmitDelegate(ITextField::OnSubmit::Of<&WidgetChat::OnEnteredChatMessage>(this));
    rollButton_->OnTouched += Button::Callback(*this, [this](Button&) { RequestToggleFullChat(); });
    OnChildTouched("Line", [this] { RequestToggleFullChat(); });
    OnChildTouched("ButtonClose", [this] { RequestToggleFullChat(); });
    OnChildTouched("ButtonSend", [this] { textField_->Submit(); });
    OnChildTouched("ReportButton", [this] { OpenRules(); });
    line_->DisableNode();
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

void WidgetChat::OnMessage(const ChatMessageItemPtr& item) {
    const ChatMessageItemData& data = item->ChatMessageItemData();
    const bool isElsewhere = data.IsLobbyMessage && !hearsLobby_ && !ICurrentScene::Current().IsLobby();
    if (data.ReceiverId == ChatMessageManager::Everybody && !isElsewhere && IChatService::Current().IsChatEnabled())
        AddNewMessage(item);
}

/// What the server says without a sender.
void WidgetChat::OnAnnouncement(const engine::GameServerObject& message) {
    const auto* const parts = message.Find<engine::GameServerArray>("d");
    const auto* const text = parts ? parts->Find<std::string>(0) : nullptr;
    if (text && !parts->Find<engine::GameServerArray>(4) && IChatService::Current().IsChatEnabled())
        AddNewMessage(LoggedChatMessage::Announcement(std::string(engine::Trim(*text))));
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

void WidgetChat::AddNewMessage(const ChatMessageItemPtr& message) {
    messages_->Enqueue(message);
    if (messages_->Count() > messages_->Capacity()) messages_->Dequeue();
    messages_->NotifyChanged();
    hasNew_ = true;
}

void WidgetChat::ClearCachedMessages() {
    if (messages_->Clear()) messages_->NotifyChanged();
    hasNew_ = false;
}

void WidgetChat::OnBlockedChanged() {
    const auto isBlocked = [](const ChatMessageItem& item) { return IFriends::Current().IsBlocked(item.SenderId()); };
    if (messages_->RemoveAll(isBlocked)) messages_->NotifyChanged();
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
        if (!isAllowed || !ChatClient::Get().Send(ChatMessageManager::Everybody, text, {})) unsent_ = text;
    };
    const auto ask = [&] {
        ChatSendValidateEvent event;
        event.EventValidator = {*this, send};
        return event;
    };
    if (!Events::GlobalEventManager::TriggerEventConditional<ChatSendValidateEvent>(ask)) send(true);
    list_->ForceScrollToEndNextRefresh();
}

void WidgetChat::OpenRules() {
    textField_->HideKeyboard();
    const auto onPreDestroy = [this](Popup&) {
        if (isUnrolled_ && !IsPopupOpen<PopupReportChat>()) textField_->ShowKeyboard();
    };
    PopupRules::Open(ReadLines(*messages_), {*this, onPreDestroy});
}

void WidgetChat::OpenLink(const std::string& url) {
    const auto uri = Kestrow::SDK::UriExtensions::Uri::Parse(url);
    if (!uri || (uri->scheme != "https" && uri->scheme != "http")) return;
    if (isUnrolled_) ToggleFullChat();
    Utils::OpenInWebView(url);
}

// How it moves

bool WidgetChat::IsUpdatingUI() const { return RealTime() < lastUITransitionTime_ + RollTime; }

void WidgetChat::OnUpdate() {
    Widget::OnUpdate();
    if (!Object().IsActive()) return;
    if (!unsent_.empty() && textField_->GetText().empty()) textField_->SetText(std::exchange(unsent_, {}));
    Arrange();
    if (IsUpdatingUI()) return;
    if (std::exchange(hasNew_, false))
        ShowNewest();
    else if (std::exchange(requestedRoll_, false))
        ToggleFullChat();
    ReleaseMessages();
}

/// Over all that is seen; what opens stands on the keyboard.
void WidgetChat::Arrange() {
    const FreeArea before = free_;
    free_.Update();
    if (free_ == before) return;
    const engine::Rect& view = free_.view;
    RectOf(*this).SetSize(view.Size());
    Transform().SetPosition({view.Center().x, view.Center().y, Transform().Position().z});
    auto& window = RectOf(*window_);
    const float covered = std::max(0.f, free_.keyboard - view.y);
    window.SetSizeDelta({std::min(0.f, FreeArea::WidestWindow - view.width), -covered});
    window.SetAnchoredPosition({0, covered / 2});
}

/// Two that come at the same moment: only the second is seen at the edge.
void WidgetChat::ShowNewest() {
    lastUITransitionTime_ = RealTime();
    if (messages_->Count() == 0 || isUnrolled_) return;
    CountUnread(unreadMessages_ + 1);
    line_->Object().SetActive(true);
    lineMessage_->ShowInTextField((*messages_)[messages_->Count() - 1], RectOf(*line_).Size().x);
    line_->StopAllActions();
    line_->Transform().SetLocalPosition({0, -WayUp});
    const auto hide = [this](NodeAction&) { line_->DisableNode(); };
    line_->RunAction(NodeActionSequence::Create({NodeActionMoveTo::Create(RollTime, {0, 0}),
                                                 NodeActionDelay::Create(ChatSettings::Configuration().LastLifetime),
                                                 NodeActionMoveTo::Create(RollTime, {WayOut, 0})})
                         ->OnFinish({*this, hide}));
}

void WidgetChat::ToggleFullChat() {
    lastUITransitionTime_ = RealTime();
    isUnrolled_ = !isUnrolled_;
    window_->StopAllActions();
    window_->Object().SetActive(true);
    line_->Object().SetActive(false);
    const float way = RectOf(*window_).Size().y;
    const engine::Vec2 place = RectOf(*window_).LocalPosition().Xy();
    if (isUnrolled_) {
        CountUnread(0);
        list_->ForceRefreshList();
        window_->Transform().SetLocalPosition(place - engine::Vec2(0, way));
        window_->RunAction(NodeActionMoveTo::Create(RollTime, place));
    } else {
        textField_->HideKeyboard();
        const auto hide = [this, place](NodeAction&) {
            window_->DisableNode();
            window_->Transform().SetLocalPosition(place);
        };
        window_->RunAction(NodeActionMoveTo::Create(RollTime, place - engine::Vec2(0, way))->OnFinish({*this, hide}));
    }
    dim_->StopAllActions();
    dim_->Object().SetActive(true);
    dim_->RunAction(NodeActionAlphaTo::Create(RollTime / 2, isUnrolled_ ? DimOpacity : 0)
                        ->OnFinish({*this, [this](NodeAction&) { dim_->Object().SetActive(isUnrolled_); }}));
    Get<ChatWidgetContainer>()->EnableInput(isUnrolled_);
    if (auto* const scene = CurrentScene::Get())
        isUnrolled_ ? scene->BaseScene().HideMiniGame() : scene->BaseScene().ShowMiniGame();
    OnChatToggled.InvokeSafe(isUnrolled_);
}

void WidgetChat::CountUnread(int unread) {
    unreadMessages_ = unread;
    badge_.SetCount(unread);
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().UpdateNotifications();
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
