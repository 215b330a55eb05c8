/*
 * Moves a rectangle between its ordinary place and others that data gives for certain screens,
 * scales one to fit its surroundings, and fades a group in. A place holds the values that aren't
 * in use: going there swaps them with those of the rectangle, and going back swaps them again. For
 * this to work, at most one place of an object may be in use at a time, which Frame sees to.
 * FittedScale has the later pass order, so it measures rectangles that have already moved.
 */
#include "client/screens/views/kit/other_place.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

using engine::RectTransform;

namespace {

constexpr float FadeSeconds = 0.12f;

// A square screen counts as standing.
bool IsScreenLying() { return engine::Application::Current().Get<engine::Screen>().Aspect() > 1; }

}  // namespace

void OtherPlace::Describe(ClassBuilder<OtherPlace>& type) {
    type.Base<Actor>()
        .Field("anchorMin", &OtherPlace::anchorMin_)
        .Field("anchorMax", &OtherPlace::anchorMax_)
        .Field("position", &OtherPlace::position_)
        .Field("size", &OtherPlace::size_)
        .Field("scale", &OtherPlace::scale_);
}

float OtherPlace::WidthAround() const {
    const SceneObject* const parent = Object().Parent();
    const auto* const around = parent ? parent->Transform().AsRect() : nullptr;
    // Without a rectangle around it, any least width is met, and no width is narrow.
    return around ? around->Size().x : std::numeric_limits<float>::infinity();
}

float OtherPlace::LeastWidthThere() const {
    const auto* const own = Transform().AsRect();
    // While this place is in use, its values are in the rectangle and the members hold the
    // ordinary ones. Reading the members then would measure the wrong place, and Holds could
    // change its answer just because of the move.
    if (isThere_ && own) return own->AnchorMin().x == own->AnchorMax().x ? own->SizeDelta().x : 0;
    // Where the anchors differ in x, the width follows the surroundings, so no least width is
    // asked for.
    return anchorMin_.x == anchorMax_.x ? size_.x : 0;
}

/// From one of these places to another one the way leads over the ordinary one.
void OtherPlace::Frame() {
    if (isThere_ == Holds()) return;
    // Brings back whichever place is in use, be it this one or another. Swapping straight from one
    // to the next would store the values of the other place as the ordinary ones. It also means
    // that two places that both hold would push each other out in every frame.
    for (OtherPlace* const other : Object().GetAll<OtherPlace>())
        if (other->isThere_) other->ChangePlaces();
    if (Holds()) ChangePlaces();
}

// Its own inverse: with a stored size of 672 by 116 and a rectangle of 400 by 80, one call swaps
// the two and a second one restores them.
void OtherPlace::ChangePlaces() {
    isThere_ = !isThere_;
    auto& rectangle = Object().MakeTransform<RectTransform>();
    const engine::Vec2 anchorMin = std::exchange(anchorMin_, rectangle.AnchorMin());
    const engine::Vec2 anchorMax = std::exchange(anchorMax_, rectangle.AnchorMax());
    const engine::Vec2 position = std::exchange(position_, rectangle.AnchoredPosition());
    const engine::Vec2 size = std::exchange(size_, rectangle.SizeDelta());
    rectangle.SetAnchorMin(anchorMin);
    rectangle.SetAnchorMax(anchorMax);
    rectangle.SetAnchoredPosition(position);
    rectangle.SetSizeDelta(size);
    // A scale of 0 means none was given, so the rectangle keeps its own. Otherwise the ordinary
    // scale is remembered by its x alone and comes back the same in x and y.
    if (scale_ == 0) return;
    const float scale = std::exchange(scale_, rectangle.LocalScale().x);
    rectangle.SetLocalScale({scale, scale, 1});
}

void LyingPlace::Describe(ClassBuilder<LyingPlace>& type) { type.Base<OtherPlace>(); }

bool LyingPlace::Holds() const { return IsScreenLying() && WidthAround() >= LeastWidthThere(); }

void NarrowPlace::Describe(ClassBuilder<NarrowPlace>& type) {
    type.Base<OtherPlace>().Field("below", &NarrowPlace::below_);
}

void WidePlace::Describe(ClassBuilder<WidePlace>& type) { type.Base<OtherPlace>().Field("from", &WidePlace::from_); }

bool WidePlace::Holds() const { return !IsScreenLying() && WidthAround() >= from_; }

void FittedScale::Describe(ClassBuilder<FittedScale>& type) { type.Base<Actor>(); }

void FittedScale::Frame() {
    const SceneObject* const parent = Object().Parent();
    const auto* const around = parent ? parent->Transform().AsRect() : nullptr;
    auto* const own = Transform().AsRect();
    if (!around || !own) return;
    const engine::Vec2 room = around->Size(), size = own->Size();
    // The smaller ratio keeps the proportions and lets both sides fit: 1000 by 500 in a room of
    // 800 by 600 gives 0.8, not 1.2.
    const float scale = std::min(room.x / size.x, room.y / size.y);
    if (own->LocalScale().x != scale) own->SetLocalScale({scale, scale, 1});
}

void TurnFade::Describe(ClassBuilder<TurnFade>& type) { type.Base<Actor>(); }

// Gives Frame the state at the start to compare with; otherwise lies_ would begin as false on any
// screen.
void TurnFade::OnStart() {
    Actor::OnStart();
    lies_ = IsScreenLying();
}

void TurnFade::Frame() {
    if (std::exchange(lies_, IsScreenLying()) == lies_) return;
    auto* const group = Get<engine::CanvasGroup>();
    if (!group) return;
    // A fade still running would go on writing the alpha alongside the new one.
    engine::KillTweensOf(*group);
    group->SetAlpha(0);
    engine::FadeTo(*group, 1, FadeSeconds);
}

}  // namespace TandrelRudivirod::Presentation
