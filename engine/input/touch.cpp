#include "engine/input/touch.h"

#include <algorithm>
#include <utility>

#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/raised.h"
#include "engine/render/renderer.h"
#include "engine/render/sorting_layers.h"
#include "engine/scene/rect_transform.h"

namespace engine {
namespace {

/// Its place in the order of drawing: layer and order, those within what was raised, then the tree from the root down.
struct DrawPlace {
    DrawDepth depth, withinRaised;
    std::vector<std::size_t> path;
    auto operator<=>(const DrawPlace&) const = default;
};

DrawPlace PlaceOf(const TouchArea& area) {
    DrawPlace place;
    const Canvas* canvas = nullptr;
    const Raised* raised = nullptr;
    for (SceneObject* object = &area.Object(); object; object = object->Parent()) {
        place.path.push_back(object->SiblingIndex());
        if (!canvas) canvas = object->DrawRoles().canvas;
        if (!raised) raised = object->DrawRoles().raised;
    }
    std::reverse(place.path.begin(), place.path.end());
    if (canvas)
        place.depth = {SortingLayers::IndexOf(canvas->SortingLayer()), canvas->SortingOrder()};
    else if (const Renderer* renderer = area.ShownBy())
        place.depth = {renderer->SortingLayerIndex(), renderer->SortingOrder()};
    if (raised) place.withinRaised = std::exchange(place.depth, raised->Depth());
    return place;
}

/// How many times as far as before a drag.
constexpr int ReachOfADoubleTap = 3;

/// What a mask around it hides can't be touched either.
bool IsMasked(SceneObject& object, Vec3 world) {
    const DrawRoles& roles = object.DrawRoles();
    const auto* rectangle = roles.mask ? object.Transform().AsRect() : nullptr;
    if (!rectangle && !(roles.mask && roles.renderer)) return false;
    const Rect shown = rectangle ? rectangle->LocalRect() : roles.renderer->LocalBounds();
    return !shown.Contains(object.Transform().InverseTransformPoint(world).Xy());
}

bool IsReachable(const TouchArea& area, Vec3 world) {
    for (SceneObject* object = &area.Object(); object; object = object->Parent()) {
        const CanvasGroup* group = object->DrawRoles().group;
        if (group && (!group->TakesTouches() || group->Alpha() <= 0)) return false;
        if (object != &area.Object() && IsMasked(*object, world)) return false;
    }
    return true;
}

template <class Handler, class Call>
void Tell(SceneObject* object, Call call) {
    if (!object) return;
    for (Handler* handler : object->GetAll<Handler>()) {
        auto* component = dynamic_cast<Component*>(handler);
        if (component && !component->IsRunning()) continue;
        if (component) RunHook(*component, "touch", [&] { call(*handler); });
    }
}

}  // namespace

void TouchArea::Describe(ClassBuilder<TouchArea>& type) {
    type.Base<Component>().Field("size", &TouchArea::size_).Field("margin", &TouchArea::margin_);
}

void TouchArea::EnabledChanged(bool enabled) {
    auto& areas = Application::Current().Get<TouchSystem>().areas_;
    if (enabled)
        areas.push_back(this);
    else
        std::erase(areas, this);
}

Rect TouchArea::LocalArea() const {
    Rect area;
    if (HasOwnSize())
        area = Rect::FromCenter({}, size_);
    else if (const auto* rectangle = Transform().AsRect())
        area = rectangle->LocalRect();
    else if (const Renderer* renderer = Object().DrawRoles().renderer)
        area = renderer->LocalBounds();
    return {area.x - margin_, area.y - margin_, area.width + 2 * margin_, area.height + 2 * margin_};
}

bool TouchArea::Contains(Vec3 world) const {
    const Vec2 point = Transform().InverseTransformPoint(world).Xy();
    if (!LocalArea().Contains(point)) return false;
    const Renderer* shown = ShownBy();
    return !shown || !shown->IsOpenAt(point);
}

std::optional<Rect> AreaOf(const SceneObject& object) {
    const Transform& place = object.Transform();
    if (const auto* rectangle = place.AsRect()) return place.TransformRect(rectangle->LocalRect()).Flat();
    if (const auto* area = object.Get<TouchArea>(); area && area->IsRunning())
        return place.TransformRect(area->LocalArea()).Flat();
    std::optional<Bounds> sum;
    const auto add = [&sum](const auto& self, const SceneObject& part) -> void {
        if (!part.IsActiveInHierarchy()) return;
        if (const Renderer* renderer = part.DrawRoles().renderer) {
            const Bounds box = renderer->WorldBounds();
            sum = sum ? sum->Union(box) : box;
        }
        for (const auto& child : part.Children()) self(self, *child);
    };
    add(add, object);
    return sum ? std::optional(sum->Flat()) : std::nullopt;
}

TouchArea* TouchSystem::FindUnder(Vec2 pixel) const {
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    const Vec3 world = camera->ScreenToWorld(pixel);
    TouchArea* best = nullptr;
    DrawPlace bestPlace;
    for (TouchArea* area : areas_) {
        if (!area->Contains(world) || !IsReachable(*area, world)) continue;
        DrawPlace place = PlaceOf(*area);
        if (best && place < bestPlace) continue;
        best = area;
        bestPlace = std::move(place);
    }
    return best;
}

bool TouchSystem::IsMeantFor(const TouchArea* area, Vec2 pixel) const {
    // It came down at any time since the last frame, and that may have taken long: it made what has opened.
    const double earliest = RealSeconds() - Application::Current().Clock().UnscaledDelta();
    const bool isSecondHalf = earliest - lastTap_.pressedAt < SecondsOfADoubleTap &&
                              (pixel - lastTap_.pixel).Length() < float(ReachOfADoubleTap * dragThreshold_);
    return !isSecondHalf || lastTap_.area.Get() == area;
}

TouchEvent TouchSystem::MakeEvent(const Touch& touch, const Pointer& pointer, TouchArea* under) {
    const Camera* camera = Camera::Main();
    return {pointer, camera ? camera->ScreenToWorld(pointer.position) : Vec3{}, touch.area.Get(), under};
}

void TouchSystem::Update(const Input& input) {
    for (const Pointer& pointer : input.Pointers()) {
        if (pointer.phase == PointerPhase::Began) {
            if (!IsBlocked()) Begin(pointer);
            continue;
        }
        for (std::size_t i = 0; i < touches_.size(); ++i)
            if (touches_[i].id == pointer.id) Continue(touches_[i], pointer);
        if (pointer.phase == PointerPhase::Ended || pointer.phase == PointerPhase::Cancelled)
            std::erase_if(touches_, [&](const Touch& touch) { return touch.id == pointer.id; });
    }
}

void TouchSystem::Begin(const Pointer& pointer) {
    TouchArea* area = FindUnder(pointer.position);
    if (!area || !IsOpenFor(area->Object())) return;
    Touch touch{pointer.id, area, {}, {}};
    const TouchEvent event = MakeEvent(touch, pointer, area);
    bool isMeant = IsMeantFor(area, pointer.position);
    for (SceneObject* object = &area->Object(); object; object = object->Parent())
        Tell<IDragHandler>(object, [&](IDragHandler& handler) { isMeant &= !handler.StopsUnder(event); });
    for (SceneObject* object = &area->Object(); object && !touch.taker && isMeant; object = object->Parent())
        Tell<ITouchHandler>(object, [&](ITouchHandler& handler) {
            if (handler.TakesTouch(event)) touch.taker = object;
        });
    touches_.push_back(touch);
    Tell<ITouchHandler>(touch.taker.Get(), [&](ITouchHandler& handler) { handler.TouchDown(event); });
}

void TouchSystem::Continue(Touch& held, const Pointer& pointer) {
    Touch touch = held;  // a handler may begin or end others
    const bool ended = pointer.phase == PointerPhase::Ended || pointer.phase == PointerPhase::Cancelled;
    TouchArea* under = ended ? FindUnder(pointer.position) : nullptr;
    const TouchEvent event = MakeEvent(touch, pointer, under);

    const Vec2 way = pointer.position - pointer.pressPosition;
    if (!touch.dragged.WasSet() && way.Length() > float(dragThreshold_) && touch.area) {
        SceneObject* object = &touch.area->Object();
        while (object && !object->Get<IDragHandler>()) object = object->Parent();
        if (object) {
            held.dragged = touch.dragged = object;
            held.taker = nullptr;
            Tell<ITouchHandler>(touch.taker.Get(), [&](ITouchHandler& handler) { handler.TouchUp(event); });
            Tell<IDragHandler>(object, [&](IDragHandler& handler) { handler.DragBegan(event); });
            touch.taker = nullptr;
        }
    }
    if (touch.dragged) {
        if (!(pointer.delta == Vec2{}))
            Tell<IDragHandler>(touch.dragged.Get(), [&](IDragHandler& handler) { handler.Dragged(event); });
        if (ended) Tell<IDragHandler>(touch.dragged.Get(), [&](IDragHandler& handler) { handler.DragEnded(event); });
        return;
    }
    if (!ended) return;
    // One that meant nothing is no first half.
    if (touch.taker.WasSet() && way.Length() <= float(dragThreshold_))
        lastTap_ = {touch.area, pointer.position, RealSeconds() - pointer.pressedFor};
    Tell<ITouchHandler>(touch.taker.Get(), [&](ITouchHandler& handler) { handler.TouchUp(event); });
    if (pointer.phase == PointerPhase::Ended && under && touch.area == under && !IsBlocked() &&
        IsOpenFor(under->Object()))
        Tell<ITouchHandler>(touch.taker.Get(), [&](ITouchHandler& handler) { handler.Tapped(event); });
}

}  // namespace engine
