#include "client/features/chat/match/chat_buttons.h"

#include "client/features/chat/match/instant_chat_popup.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation::Ui::Chat {
namespace {

constexpr float HideShowSeconds = 0.2f;

}  // namespace

void ChatButtons::Describe(ClassBuilder<ChatButtons>& type) {
    type.Base<Actor>()
        .Field("instantChatSelector", &ChatButtons::instantChatSelector_)
        .Field("dicePanel", &ChatButtons::dicePanel_)
        .Field("button", &ChatButtons::button_)
        .Field("instantChatButtonIcon", &ChatButtons::instantChatButtonIcon_)
        .Field("closeIcon", &ChatButtons::closeIcon_);
}

void ChatButtons::OnStart() {
    Actor::OnStart();
    originalIcon_ = instantChatButtonIcon_->Sprite();
    button_->OnClick.AddListener<&ChatButtons::OpenInstantChat>(this);
}

void ChatButtons::OpenInstantChat() {
    if (instantChatSelector_->IsShown()) return instantChatSelector_->Close();
    instantChatSelector_->Initialize();
    instantChatSelector_->Show(true, true);
}

void ChatButtons::ShowInstantChatButton(bool isShown) {
    instantChatButtonIcon_->SetSprite(isShown ? originalIcon_ : closeIcon_);
    if (!dicePanel_) return;
    engine::KillTweensOf(*dicePanel_);
    engine::ScaleTo(*dicePanel_, {isShown ? 1.f : 0.f, 1, 1}, HideShowSeconds);
}

}  // namespace TandrelRudivirod::Presentation::Ui::Chat
