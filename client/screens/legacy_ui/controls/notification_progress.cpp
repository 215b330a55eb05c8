/*
 * Tells the player about progress with a panel that slides in, fills its bar and slides out.
 * NotificationProgressManager queues the data and, from OnLateUpdate, clones the panel's template
 * into the current scene when nothing else is shown or in the way. Init then drives the panel
 * through one sequence of actions that ends in Leave, which destroys it and so frees the place for
 * the next. If a panel must go before it has updated its bar, its data returns to the front of the
 * queue. NotificationIcon stands apart: it animates a number.
 */
#include "client/screens/legacy_ui/controls/notification_progress.h"

#include <algorithm>

#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/input/input_root.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/screens/views/screen_queue.h"
#include "client/shell/neighbours/i_notice_place.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/data/json.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

// What the player gets

std::string NotificationProgressBenefitData::AmountText() const {
    // Items count by BenefitAmount, the rest by BenefitValue: an item with 3 gives "+3" and one
    // with 0 an empty text, while 1500 coins give "+1,500".
    if (IsItem()) return BenefitAmount >= 1 ? "+" + std::to_string(BenefitAmount) : "";
    if (BenefitDesc != Kind::PlayerStat) return "+" + ILocales::Current().CI().Format(BenefitValue, "#,##0.##");
    const auto* text = BenefitValue.If<std::string>();  // or what that would say
    // The stat comes as a table or as JSON text of one. {"levelUp": {"extraPrize": 2}} gives "+2";
    // text that can't be parsed, or a value without a levelUp table, ends as "+0".
    const engine::Value stat = text ? engine::ParseJson(*text).value_or(nullptr) : BenefitValue;
    const auto* table = stat.If<engine::Table>();
    const auto* levelUp = table ? (*table)["levelUp"].If<engine::Table>() : nullptr;
    return "+" + std::to_string(levelUp ? (*levelUp)["extraPrize"].ToInt64() : 0);
}

const char* NotificationProgressBenefitData::SpriteName() const {
    // The default would also catch items, but InitPrizes asks for a name only when the benefit is
    // none.
    switch (BenefitDesc) {
        case Kind::LobbyCoins:
            return "IconCurrencySoft";
        case Kind::LobbyCredits:
            return "IconCurrencyHard";
        case Kind::PlayerStat:
            return "IconHeartPoints";
        default:
            return "IconLevelStar";
    }
}

// The panel

/// In units of the world.
constexpr float PhoneWidth = 720;

void NotificationProgressWidget::Describe(engine::ClassBuilder<NotificationProgressWidget>& type) {
    using Self = NotificationProgressWidget;
    type.Base<Button>()
        .Field("timeAnimDown", &Self::timeAnimDown_)
        .Field("timeAnimStayDownBeforeUpdating", &Self::timeAnimStayDownBeforeUpdating_)
        .Field("timeAnimStayDownBeforeGoingUp", &Self::timeAnimStayDownBeforeGoingUp_)
        .Field("timeAnimUp", &Self::timeAnimUp_)
        .Field("timeBlinkComplete", &Self::timeBlinkComplete_)
        .Field("timeBeforeDestroy", &Self::timeBeforeDestroy_);
}

void NotificationProgressWidget::OnAwake() {
    Button::OnAwake();
    Object().GetOrAdd<FloatingContainer>();  // not every scene brings touches to widgets, and popups lie in front
    progressBar_ = GetChildWidget<ProgressBarMask>("ProgressBar");
    labelComplete_ = GetChildWidget<Node>("LabelComplete");
    if (const auto* const camera = engine::Camera::Main()) FindPlace(*camera);
    // Starts out of view, so that the first move in Init slides in from there. FindPlace must have
    // run before, as it sets both ends of the way and the scale.
    Transform().SetPosition({outside_, 0});
}

/// On a phone that lies the camera shows more of the world, and the panel is as large as on one that stands.
void NotificationProgressWidget::FindPlace(const engine::Camera& camera) {
    const engine::Rect view = camera.WorldView();
    const engine::Vec2 size = GetMaxBounds().size.Xy();
    // A view of 1280 x 576 gives 576 / 720 = 0.8; one that is taller than wide, or square, gives
    // 1.
    const float scale = view.width > view.height ? view.height / PhoneWidth : 1;
    if (const auto room = INoticePlace::Current().Room()) {
        // The smallest factor wins, so the panel fits the room both ways and never grows beyond
        // scale. A panel of 600 x 200 in a room of 300 x 150 gets min(1, 0.5, 0.75) = 0.5.
        const float fitting = std::min({scale, room->width / size.x, room->height / size.y});
        Transform().SetLocalScale({fitting, fitting, 1});
        // The position is the middle of the panel's upper edge, so half the scaled width keeps it
        // inside the room's right edge at rest and beyond the view's right edge while outside. For
        // 600 at 0.5 that is 150.
        const float half = size.x * fitting / 2;
        place_ = {room->Max().x - half, room->Max().y};
        outside_ = {view.Max().x + half, place_.y};
        return;
    }
    Transform().SetLocalScale({scale, scale, 1});
    const engine::Rect& free = engine::Application::Current().Get<engine::Screen>().SafeArea();
    // The safe area is in pixels of the screen and has to be turned into world units; only its
    // upper edge counts, as the panel is centred on the whole view.
    place_ = {view.Center().x, camera.ScreenToWorld(free.Max()).y};
    // One panel height further up: 200 at a scale of 0.8 makes 160 units.
    outside_ = place_ + engine::Vec2{0, size.y * scale};
}

