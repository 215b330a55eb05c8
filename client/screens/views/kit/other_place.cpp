#include "client/screens/views/kit/other_place.h"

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

bool IsScreenLying() { return engine::Application::Current().Get<engine::Screen>().Aspect() > 1; }

}  // namespace

void OtherPlace::Describe(ClassBuilder<OtherPlace>& type) {
    type.Base<Actor>()
        .Field("anchorMin", &OtherPlace::anchorMin_)
        .Field("anchorMax", &OtherPlace::anchorMax_)
        .Field("position", &OtherPlace::position_)
        .Field("size", &OtherPlace::size_);
}

float OtherPlace::WidthAround() const {
    const SceneObject* const parent = Object().Parent();
    const auto* const around = parent ? dynamic_cast<const RectTransform*>(&parent->Transform()) : nullptr;
    return around ? around->Size().x : 0;
}

float OtherPlace::WidthThere() const {
    const auto* const own = dynamic_cast<const RectTransform*>(&Transform());
    return isThere_ && own ? own->SizeDelta().x : size_.x;
}

void OtherPlace::Frame() {
    if (isThere_ == Holds()) return;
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
}

void LyingPlace::Describe(ClassBuilder<LyingPlace>& type) { type.Base<OtherPlace>(); }

bool LyingPlace::Holds() const { return IsScreenLying() && WidthAround() >= WidthThere(); }

void NarrowPlace::Describe(ClassBuilder<NarrowPlace>& type) {
    type.Base<OtherPlace>().Field("below", &NarrowPlace::below_);
}

void TurnFade::Describe(ClassBuilder<TurnFade>& type) { type.Base<Actor>(); }

void TurnFade::OnStart() {
    Actor::OnStart();
    lies_ = IsScreenLying();
}

void TurnFade::Frame() {
    auto* const group = Get<engine::CanvasGroup>();
    if (!group || std::exchange(lies_, IsScreenLying()) == lies_) return;
    engine::KillTweensOf(*group);
    group->SetAlpha(0);
    engine::FadeTo(*group, 1, FadeSeconds);
}

}  // namespace TandrelRudivirod::Presentation
