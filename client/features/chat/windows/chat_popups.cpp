#include "client/features/chat/windows/chat_popups.h"

#include <algorithm>

#include "client/features/chat/messages/message_manager.h"
#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {
namespace {

constexpr float HighestTalks = 950, AroundTalks = 88;

}  // namespace

void ChatPopup::Describe(engine::ClassBuilder<ChatPopup>& type) { type.Base<Popup>().Field("chat", &ChatPopup::chat_); }

void ChatPopup::OnStart() {
    Popup::OnStart();
    chat_->OnChatToggled.AddListener({*this, [this](bool isShown) {
                                          if (!isShown) Close();
                                      }});
}

bool ChatPopup::OnBackButtonPressed() {
    if (!IsOpening()) chat_->GoBack();
    return true;
}

void PopupRoomChat::OnStart() {
    ChatPopup::OnStart();
    chat_->OpenChatDirectly();
}

void PopupPrivateChat::Describe(engine::ClassBuilder<PopupPrivateChat>& type) {
    type.Base<ChatPopup>()
        .Field("conversations", &PopupPrivateChat::conversations_)
        .Field("list", &PopupPrivateChat::list_);
}

bool PopupPrivateChat::IsReading(std::int64_t partner) {
    const auto* const popup = FindPopup<PopupPrivateChat>();
    return popup && !popup->IsClosing() && popup->chat_->Receiver() == partner;
}

void PopupPrivateChat::OnStart() {
    ChatPopup::OnStart();
    IPopups::Current().Close("PopupMenuOptions");
    ChatMessageManager::Current().OnPlayerForgotten.AddListener<&PopupPrivateChat::OnPlayerForgotten>(this);
    list_->OnConversationSelected = {
        *this, [this](const ChatConversationItem& talk) { Read(talk.UserId, talk.UserNickName, talk.TimeStamp); }};
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
}

/// The card with the talks keeps within the screen.
void PopupPrivateChat::OnLateUpdate() {
    ChatPopup::OnLateUpdate();
    const engine::Camera* const camera = engine::Camera::Main();
    if (!camera || Transform().LocalScale().y <= 0) return;
    auto& card = static_cast<engine::RectTransform&>(conversations_->Transform());
    const float room = camera->WorldView().height / Transform().LocalScale().y - AroundTalks;
    const float height = std::min(HighestTalks, room);
    if (height != card.Size().y) card.SetSize({card.Size().x, height});
}

void PopupPrivateChat::ShowData(const engine::Table& data) {
    const std::int64_t partner = data["id"].ToInt64();
    const auto* const name = data["name"].If<std::string>();
    if (partner > 0) Read(partner, name ? *name : "", -1);
}

void PopupPrivateChat::Read(std::int64_t partner, const std::string& name, std::int64_t lastMessage) {
    conversations_->SetActive(false);
    chat_->Object().SetActive(true);
    static_cast<PrivateChatWidgetManager&>(*chat_).Begin(partner, name, lastMessage);
}

bool PopupPrivateChat::OnBackButtonPressed() {
    return chat_->Object().IsActive() ? ChatPopup::OnBackButtonPressed() : Popup::OnBackButtonPressed();
}

}  // namespace KestrowLib