void NotificationProgressWidget::OnStart() {
    Button::OnStart();
    if (labelComplete_) labelComplete_->Object().SetActive(false);
    if (progressBar_) progressBar_->OnProgressFull += {*this, [this](bool) { OnProgressFull(); }};
}

// Fills the children first, so the panel is complete when it comes into view. With the default
// times the bar is updated after 0.7 seconds and Leave follows after 3.7.
void NotificationProgressWidget::Init(NotificationProgressData data) {
    data_ = std::move(data);
    InitNotification();
    InitPrizes();
    RunAction(NodeActionSequence::Create({
        NodeActionMoveTo::Create(timeAnimDown_, place_, true),
        NodeActionDelay::Create(timeAnimStayDownBeforeUpdating_),
        NodeActionInvoke::Create({*this, [this] { UpdateNotification(); }}),
        NodeActionDelay::Create(timeAnimStayDownBeforeGoingUp_),
        NodeActionInvoke::Create({*this, [this] { Leave(); }}),
    }));
}

void NotificationProgressWidget::Leave() {
    // Both the sequence in Init and the manager may call this; the flag lets the first one
    // through, so the way out isn't started again.
    if (std::exchange(isLeaving_, true)) return;
    // When the manager sends the panel away early, the rest of Init's sequence must not run on: it
    // would move the panel back in or report progress on the way out.
    StopAllActions();
    RunAction(NodeActionSequence::Create({
        NodeActionMoveTo::Create(timeAnimUp_, outside_, true),
        NodeActionDelay::Create(timeBeforeDestroy_),
        NodeActionInvoke::Create({*this, [this] { Object().Destroy(); }}),
    }));
}

void NotificationProgressWidget::InitNotification() {
    if (auto* title = GetChildLabel("LabelTitle")) title->SetText(data_.Title);
    if (auto* logo = GetChildSceneObject("SpriteNotificationLogo"); logo && !data_.LogoPath.empty())
        DownloadImage(data_.LogoPath, logo);
    // The bar starts from the old progress, so that UpdateNotification has a way to animate.
    if (progressBar_) progressBar_->Init(data_.TotalElements, data_.ProgressBefore);
}

void NotificationProgressWidget::InitPrizes() {
    engine::SceneObject* prize = GetChildSceneObject("Prize");
    if (!prize) return;
    prize->SetActive(data_.Benefit.has_value());
    if (!data_.Benefit) return;
    const NotificationProgressBenefitData& benefit = *data_.Benefit;
    if (auto* label = GetChildLabel("LabelCurrencyPrize", prize)) label->SetText(benefit.AmountText());
    auto* currency = GetChildSprite("SpriteCurrencyPrize", prize);
    auto* picture = GetChildSceneObject("SpriteRemotePrize", prize);
    // Exactly one of the two pictures is on: items show a downloaded one, currencies a sprite from
    // the assets.
    if (currency) currency->Object().SetActive(!benefit.IsItem());
    if (picture) picture->SetActive(benefit.IsItem());
    if (benefit.IsItem() && picture)
        DownloadImage(benefit.BenefitPath, picture);
    else if (!benefit.IsItem() && currency)
        currency->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(benefit.SpriteName()));
    // Comes last because the text and the children switched on or off above change what there is
    // to arrange.
    if (auto* layout = prize->Get<GridLayout>()) layout->Layout();
}

void NotificationProgressWidget::UpdateNotification() {
    // From here on the news counts as told, and MakeRoom no longer puts it back into the queue.
    hasTold_ = true;
    if (progressBar_) progressBar_->UpdateProgress(data_.ProgressAfter, true);
    data_.OnUpdatedProgress(data_.Uid);
}

void NotificationProgressWidget::OnProgressFull() {
    constexpr float MaxOpacity = 0.5f;
    if (!labelComplete_) return;
    labelComplete_->Object().SetActive(true);
    labelComplete_->RunAction(NodeActionBlink::Create(timeBlinkComplete_, MaxOpacity));
}

