#include "client/features/chat/windows/chat_widget_manager.h"

#include <algorithm>

#include "client/base/core/events/i_command_service.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/game_client/game_client.h"
#include "client/features/goods/records/older_benefit.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/servers/native/native_logger.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/render/renderer.h"

namespace KestrowLib {
namespace {

using engine::Rect;
using engine::RectTransform;

/// Outside of full screen: what is seen of the lobby above it.
constexpr float Header = 112;
/// Lower screens have no room for the header.
constexpr float LeastHeight = 900;
constexpr float TextBar = 108;
/// Of buttons without use while the chat is off.
constexpr float FaintIcon = 0.3f;
constexpr float TapReach = 5;

/// The chats that are on the screen, the newest last.
std::vector<engine::Ref<ChatWidgetManager>>& OpenChats() {
    struct All {
        std::vector<engine::Ref<ChatWidgetManager>> chats;
    };
    return engine::Application::Current().Get<All>().chats;
}

void Show(const engine::Ref<engine::SceneObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}
template <class Component>
void Show(const engine::Ref<Component>& component, bool isShown) {
    if (component) component->Object().SetActive(isShown);
}
float HeightOf(const engine::SceneObject& object) {
    return static_cast<const RectTransform&>(object.Transform()).Size().y;
}

/// It, or one of its parts.
bool Covers(const engine::SceneObject& object, engine::Vec2 place) {
    const auto isIn = [place](const engine::SceneObject& part) {
        const auto& area = static_cast<const RectTransform&>(part.Transform());
        return part.IsActive() && area.LocalRect().Contains(area.InverseTransformPoint(place).Xy());
    };
    return (object.Get<engine::Renderer>() && isIn(object)) ||
           std::ranges::any_of(object.Children(), [&](const auto& part) { return isIn(*part); });
}
/// Signs by which servers part texts.
std::string FilterMessage(const std::string& text) {
    using Kestrow::SDK::Extensions::StringExtensions::ReplaceAll;
    return std::string(engine::Trim(ReplaceAll(ReplaceAll(text, "|"), "\u00A0")));
}

}  // namespace

void ChatWidgetManager::Describe(engine::ClassBuilder<ChatWidgetManager>& type) {
    using Self = ChatWidgetManager;
    type.Base<Widget>()
        .Field("messageListContainer", &Self::messageListContainer_)
        .Field("messageList", &Self::messageList_)
        .Field("textBarContainer", &Self::textBarContainer_)
        .Field("textField", &Self::textField_)
        .Field("textBarMessage", &Self::textBarMessage_)
        .Field("chatShowButton", &Self::chatShowButton_)
        .Field("chatHideButton", &Self::chatHideButton_)
        .Field("chatHideKeyboardButton", &Self::chatHideKeyboardButton_)
        .Field("chatSendButton", &Self::chatSendButton_)
        .Field("stickersButton", &Self::stickersButton_)
        .Field("instantMessagesButton", &Self::instantMessagesButton_)
        .Field("settingsButton", &Self::settingsButton_)
        .Field("usersButton", &Self::usersButton_)
        .Field("scrollToLastButton", &Self::scrollToLastButton_)
        .Field("newMark", &Self::newMark_)
        .Field("chatOnButton", &Self::chatOnButton_)
        .Field("nothingSaid", &Self::nothingSaid_)
        .Field("disabledConversationContainer", &Self::disabledConversationContainer_)
        .Field("disabledTextBarContainer", &Self::disabledTextBarContainer_)
        .Field("stickerPanel", &Self::stickerPanel_)
        .Field("instantMessagePanel", &Self::instantMessagePanel_)
        .Field("settingsPanel", &Self::settingsPanel_)
        .Field("usersPanel", &Self::usersPanel_);
}

ChatWidgetManager* ChatWidgetManager::Current() {
    auto& chats = OpenChats();
    std::erase_if(chats, [](const auto& chat) { return !chat; });
    const auto isPrivate = [](const auto& chat) { return chat->Receiver() != ChatMessageManager::Everybody; };
    const auto found = std::ranges::find_if(chats, isPrivate);
    return found != chats.end() ? found->Get() : chats.empty() ? nullptr : chats.back().Get();
}

// Its life

void ChatWidgetManager::OnAwake() {
    Widget::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
    OpenChats().emplace_back(this);
    ChatSettings::LoadColorPresets();
    ChatMessageManager::Current().OnChatMessageReceived.AddListener<&ChatWidgetManager::OnMessage>(this);
    if (GameClient* const client = GameClient::Get())
        client->Player().OnBenefitsUpdated.AddListener<&ChatWidgetManager::OnBenefitsChanged>(this);
    messageList_->OnScrollPending.AddListener<&ChatWidgetManager::OnScrollPending>(this);
    textField_->RegisterOnKeyboardShowDelegate(
        ITextField::OnKeyboardShow::Of<&ChatWidgetManager::OnKeyboardShow>(this));
    textField_->RegisterOnSubmitDelegate(ITextField::OnSubmit::Of<&ChatWidgetManager::OnSubmit>(this));
    stickerPanel_->onSpriteSelected = {*this, [this](auto& pack, auto& url) { OnSticker(pack, url); }};
    instantMessagePanel_->onInstantMessageSelected = {*this, [this](auto& key) { OnPhrase(key); }};

    AddEventListener<&ChatWidgetManager::OnTouchBeganInputRootListener>(this);
    AddEventListener<&ChatWidgetManager::OnTouchEndedInputRootListener>(this);

    const auto touch = [this](const engine::Ref<Button>& button, void (*action)(ChatWidgetManager&)) {
        if (button) button->OnTouched += Button::Callback(*this, [this, action](Button&) { action(*this); });
    };
    touch(chatSendButton_, [](auto& chat) { chat.textField_->Submit(); });
    touch(chatShowButton_, [](auto& chat) { chat.OpenChatDirectly(); });
    touch(chatHideButton_, [](auto& chat) { chat.RevertChatUIState(); });
    touch(chatHideKeyboardButton_, [](auto& chat) { chat.RevertChatUIState(); });
    touch(scrollToLastButton_, [](auto& chat) { chat.messageList_->ScrollToEnd(); });
    touch(chatOnButton_, [](auto&) { IChatService::Current().SetIsChatEnabled(true); });
    touch(stickersButton_, [](auto& chat) { chat.TogglePanel(&chat.stickerPanel_->Object()); });
    touch(instantMessagesButton_, [](auto& chat) {
        chat.TogglePanel(&chat.instantMessagePanel_->Object());
        MissionsManager::Get().CreateNewAtom(Quests::QAtomInventory::InstantChatOpens);
    });
    touch(settingsButton_, [](auto& chat) { chat.TogglePanel(chat.settingsPanel_); });
    touch(usersButton_, [](auto& chat) { chat.TogglePanel(chat.usersPanel_); });
    OnScrollPending(false);
}

void ChatWidgetManager::OnStart() {
    Widget::OnStart();
    if (ChatSettings::Room().empty()) ChatSettings::SetCurrentRoomPreset(ChatSettings::DefaultRoomPreset());
    isMaximized_ = ChatSettings::FullScreen();
    Welcome();
}

void ChatWidgetManager::Welcome() {
    IOC::ActiveContainer::Resolve<Events::ICommandService>()->Trigger(WelcomeMessageEvent());
}

void ChatWidgetManager::OnDie() {
    std::erase(OpenChats(), this);
    if (analytics_) analytics_->Register();
    Widget::OnDie();
}

void ChatWidgetManager::SetData(std::shared_ptr<ChatMessageListProvider> messages) {
    messageProvider_ = std::move(messages);
    messageList_->SetData(messageProvider_);
}

// How it lies on the screen

ChatWidgetManager::Place ChatWidgetManager::FindPlace() const {
    const auto heightOfOpen = [](const auto& panel) {
        return panel && panel->Object().IsActive() ? HeightOf(panel->Object()) : 0;
    };
    const auto* const parent = Transform().Parent();
    return {.free = free_,
            .unit = parent ? std::max(parent->WorldScale().x, 0.01f) : 1,
            .middle = parent ? parent->Position().Xy() : engine::Vec2(),
            .drawer = std::max(heightOfOpen(stickerPanel_), heightOfOpen(instantMessagePanel_)),
            .state = uiState_,
            .isMaximized = isMaximized_};
}

/// In the units of what it lies in.
void ChatWidgetManager::Arrange(const Place& place) {
    const float unit = place.unit;
    const Rect& all = place.free.view;
    const Rect view{all.x / unit, all.y / unit, all.width / unit, all.height / unit};
    const bool hasHeader = !place.isMaximized && view.height >= LeastHeight;
    const float bottom = std::max(view.y, place.free.keyboard / unit);
    const float top = view.y + view.height - (hasHeader ? Header : 0);
    const bool isHidden = place.state == ChatUIState::Hidden;
    auto& window = static_cast<RectTransform&>(Transform());
    window.SetSize({place.isMaximized ? view.width : std::min(view.width, FreeArea::WidestWindow),
                    isHidden ? TextBar : top - bottom});
    const engine::Vec2 middle{view.x + view.width / 2, bottom + window.Size().y / 2};
    Transform().SetLocalPosition(middle - place.middle / unit);

    const auto lift = [](engine::SceneObject& part, float height) {
        auto& area = static_cast<RectTransform&>(part.Transform());
        area.SetAnchoredPosition({area.AnchoredPosition().x, height});
    };
    lift(*textBarContainer_, place.drawer);
    auto& list = static_cast<RectTransform&>(messageListContainer_->Transform());
    list.SetSizeDelta({list.SizeDelta().x, -(TextBar + place.drawer)});
    list.SetAnchoredPosition({0, (TextBar + place.drawer) / 2});
}

void ChatWidgetManager::OnUpdate() {
    Widget::OnUpdate();
    free_.Update();
    if (!unsent_.empty()) textField_->SetText(std::exchange(unsent_, {}));
    TakeBackLostWords();
    ShowWhichPanelIsOpen();
    ShowWhatCanBeDone();
    ShowPreview();
    const Place place = FindPlace();
    if (place_ == place) return;
    place_ = place;
    Arrange(place);
}

/// The chat may be off, and the player may have nothing to send.
void ChatWidgetManager::ShowWhatCanBeDone() {
    const bool isChatOff = !IChatService::Current().IsChatEnabled();
    const bool isOff = isChatOff && Receiver() == ChatMessageManager::Everybody;
    Show(disabledConversationContainer_, isChatOff && uiState_ != ChatUIState::Hidden);
    Show(disabledTextBarContainer_, isOff && uiState_ == ChatUIState::Hidden);
    Show(nothingSaid_, !isChatOff && !IsWaiting() && messageProvider_ && messageProvider_->Count() == 0);
    textField_->SetDisabled(isOff);
    for (const auto& button : {stickersButton_, instantMessagesButton_}) {
        if (!button) continue;
        button->Enable(!isOff);
        engine::SceneObject* const icon = button->Object().FindChild("Icon");
        if (icon) icon->Get<engine::Renderer>()->SetAlpha(isOff ? FaintIcon : 1);
    }
    if (chatSendButton_) chatSendButton_->Enable(!isOff && !FilterMessage(textField_->GetText()).empty());
}

void ChatWidgetManager::ToggleFullScreen() {
    isMaximized_ = !isMaximized_;
    ChatSettings::SetFullScreen(isMaximized_);
}

// Open and closed

void ChatWidgetManager::UpdateUIState(ChatUIState state) {
    if (state == uiState_) return;
    const ChatUIState former = std::exchange(uiState_, state);
    const bool isOpen = state != ChatUIState::Hidden;
    Show(messageListContainer_, isOpen);
    if (state != ChatUIState::ShowingConversations || former != ChatUIState::ShowingKeyboard) HideAllPanels();
    for (const ButtonRule& rule : ButtonRules()) {
        const bool isThere = state == ChatUIState::Hidden            ? rule.hidden
                             : state == ChatUIState::ShowingKeyboard ? rule.keyboard
                                                                     : rule.conversations;
        Show(this->*rule.button, isThere);
    }
    if (state == ChatUIState::Hidden) OnScrollPending(false);
    OnStateChanged(former);
}

void ChatWidgetManager::RevertChatUIState() {
    if (textField_->IsKeyboardChangingVisibility()) return;
    if (!textField_->IsKeyboardVisible()) return UpdateUIState(ChatUIState::Hidden);
    textField_->HideKeyboard();
    UpdateUIState(ChatUIState::ShowingConversations);
}

void ChatWidgetManager::GoBack() {
    std::ranges::any_of(Panels(), &engine::SceneObject::IsActive) ? HideAllPanels() : RevertChatUIState();
}

void ChatWidgetManager::FullHideChat() {
    textField_->HideKeyboard();
    UpdateUIState(ChatUIState::Hidden);
}

void ChatWidgetManager::OnTouchEndedInputRootListener(const OnTouchEndedInputRoot& touch) {
    const auto began = std::exchange(touch_, {});
    if (!began || uiState_ == ChatUIState::Hidden) return;
    if ((touch.InputData.ScreenPos - *began).Length() < ScreenUtils::GetDragThreshold(TapReach))
        OnTapBeside(touch.InputData.TouchPos);
}

/// One thing at a time goes: the panel, the keyboard, the chat. A panel's own button rests for a while after it was
/// tapped, and isn't beside it.
void ChatWidgetManager::OnTapBeside(engine::Vec2 place) {
    for (const auto* const button : Object().GetAllInTree<ChatPanelButtonState>())
        if (Covers(button->Object(), place)) return;
    for (const engine::SceneObject* const panel : Panels())
        if (panel->IsActive()) return Covers(*panel, place) ? void() : HideAllPanels();
    if (!Covers(textField_->IsKeyboardVisible() ? *textBarContainer_ : Object(), place)) RevertChatUIState();
}

void ChatWidgetManager::OnKeyboardShow(bool isShown, float height) {
    KestrowPlugin::NativeLogger::MobileInput().Info()("WidgetManager - keyboard show {0} with height: {1}", isShown,
                                                      height);
    if (uiState_ != ChatUIState::Hidden || isShown)
        UpdateUIState(isShown ? ChatUIState::ShowingKeyboard : ChatUIState::ShowingConversations);
}

// What others say

void ChatWidgetManager::OnMessage(const ChatMessageItemPtr& item) {
    if (!ShouldShowMessage(*item)) return;
    Keep(item);
    if (item->IsSenderSelf())
        messageList_->ForceScrollToEndNextRefresh();
    else
        UpdateOldNotificationsSystem(1);
    Show(newMark_, true);
}

/// A colour was bought while the chat was open: the player speaks in it from now on.
void ChatWidgetManager::OnBenefitsChanged() {
    const auto isNewColor = [](const ServerObject& source) {
        const auto benefit = Core::Benefit::CreateOrEmpty(source);
        return benefit.IsChatColor() &&
               benefit.IdInventoryItem != ChatSettings::CurrentTextColorPreset().idInventoryItem;
    };
    if (std::ranges::any_of(GameClient::Get()->Player().UserVariables.Benefits, isNewColor))
        ChatSettings::LoadColorPresets();
}

void ChatWidgetManager::OnScrollPending(bool isPending) {
    if (!isPending) Show(newMark_, false);
    Show(scrollToLastButton_, isPending && uiState_ != ChatUIState::Hidden);
}

/// While nobody has said anything, the text field is there to begin with.
void ChatWidgetManager::ShowPreview() {
    if (!textBarMessage_) return;
    const int count = uiState_ == ChatUIState::Hidden && messageProvider_ ? messageProvider_->Count() : 0;
    const ChatMessageItemPtr newest = count > 0 ? (*messageProvider_)[count - 1] : nullptr;
    Show(textBarMessage_, newest != nullptr);
    Show(textField_, newest == nullptr);
    if (newest == std::exchange(preview_, newest) || !newest) return;
    textBarMessage_->ShowInTextField(newest, static_cast<RectTransform&>(textBarMessage_->Transform()).Size().x);
}

void ChatWidgetManager::UpdateOldNotificationsSystem(int count) {
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().ForceUpdateNotification(count);
}

// What the player says

void ChatWidgetManager::OnSubmit(ITextField& field) {
    const std::string text = FilterMessage(field.GetText());
    if (text.empty()) return;
    if (!ChatMessageManager::Current().FormatAndSendUserMessage(text, Receiver())) {
        unsent_ = text;
        return;
    }
    if (analytics_) analytics_->IncrementMessageCount();
}

/// Whoever has written them again has them once.
void ChatWidgetManager::TakeBackLostWords() {
    const std::string words = LostWords::Current().Take(Receiver()), draft = Draft();
    if (!words.empty() && !draft.starts_with(words)) textField_->SetText(words + (draft.empty() ? "" : " ") + draft);
}

void ChatWidgetManager::OnSticker(const std::string& pack, const std::string& url) {
    if (ChatStickerPanel::IsResting()) return;
    if (!ChatMessageManager::Current().FormatAndSendStickerMessage(pack, url, true, Receiver())) return;
    ChatStickerPanel::Rest();
    if (analytics_) analytics_->IncrementStickersCount();
    HideAllPanels();
}

void ChatWidgetManager::OnPhrase(const std::string& key) {
    if (!ChatMessageManager::Current().FormatAndSendInstantMessage(key, true, Receiver())) return;
    if (analytics_) analytics_->IncrementInstantChatCount();
    HideAllPanels();
}

// Panels: one at a time

void ChatWidgetManager::TogglePanel(const engine::Ref<engine::SceneObject>& panel) {
    const bool opens = panel && !panel->IsActive();
    HideAllPanels();
    if (!opens) return;
    textField_->HideKeyboard();
    panel->SetActive(true);
}

void ChatWidgetManager::HideAllPanels() {
    for (engine::SceneObject* const panel : Panels()) panel->SetActive(false);
}

void ChatWidgetManager::ShowWhichPanelIsOpen() const {
    const auto show = [](const engine::Ref<Button>& button, const engine::SceneObject* panel) {
        auto* const look = button && panel ? button->Get<ChatPanelButtonState>() : nullptr;
        if (look) look->Show(panel->IsActive());
    };
    show(stickersButton_, &stickerPanel_->Object());
    show(instantMessagesButton_, &instantMessagePanel_->Object());
    show(settingsButton_, settingsPanel_.Get());
    show(usersButton_, usersPanel_.Get());
}

std::vector<engine::SceneObject*> ChatWidgetManager::Panels() const {
    std::vector<engine::SceneObject*> panels{&stickerPanel_->Object(), &instantMessagePanel_->Object()};
    for (const auto& panel : {settingsPanel_, usersPanel_})
        if (panel) panels.push_back(panel.Get());
    return panels;
}

}  // namespace KestrowLib
