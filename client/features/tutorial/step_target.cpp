#include "client/features/tutorial/step_target.h"

#include "client/screens/views/kit/button.h"
#include "engine/app/application.h"
#include "engine/input/button.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::Tutorial {
namespace {

using engine::SceneObject;

constexpr std::string_view Up = "/..";
/// World units; what is smaller is on its way in or out.
constexpr float Smallest = 8;

bool IsOnCanvas(const SceneObject& object) { return object.GetInAncestors<engine::Canvas>() != nullptr; }

/// A button may be switched off, whoever covers or lights it.
bool TakesTaps(const SceneObject& touched) {
    if (const auto* button = touched.GetInAncestors<UI::Button>()) return button->IsActiveAndInteractable();
    const auto* button = touched.GetInAncestors<engine::TapButton>();
    return !button || button->IsInteractable();
}

}  // namespace

SceneObject* FindByPath(std::string_view path) {
    if (!path.ends_with(Up)) return engine::Application::Current().Scenes().FindObject(path);
    SceneObject* const below = FindByPath(path.substr(0, path.size() - Up.size()));
    return below ? below->Parent() : nullptr;
}

bool IsWithin(const SceneObject& object, const SceneObject& tree) {
    const SceneObject* above = &object;
    while (above && above != &tree) above = above->Parent();
    return above != nullptr;
}

SceneObject* StepTarget::Find() {
    SceneObject* const found = FindByPath(path_);
    const auto area = found ? engine::AreaOf(*found) : std::nullopt;
    const bool isSeen = area && area->width >= Smallest && area->height >= Smallest;
    if (isSeen && object_ != found) {
        area_ = *area;
        place_ = found->Transform().Position();
    }
    object_ = isSeen ? found : nullptr;
    return object_.Get();
}

std::optional<engine::Rect> StepTarget::Area() {
    const SceneObject* const object = Find();
    if (!object) return {};
    if (object->Transform().AsRect()) return engine::AreaOf(*object);
    const engine::Vec2 way = (object->Transform().Position() - place_).Xy();
    return engine::Rect{area_.x + way.x, area_.y + way.y, area_.width, area_.height};
}

SceneObject* StepTarget::FindTouched() {
    const auto area = Area();
    const auto* const camera = engine::Camera::Main();
    if (!area || !camera || !camera->WorldView().Contains(area->Center()) || area->width < Smallest) return nullptr;
    const engine::Vec2 middle = camera->WorldToScreen({area->Center().x, area->Center().y, 0});
    auto* const touched = engine::Application::Current().Get<engine::TouchSystem>().FindUnder(middle);
    if (!touched) return nullptr;
    SceneObject& reached = touched->Object();
    const bool isItself = IsWithin(reached, *object_) || IsWithin(*object_, reached);
    const bool isItsGround = !IsOnCanvas(*object_) && !IsOnCanvas(reached);
    return (isItself || isItsGround) && TakesTaps(reached) ? &reached : nullptr;
}

bool StepTarget::AnswersTouches() {
    const SceneObject* const object = Find();
    return object && (!IsOnCanvas(*object) || object->GetInAncestors<engine::ITouchHandler>() ||
                      !object->GetAllInTree<engine::ITouchHandler>().empty());
}

}  // namespace Kestrow::SDK::Tutorial
