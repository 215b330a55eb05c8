#include "client/match/ui/boxes/chat_bubble.h"

#include <cmath>

#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation::Ui::Chat {
namespace {

constexpr float ComesIn = 0.18f, GoesIn = 0.12f;  ///< seconds

}  // namespace

void ChatBubble::Describe(ClassBuilder<ChatBubble>& type) {
    type.Base<Actor>()
        .Field("text", &ChatBubble::text_)
        .Field("image", &ChatBubble::image_)
        .Field("bubble", &ChatBubble::bubble_)
        .Field("tail", &ChatBubble::tail_);
}

void ChatBubble::OnAwake() {
    Actor::OnAwake();
    distance_ = std::abs(static_cast<engine::RectTransform&>(Transform()).AnchoredPosition().y);
    if (tail_) tailDistance_ = std::abs(tail_->AnchoredPosition().y);
}

void ChatBubble::Show(const std::string& text) {
    if (!text_) return;
    text_->SetText(text);
    StayForAWhile();
}

/// The picture needs an object that is on; it has no size until then. It comes too late when something else is said
/// meanwhile.
void ChatBubble::ShowImage(const std::string& address) {
    if (!image_) return;
    stay_.Cancel();
    stay_ = engine::CancellationSource();
    engine::KillTweensOf(bubble_->Transform());
    bubble_->Transform().SetLocalScale({0, 0, 1});
    bubble_->SetActive(true);
    const auto show = [this, wait = stay_.Token()](bool isThere) {
        if (wait.IsCancelled()) return;
        isThere ? void(StayForAWhile()) : bubble_->SetActive(false);
    };
    image_->SetSprite(address, {*this, show}, true);
}

engine::Task<> ChatBubble::StayForAWhile() {
    if (!seconds_)
        seconds_ = KestrowLib::Settings::DefaultGameServerSettings::Current().Configuration.Chat.ShownMessageTime;
    stay_.Cancel();
    stay_ = engine::CancellationSource();
    const engine::CancellationToken stay = stay_.Token();
    TurnToBoard();
    bubble_->SetActive(true);
    engine::KillTweensOf(bubble_->Transform());
    bubble_->Transform().SetLocalScale({0.3f, 0.3f, 1});
    engine::ScaleTo(bubble_->Transform(), {1, 1, 1}, ComesIn).SetEase(engine::Ease::OutBack);
    co_await engine::Delay(*seconds_, stay);
    Hide();
}

/// Its middle is that of the world.
void ChatBubble::TurnToBoard() {
    auto& place = static_cast<engine::RectTransform&>(Transform());
    const float way = Transform().Parent()->Position().y > 0 ? -1.f : 1.f;
    place.SetAnchoredPosition({place.AnchoredPosition().x, way * distance_});
    if (!tail_) return;
    tail_->SetAnchoredPosition({tail_->AnchoredPosition().x, -way * tailDistance_});
    tail_->SetLocalScale({tail_->LocalScale().x, way, 1});
}

void ChatBubble::Hide() {
    stay_.Cancel();
    if (!bubble_->IsActive()) return;
    engine::KillTweensOf(bubble_->Transform());
    engine::ScaleTo(bubble_->Transform(), {0, 0, 1}, GoesIn).OnComplete([bubble = bubble_] {
        if (bubble) bubble->SetActive(false);
    });
}

}  // namespace TandrelRudivirod::Presentation::Ui::Chat
