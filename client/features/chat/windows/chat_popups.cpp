#include "client/features/chat/windows/chat_popups.h"

#include "client/features/chat/messages/message_manager.h"

namespace KestrowLib {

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

void PopupPrivateChat::OnStart() {
    ChatPopup::OnStart();
    ChatMessageManager::Current().OnPlayerForgotten.AddListener<&PopupPrivateChat::OnPlayerForgotten>(this);
    list_->OnConversationSelected = {
        *this, [this](const ChatConversationItem& talk) { Read(talk.UserId, talk.UserNickName, talk.TimeStamp); }};
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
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
