#include "client/features/tutorial/tutorial_view.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/render/sorting_layers.h"

namespace Kestrow::SDK::Tutorial {
namespace {

using engine::Rect;
using engine::Vec2;
using KestrowLib::KWLog;

// Canvas units, from the guide's feet.
constexpr float GuideHalf = 84, GuideHeight = 196;
constexpr Vec2 BubbleBeside{94, 110};  ///< its near lower corner
constexpr float Margin = 16;           ///< to the edges of the screen
constexpr float OntoTarget = 6;        ///< whoever stands on a button touches it

// Seconds. It glides in, taps, draws back and waits.
constexpr float GlideTime = 0.3f, DownTime = 0.12f, BackTime = 0.2f, PauseTime = 0.9f;
constexpr Vec2 HandWay{34, -34};
constexpr float HandSize = 150;

/// Seconds that the dark waits: for the quest to move on, and then for what the next step points at.
constexpr float WaitForQuest = 0.15f, WaitForTarget = 0.8f;
constexpr float FadeTime = 0.18f;
/// A finger touches the thing, and not the air at its corner.
constexpr float Inside = 0.62f;

Vec2 PointOf(const Rect& area, Anchor anchor, float reach) {
    const AnchorSide side(anchor);
    return area.Center() + Vec2{side.x * area.width / 2 * reach, side.y * area.height / 2 * reach};
}

bool IsRightToLeft() { return KestrowLib::ILocales::Current().CI().IsRightToLeft(); }

}  // namespace

void TutorialView::Describe(ClassBuilder<TutorialView>& type) {
    type.Base<Actor>()
        .Field("dark", &TutorialView::dark_)
        .Field("front", &TutorialView::front_)
        .Field("dim", &TutorialView::dim_)
        .Field("room", &TutorialView::room_)
        .Field("guide", &TutorialView::guide_)
        .Field("bubble", &TutorialView::bubble_)
        .Field("tail", &TutorialView::tail_)
        .Field("title", &TutorialView::title_)
        .Field("line", &TutorialView::line_)
        .Field("hand", &TutorialView::hand_)
        .Field("handUp", &TutorialView::handUp_)
        .Field("handDown", &TutorialView::handDown_)
        .Field("arrow", &TutorialView::arrow_)
        .Field("screenDivisions", &TutorialView::screenDivisions_);
}

void TutorialView::OnAwake() {
    Actor::OnAwake();
    dimAlpha_ = dim_->Alpha();
    Clear();
    engine::Application::Current().Get<engine::TouchSystem>().SetGate(
        engine::TouchSystem::Gate::Of<&TutorialView::LetsThrough>(this));
}

void TutorialView::StandBefore(const SceneObject* target) {
    const auto* const canvas = target ? target->GetInAncestors<engine::Canvas>() : nullptr;
    const char* const usual = "Overlay Tutorial";
    using engine::SortingLayers;
    const bool isAbove = canvas && SortingLayers::IndexOf(canvas->SortingLayer()) > SortingLayers::IndexOf(usual);
    for (const auto& [part, order] : {std::pair(dark_, DarkOrder), std::pair(front_, GuideOrder)}) {
        part->SetSortingLayer(isAbove ? canvas->SortingLayer() : usual);
        part->SetSortingOrder(order);
    }
}

void TutorialView::Darken(bool isDark) {
    darkTime_ = 0;
    if (!isDark && !dim_->Object().IsActive()) return;
    engine::KillTweensOf(*dim_);
    if (isDark && !dim_->Object().IsActive()) dim_->SetAlpha(0);
    dim_->Object().SetActive(true);
    engine::FadeTo(*dim_, isDark ? dimAlpha_ : 0, FadeTime).OnComplete([dim = dim_, isDark] {
        if (dim) dim->Object().SetActive(isDark);
    });
}

void TutorialView::EndStep() {
    const bool isDark = dim_->Object().IsActive();
    CutHole(nullptr);
    for (const auto& part : {guide_, hand_, arrow_}) part->Object().SetActive(false);
    about_ = tapped_ = pointedAt_ = nullptr;
    if (isDark) darkTime_ = WaitForQuest;
}

void TutorialView::AwaitStep() {
    if (darkTime_ > 0) darkTime_ = WaitForTarget;
}

void TutorialView::Clear() {
    EndStep();
    darkTime_ = 0;
    engine::KillTweensOf(*dim_);
    dim_->Object().SetActive(false);
}

void TutorialView::LateFrame() {
    const float passed = engine::Application::Current().Clock().Delta();
    blockedTime_ = std::max(0.f, blockedTime_ - passed);
    if (darkTime_ > 0 && (darkTime_ -= passed) <= 0) Darken(false);
    if (guide_->Object().IsActive()) PlaceGuide();
    if (hand_->Object().IsActive()) PlaceHand();
    if (arrow_->Object().IsActive()) PlaceArrow();
}

std::optional<Rect> TutorialView::AreaOf(const Target& target) const {
    const auto area = target ? target->Area() : std::nullopt;
    if (!area) return {};
    const auto toRoom = [this](Vec2 world) { return room_->InverseTransformPoint({world.x, world.y, 0}).Xy(); };
    return Rect::FromMinMax(toRoom(area->Min()), toRoom(area->Max()));
}

// The guide

void TutorialView::Say(const TutorialAction& words, Target about) {
    static constexpr std::string_view Known[] = {"", "left_right", "right_left", "bottom_top"};
    if (std::ranges::find(Known, words.Prefab) == std::end(Known))
        return KWLog::W(KestrowLib::CommonLogCategories::Tutorial)("Wrong prefab name for TextTutorialAction {0}",
                                                                   words.Prefab);
    words_ = words;
    about_ = std::move(about);
    engine::ValueList parameters;
    for (const auto& [name, value] : words.Parameters) parameters.push_back(value);
    const std::string text = KestrowLib::ILocales::Current().Get(words.Text, parameters);
    const std::size_t end = text.find('\n');
    title_->SetPlainText(text.substr(0, end));
    line_->SetPlainText(end == std::string::npos ? "" : text.substr(end + 1));
    guide_->Object().SetActive(true);
    PlaceGuide();
}

Rect TutorialView::TakenBy(const GuidePlace& place) {
    constexpr Vec2 Bubble{344, 150};
    const float reach = BubbleBeside.x + Bubble.x;
    const Vec2 min = place.stand == Stand::LeftRight   ? Vec2{-GuideHalf, 0}
                     : place.stand == Stand::RightLeft ? Vec2{-reach, 0}
                                                       : Vec2{-Bubble.x / 2, 0};
    const Vec2 size = place.stand == Stand::BottomTop ? Vec2{Bubble.x, GuideHeight + 24 + Bubble.y}
                                                      : Vec2{reach + GuideHalf, BubbleBeside.y + Bubble.y};
    return {place.feet.x + min.x, place.feet.y + min.y, size.x, size.y};
}

TutorialView::GuidePlace TutorialView::Fit(GuidePlace place) const {
    const Rect room = Room(), taken = TakenBy(place);
    const Vec2 least = room.Min() + Vec2{Margin, Margin}, most = room.Max() - Vec2{Margin, Margin} - taken.Size();
    place.feet.x += std::clamp(taken.x, least.x, std::max(least.x, most.x)) - taken.x;
    place.feet.y += std::clamp(taken.y, least.y, std::max(least.y, most.y)) - taken.y;
    return place;
}

TutorialView::GuidePlace TutorialView::StandAt(Anchor anchor, Stand stand) const {
    const Rect taken = TakenBy({{}, stand});
    return Fit({Cells().Place(taken.Size(), anchor).Min() - taken.Min(), stand});
}

/// Where the data says; else beside what it is about.
TutorialView::GuidePlace TutorialView::FindPlace() const {
    const Stand told = StandOf(words_.Prefab);
    const Stand stand = IsRightToLeft() ? Mirror(told) : told;
    if (words_.Offset != -1) return Fit({{StandAt(Anchor::MiddleCenter, stand).feet.x, float(words_.Offset)}, stand});
    const auto anchor = words_.Place();
    if (anchor || !words_.Prefab.empty()) return StandAt(anchor.value_or(Anchor::LowerLeft), stand);
    const auto about = AreaOf(about_);
    return about ? FindPlaceBeside(*about) : StandAt(Anchor::MiddleCenter, stand);
}

/// On a button, if there is room above it; else in the part of the screen in which the target is not.
TutorialView::GuidePlace TutorialView::FindPlaceBeside(const Rect& target) const {
    const bool isMirrored = IsRightToLeft();
    // The hand lies below what it taps.
    const Vec2 handWay = hand_->Object().IsActive() ? Vec2{HandSize - 30, HandSize - 30} : Vec2();
    const Rect needed{target.x, target.y - handWay.y, target.width + handWay.x,
                      target.height + handWay.y - 2 * OntoTarget};
    const auto isFree = [&](const GuidePlace& place) { return !TakenBy(place).Overlaps(needed); };
    if (about_->Find()->Transform().AsRect()) {
        const float fromSide = std::max(GuideHalf, target.width * 0.24f);
        const float x = isMirrored ? target.Max().x - fromSide : target.x + fromSide;
        const Stand stand = isMirrored ? Stand::RightLeft : Stand::LeftRight;
        const GuidePlace onIt = Fit({{x, target.Max().y - OntoTarget}, stand});
        if (isFree(onIt)) return onIt;
    }
    const auto corners = Cells().FindCorners(target, isMirrored);
    for (const auto& [stand, anchor] : corners)
        if (const GuidePlace place = StandAt(anchor, stand); isFree(place)) return place;
    return StandAt(corners.front().anchor, corners.front().stand);
}

void TutorialView::PlaceGuide() {
    const auto [feet, stand] = FindPlace();
    guide_->SetLocalPosition({feet.x, feet.y, 0});
    const Vec2 half = bubble_->Size() * 0.5f;
    const float side = stand == Stand::RightLeft ? -1.f : 1.f;
    const bool isAbove = stand == Stand::BottomTop;
    bubble_->SetLocalPosition(isAbove ? engine::Vec3{0, GuideHeight + 24 + half.y, 0}
                                      : engine::Vec3{side * (BubbleBeside.x + half.x), BubbleBeside.y + half.y, 0});
    tail_->SetLocalPosition(isAbove ? engine::Vec3{0, -half.y, 0} : engine::Vec3{-side * half.x, -half.y + 36, 0});
}

// The hand

void TutorialView::Tap(const TutorialAction& tap, Target target) {
    tap_ = tap;
    tapped_ = std::move(target);
    handTime_ = 0;
    hand_->Object().SetActive(true);
    PlaceHand();
}

void TutorialView::TapNow() { handTime_ = GlideTime; }

void TutorialView::PlaceHand() {
    const auto area = AreaOf(tapped_);
    if (!area) return;
    const Anchor anchor = tap_.Place().value_or(Anchor::LowerLeft);
    Vec2 tip = tap_.UseExtents ? PointOf(*area, anchor, Inside) : area->Center();

    using Turn = std::pair<std::string_view, float>;
    static constexpr Turn Turns[] = {{"north", 0}, {"south", 130}, {"west", 70}, {"east", 295}};
    const auto turn = std::ranges::find(Turns, std::string_view(tap_.HandOrientation), &Turn::first);
    const bool isTold = turn != std::end(Turns);
    // At the lower edge it comes from the side.
    const bool isLow = !isTold && tip.y - HandSize < Room().y;
    const float rightmost = Room().Max().x - HandSize;
    if (!isTold && tip.x > rightmost) tip.x = std::max(rightmost, std::min(tip.x, area->Center().x));
    // At the right edge it comes from the left.
    const float side = tap_.HandOrientation == "east" || (!isTold && tip.x > rightmost) ? -1.f : 1.f;
    hand_->SetLocalRotation(engine::Rotation::AroundZ(isTold ? turn->second : isLow ? 48 * side : 0));
    hand_->SetLocalScale({side, 1, 1});

    handTime_ += engine::Application::Current().Clock().Delta();
    const float cycle = GlideTime + DownTime + BackTime + PauseTime;
    handTime_ = std::fmod(handTime_, cycle);
    const float back = handTime_ - GlideTime - DownTime;
    const float away = handTime_ < GlideTime ? 1 - handTime_ / GlideTime : std::clamp(back / BackTime, 0.f, 1.f);
    const bool isDown = handTime_ >= GlideTime && back < 0;
    handUp_->SetActive(!isDown);
    handDown_->SetActive(isDown);
    const engine::Vec3 way = hand_->LocalRotation() * engine::Vec3{HandWay.x * side, HandWay.y, 0} * (away * away);
    hand_->SetLocalPosition(engine::Vec3{tip.x, tip.y, 0} + way);
}

// The arrow

void TutorialView::PointArrow(const TutorialAction& arrow, Target target) {
    pointer_ = arrow;
    pointedAt_ = std::move(target);
    arrow_->Object().SetActive(AreaOf(pointedAt_).has_value());
    PlaceArrow();
}

/// Outside of the object, with its tip towards it.
void TutorialView::PlaceArrow() {
    const auto area = AreaOf(pointedAt_);
    if (!area) return;
    const Anchor anchor = pointer_.Place().value_or(Anchor::LowerLeft);
    const AnchorSide side(anchor);
    const Vec2 half = arrow_->Size() * 0.5f;
    const Vec2 place = PointOf(*area, anchor, 1) + Vec2{side.x * half.x, side.y * half.y};
    // The picture points up. In the middle there is no way to come from: it points down at it.
    static constexpr float Angles[] = {-45, 0, 45, 270, 180, 90, 225, 180, 135};
    arrow_->SetLocalPosition({place.x, place.y, 0});
    arrow_->SetLocalRotation(engine::Rotation::AroundZ(Angles[std::size_t(anchor)]));
}

}  // namespace Kestrow::SDK::Tutorial
