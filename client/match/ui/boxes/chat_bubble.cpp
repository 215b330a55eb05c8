#include "client/match/ui/boxes/chat_bubble.h"

#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation::Ui::Chat {

void ChatBubble::Describe(ClassBuilder<ChatBubble>& type) {
    type.Base<Actor>()
        .Field("text", &ChatBubble::text_)
        .Field("image", &ChatBubble::image_)
        .Field("bubble", &ChatBubble::bubble_);
}

engine::Task<> ChatBubble::Show(const std::string& text) {
    if (text_) text_->SetText(text);
    return StayForAWhile();
}

engine::Task<> ChatBubble::ShowImage(const std::string& address) {
    if (image_) image_->SetSprite(address);
    return StayForAWhile();
}

engine::Task<> ChatBubble::StayForAWhile() {
    stay_ = engine::CancellationSource();
    const engine::CancellationToken stay = stay_.Token();
    const float seconds =
        KestrowLib::Settings::DefaultGameServerSettings::Current().Configuration.Chat.ShownMessageTime;
    bubble_->SetActive(true);
    engine::KillTweensOf(bubble_->Transform());
    bubble_->Transform().SetLocalScale({0.5f, 0.5f, 1});
    engine::ScaleTo(bubble_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
    co_await engine::Delay(seconds, stay);
    Hide();
}

void ChatBubble::Hide() {
    stay_.Cancel();
    bubble_->SetActive(false);
}

}  // namespace TandrelRudivirod::Presentation::Ui::Chat