void NotificationProgressManager::Describe(engine::ClassBuilder<NotificationProgressManager>& type) {
    type.Base<PersistentSingleton>();
}

// A panel on its way out still counts, until its object is destroyed.
float NotificationProgressManager::TakenHeight() const {
    auto* const panel = shown_ ? shown_->Get<NotificationProgressWidget>() : nullptr;
    return panel ? panel->GetMaxBounds().size.y : 0;
}

// News with the Uid of one that waits replaces it in its place in the queue but keeps the older
// start: 3 to 5 followed by 5 to 7 is shown as 3 to 7. Without a Uid nothing is merged. A panel
// already on the screen isn't looked at, so news for it waits as an entry of its own.
void NotificationProgressManager::AddNotification(NotificationProgressData notification) {
    const auto waiting = notification.Uid.empty()
                             ? queue_.end()
                             : std::ranges::find(queue_, notification.Uid, &NotificationProgressData::Uid);
    if (waiting == queue_.end()) return queue_.push_back(std::move(notification));
    notification.ProgressBefore = waiting->ProgressBefore;
    *waiting = std::move(notification);
}

void NotificationProgressManager::Withdraw(const std::string& uid) {
    // Takes out what waits; a panel already shown runs to its end.
    std::erase_if(queue_, [&](const auto& waiting) { return waiting.Uid == uid; });
}

/// By a screen in front, or by short news where there is room for one notice only.
bool NotificationProgressManager::IsPlaceTaken() {
    const auto* const toasts = ToastManager::Instance();
    return Kestrow::SDK::Views::IsSceneCovered() ||
           (toasts && toasts->IsShowing() && INoticePlace::Current().Room().has_value());
}

// Needs a panel in shown_, which the caller checks. It is called on every late update while the
// place is taken, and the test for IsLeaving keeps the same data from being queued again each
// time.
void NotificationProgressManager::MakeRoom() {
    auto* const panel = shown_->Get<NotificationProgressWidget>();
    if (!panel || panel->IsLeaving()) return;
    if (!panel->HasTold()) queue_.push_front(panel->Data());
    panel->Leave();
}

void NotificationProgressManager::OnLateUpdate() {
    using Kestrow::SDK::Scenes::SceneType;
    PersistentSingleton::OnLateUpdate();
    if (!shown_ && queue_.empty()) return;
    const bool isTaken = IsPlaceTaken();
    if (shown_ && isTaken) MakeRoom();
    // After MakeRoom the old panel is still sliding out, and shown_ holds it until it is
    // destroyed; so two panels never overlap, and the queue waits.
    if (shown_ || isTaken || !(CurrentScene::Is(SceneType::Lobby) || CurrentScene::Is(SceneType::Game))) return;
    NotificationProgressData next = std::move(queue_.front());
    queue_.pop_front();
    // Already off the queue at this point, so an entry without a template is dropped and can't
    // block those behind it.
    if (!next.Template) return;
    // The clone hangs below the scene's host, not below this singleton, which persists from scene
    // to scene.
    auto& panel = engine::Application::Current().Scenes().Clone(*next.Template, &CurrentScene::Get()->Host().Object());
    shown_ = &panel;
    if (auto* widget = panel.Get<NotificationProgressWidget>()) widget->Init(std::move(next));
}

// The number

void NotificationIcon::Describe(engine::ClassBuilder<NotificationIcon>& type) {
    type.Base<Node>().Field("animScale", &NotificationIcon::animScale_);
}

// Since count_ starts at -1, a first call with 0 also passes the test below and writes the text.
// The same number again does nothing, so callers may set it as often as they like.
void NotificationIcon::SetCount(int count) {
    constexpr float Seconds = 0.25f;
    if (count == count_) return;
    const auto full = [this](float seconds) {
        return NodeActionScaleTo::Create(seconds, animScale_)->SetInterpolator(Interpolator::BounceOutInst);
    };
    // A change during the last animation starts afresh, instead of two actions scaling the icon at
    // once.
    StopAllActions();
    // From 0 it grows out of nothing in 0.25 seconds. Any other change shrinks it to half of
    // animScale_, 0.25 by default, in the first 0.125 seconds and bounces it back to 0.5 in the
    // rest.
    if (count_ == 0) {
        Transform().SetLocalScale({0, 0, 1});
        RunAction(full(Seconds));
    } else {
        RunAction(
            NodeActionSequence::Create({NodeActionScaleTo::Create(Seconds / 2, animScale_ / 2), full(Seconds / 2)}));
    }
    count_ = count;
    if (auto* label = GetChildLabel("LabelCount")) label->SetText(std::to_string(count));
}

}  // namespace KestrowLib
