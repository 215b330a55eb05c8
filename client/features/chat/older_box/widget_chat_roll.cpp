// How the older chat moves: the line at the edge, and the window that rolls up and down.

#include <algorithm>

#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/older_box/widget_chat.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "engine/app/application.h"
#include "engine/scene/rect_transform.h"

namespace {

using namespace KestrowLib;

constexpr float RollTime = 0.35f;
/// How far a line comes up, and how far everything goes that leaves the screen.
constexpr float WayUp = 200, WayOut = 2000;
constexpr float DimOpacity = 0.7f;

double RealTime() { return engine::Application::Current().Clock().RealTime(); }
engine::RectTransform& RectOf(engine::Component& part) { return static_cast<engine::RectTransform&>(part.Transform()); }

}  // namespace

bool WidgetChat::IsUpdatingUI() const { return RealTime() < lastUITransitionTime_ + RollTime; }

void WidgetChat::OnUpdate() {
    Widget::OnUpdate();
    if (!Object().IsActive()) return;
    if (isUnrolled_ && unsent_.empty()) unsent_ = LostWords::Current().Take(ChatMessageManager::Everybody);
    if (!unsent_.empty() && textField_->GetText().empty()) textField_->SetText(std::exchange(unsent_, {}));
    Arrange();
    if (IsUpdatingUI()) return;
    if (std::exchange(requestedRoll_, false))  // first: in a busy room something new comes all the time
        ToggleFullChat();
    else if (std::exchange(hasNew_, false))
        ShowNewest();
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
    PlaceWindow();
}

void WidgetChat::PlaceWindow() {
    auto& window = RectOf(*window_);
    const float covered = std::max(0.f, free_.keyboard - free_.view.y);
    window.SetSizeDelta({std::min(0.f, FreeArea::WidestWindow - free_.view.width), -covered});
    window.SetAnchoredPosition({0, covered / 2});
}

/// Two that come at the same moment: only the second is seen at the edge.
void WidgetChat::ShowNewest() {
    lastUITransitionTime_ = RealTime();
    if (messages_->Count() == 0) return;
    if (!isUnrolled_) SendLineAway();
    currentMessage_ = (*messages_)[messages_->Count() - 1];
    if (!isUnrolled_) {
        const auto* const line = dynamic_cast<const LoggedChatMessage*>(currentMessage_.get());
        if (!line || !line->HideFlagNotification) CountUnread(unreadMessages_ + 1);
        ShowLine();
    }
    OnMessagesUpdated.InvokeSafe(*this);
}

void WidgetChat::SendLineAway() {
    if (!currentMessage_ || !line_->Object().IsActive()) return;
    leavingLine_->StopAllActions();
    leavingLine_->Object().SetActive(true);
    leavingLine_->Object().GetAllInTree<ChatMessagePooledElement>(true).front()->ShowInTextField(
        currentMessage_, RectOf(*line_).Size().x);
    leavingLine_->Transform().SetLocalPosition(line_->Transform().LocalPosition());
    const auto hide = [this](NodeAction&) { leavingLine_->DisableNode(); };
    leavingLine_->RunAction(NodeActionMoveTo::Create(RollTime, {WayOut, 0})->OnFinish({*this, hide}));
}

void WidgetChat::ShowLine() {
    if (!currentMessage_ || hideMiniChat_) return;
    line_->Object().SetActive(true);
    lineMessage_->ShowInTextField(currentMessage_, RectOf(*line_).Size().x);
    line_->StopAllActions();
    line_->Transform().SetLocalPosition({0, -WayUp});
    const auto hide = [this](NodeAction&) {
        line_->DisableNode();
        currentMessage_ = nullptr;
    };
    line_->RunAction(NodeActionSequence::Create({NodeActionMoveTo::Create(RollTime, {0, 0}),
                                                 NodeActionDelay::Create(ChatSettings::Configuration().LastLifetime),
                                                 NodeActionMoveTo::Create(RollTime, {WayOut, 0})})
                         ->OnFinish({*this, hide}));
}

void WidgetChat::ToggleFullChat() {
    lastUITransitionTime_ = RealTime();
    isUnrolled_ = !isUnrolled_;
    rollButton_->Object().SetActive(isUnrolled_ || !hideMiniChat_);
    line_->StopAllActions();
    line_->Object().SetActive(false);
    window_->StopAllActions();
    window_->Object().SetActive(true);
    PlaceWindow();
    const engine::Vec2 place = RectOf(*window_).LocalPosition().Xy();
    const engine::Vec2 below = place - engine::Vec2(0, RectOf(*window_).Size().y);
    if (isUnrolled_) {
        CountUnread(0);
        list_->ForceRefreshList();
        window_->Transform().SetLocalPosition(below);
    } else {
        ShowLine();
        textField_->HideKeyboard();
    }
    // The keyboard may have come or gone meanwhile.
    const auto onEnd = [this](NodeAction&) {
        if (!isUnrolled_) window_->DisableNode();
        PlaceWindow();
    };
    window_->RunAction(NodeActionMoveTo::Create(RollTime, isUnrolled_ ? place : below)->OnFinish({*this, onEnd}));
    dim_->StopAllActions();
    dim_->Object().SetActive(true);
    dim_->RunAction(NodeActionAlphaTo::Create(RollTime * (isUnrolled_ ? 0.5f : 0.2f), isUnrolled_ ? DimOpacity : 0)
                        ->OnFinish({*this, [this](NodeAction&) { dim_->Object().SetActive(isUnrolled_); }}));
    Get<ChatWidgetContainer>()->EnableInput(isUnrolled_);
    if (auto* const scene = CurrentScene::Get())
        isUnrolled_ ? scene->BaseScene().HideMiniGame() : scene->BaseScene().ShowMiniGame();
    OnMessagesUpdated.InvokeSafe(*this);
    OnChatToggled.InvokeSafe(isUnrolled_);
}

/// Also with the match that ends while the player writes.
void WidgetChat::OnDie() {
    if (isUnrolled_) KestrowLib::SceneMutexes::Current().MiniGame.Release();
    Widget::OnDie();
}

void WidgetChat::CountUnread(int unread) {
    unreadMessages_ = unread;
    badge_.SetCount(unread);
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().UpdateNotifications();
}
