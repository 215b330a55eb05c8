#include "client/features/lobby/lying_screen.h"

#include <utility>

#include "engine/app/application.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {
namespace {

bool IsPhoneLying() { return engine::Application::Current().Get<engine::Screen>().Aspect() > 1; }

}  // namespace

void LyingCanvas::Describe(ClassBuilder<LyingCanvas>& type) { type.Base<Actor>().Field("size", &LyingCanvas::size_); }

void LyingCanvas::Frame() {
    if (lies_ == IsPhoneLying()) return;
    lies_ = !lies_;
    auto* const canvas = Get<engine::Canvas>();
    if (!canvas) return;
    canvas->SetReferenceSize(lies_ ? size_ : engine::Vec2{720, 1280});
    canvas->Fit();
}

void LyingPlace::Describe(ClassBuilder<LyingPlace>& type) {
    type.Base<Actor>()
        .Field("anchorMin", &LyingPlace::anchorMin_)
        .Field("anchorMax", &LyingPlace::anchorMax_)
        .Field("position", &LyingPlace::position_)
        .Field("size", &LyingPlace::size_);
}

bool LyingPlace::HasRoom() const {
    const SceneObject* const parent = Object().Parent();
    const auto* const around = parent ? dynamic_cast<const engine::RectTransform*>(&parent->Transform()) : nullptr;
    const auto* const own = dynamic_cast<const engine::RectTransform*>(&Transform());
    return around && own && around->Size().x >= (lies_ ? own->SizeDelta().x : size_.x);
}

void LyingPlace::Frame() {
    if (lies_ == (IsPhoneLying() && HasRoom())) return;
    lies_ = !lies_;
    auto& rectangle = Object().MakeTransform<engine::RectTransform>();
    const engine::Vec2 anchorMin = std::exchange(anchorMin_, rectangle.AnchorMin());
    const engine::Vec2 anchorMax = std::exchange(anchorMax_, rectangle.AnchorMax());
    const engine::Vec2 position = std::exchange(position_, rectangle.AnchoredPosition());
    const engine::Vec2 size = std::exchange(size_, rectangle.SizeDelta());
    rectangle.SetAnchorMin(anchorMin);
    rectangle.SetAnchorMax(anchorMax);
    rectangle.SetAnchoredPosition(position);
    rectangle.SetSizeDelta(size);
}

}  // namespace TandrelRudivirod::Presentation
