#include "client/features/older_table/timer_mecha.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/extensions/ranges.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

namespace {

constexpr int IdleSeconds = 30;
/// So much of the figure lies on the bar.
constexpr float FigureOverlap = 0.4f;

/// By place at the table; any other one is as the local player's.
struct Side {
    engine::Vec3 rotation, label;
};
constexpr Side Sides[] = {{{0, 0, 0}, {0, -3, 0}},
                          {{0, 180, 270}, {3, 0.5f, 0}},
                          {{0, 180, 180}, {0, 3, 0}},
                          {{-180, -180, 90}, {3, 0.5f, 0}}};
constexpr Side Elsewhere{};

const Side& SideOf(int tablePosition) {
    return Extensions::MiscExt::InRange(Sides, tablePosition) ? Sides[tablePosition] : Elsewhere;
}

float WidthOf(const engine::SceneObject& object) {
    const auto* const drawn = object.Get<engine::Renderer>();
    return drawn ? drawn->LocalBounds().width * object.Transform().LocalScale().x : 0;
}

}  // namespace

void TimerMecha::Describe(engine::ClassBuilder<TimerMecha>& type) {
    type.Base<Node>()
        .Field("timerPositions", &TimerMecha::timerPositions_)
        .Field("mecha", &TimerMecha::mecha_)
        .Field("timerLabel", &TimerMecha::timerLabel_)
        .Field("timer", &TimerMecha::timer_)
        .Field("animatedMecha", &TimerMecha::animatedMecha_);
}

engine::Rotation TimerMecha::GetTimerRotation(int tablePosition) {
    return engine::Rotation::FromEuler(SideOf(tablePosition).rotation);
}
engine::Vec3 TimerMecha::GetTimerLabelOffset(int tablePosition) { return SideOf(tablePosition).label; }

void TimerMecha::OnAwake() {
    Node::OnAwake();
    FindParts();
    if (mecha_) originalXScale_ = mecha_->Transform().LocalScale().x;
}

void TimerMecha::FindParts() {
    if (!mecha_) mecha_ = GetChildSprite("Mecha");
    if (!timerLabel_) timerLabel_ = GetChildLabel("TimerLabel");
    if (!timer_) timer_ = GetChildSceneObject("TimerMecha");
    if (!timer_) timer_ = &Object();
    if (!animatedMecha_) animatedMecha_ = GetChildSceneObject("AnimatedMecha");
}

void TimerMecha::OnStart() {
    Node::OnStart();
    UpdateHandlers::RegisterUpdateCallback(*this);
    PlaceFigure();
    if (!timerActive_) Show(false);
}

void TimerMecha::Show(bool show) {
    SetActive(mecha_, show);
    SetActive(animatedMecha_, show);
    SetActive(timer_, show);
}

void TimerMecha::StartCountdown(float turnDuration, int tablePosition) {
    turnDuration_ = mechaSeconds_ = turnDuration;
    remainingSeconds_ = int(std::nearbyint(turnDuration));
    counterTime_ = 0;
    timerActive_ = true;
    ShowSeconds();
    Show(true);
    PlaceAt(tablePosition);
}

void TimerMecha::PlaceAt(int tablePosition) {
    if (Extensions::MiscExt::InRange(timerPositions_, tablePosition))
        if (const auto& place = timerPositions_[std::size_t(tablePosition)]) {
            const float depth = timer_->Transform().Position().z;
            timer_->SetParent(&place->Object());
            timer_->Transform().SetLocalPosition({0, 0, depth});
        }
    timer_->Transform().SetWorldRotation(GetTimerRotation(tablePosition));
    if (!timerLabel_) return;
    timerLabel_->Transform().SetWorldRotation({});
    timerLabel_->Transform().SetLocalPosition(GetTimerLabelOffset(tablePosition));
}

void TimerMecha::OnUpdate() {
    Node::OnUpdate();
    if (!timerActive_ || remainingSeconds_ <= 0) return;
    const float delta = engine::Application::Current().Clock().Delta();
    counterTime_ += delta;
    mechaSeconds_ -= delta;
    if (counterTime_ >= 1) {
        --remainingSeconds_;
        --counterTime_;
        ShowSeconds();
    }
    if (remainingSeconds_ < 1) {
        SetActive(mecha_, false);
        SetActive(animatedMecha_, false);
    } else if (mecha_) {
        mecha_->Transform().SetLocalScale({std::max(mechaSeconds_, 0.f) * originalXScale_ / turnDuration_, 1, 1});
        PlaceFigure();
    }
}

void TimerMecha::StopCountdown() {
    FindParts();
    timerActive_ = false;
    remainingSeconds_ = IdleSeconds;
    counterTime_ = 0;
    if (mecha_) mecha_->Transform().SetLocalScale({originalXScale_, 1, 1});
    Show(false);
}

void TimerMecha::ShowSeconds() {
    if (timerLabel_) timerLabel_->SetText(std::to_string(remainingSeconds_));
}

/// At the bar's tip.
void TimerMecha::PlaceFigure() {
    if (mecha_ && animatedMecha_)
        animatedMecha_->Transform().SetLocalPosition(
            {WidthOf(mecha_->Object()) - FigureOverlap * WidthOf(*animatedMecha_), 0, 0});
}

}  // namespace KestrowLib
