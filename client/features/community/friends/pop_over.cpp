#include "client/features/community/friends/pop_over.h"

#include <algorithm>

#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/raised.h"

namespace KestrowLib::UI::Friends {

void PopOver::Describe(engine::ClassBuilder<PopOver>& type) {
    type.Base<Actor>()
        .Field("dim", &PopOver::dim_)
        .Field("card", &PopOver::card_)
        .Field("tail", &PopOver::tail_)
        .Field("margin", &PopOver::margin_)
        .Field("gap", &PopOver::gap_)
        .Operation("close", &PopOver::Close);
}

void PopOver::OnAwake() {
    Actor::OnAwake();
    dimAlpha_ = dim_->Alpha();
    // In front of all that its canvas shows.
    if (const auto* const canvas = Object().GetInAncestors<engine::Canvas>())
        Object().GetOrAdd<engine::Raised>().SetPlace(canvas->SortingLayer(), canvas->SortingOrder() + 1);
}

void PopOver::Open(engine::SceneObject& row, engine::SceneObject& button) {
    row_ = &row;
    button_ = &button;
    isOpen_ = true;
    Object().SetActive(true);
    dim_->ShowThrough(&row);
    dim_->SetAlpha(0);
    engine::FadeTo(*dim_, dimAlpha_, 0.12f);
    Place();
    engine::KillTweensOf(*card_);
    card_->SetLocalScale({0.6f, 0.6f, 1});
    engine::ScaleTo(*card_, engine::Vec3{1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

void PopOver::ShowContent(engine::RectTransform& content) {
    content_ = &content;
    if (isOpen_) Place();
}

void PopOver::Place() {
    const auto rowArea = row_ ? engine::AreaOf(*row_) : std::nullopt;
    const auto buttonArea = button_ ? engine::AreaOf(*button_) : std::nullopt;
    if (!rowArea || !buttonArea) return Close();
    const auto toOwn = [this](engine::Vec2 world) {
        return Transform().InverseTransformPoint({world.x, world.y, 0}).Xy();
    };
    const engine::Rect& room = dynamic_cast<const engine::RectTransform&>(Transform()).LocalRect();
    const float rowTop = toOwn(rowArea->Max()).y, rowBottom = toOwn(rowArea->Min()).y;
    const engine::Vec2 button = toOwn(buttonArea->Center());

    card_->SetSize(content_->Size() + engine::Vec2{2 * margin_, 2 * margin_});
    const engine::Vec2 size = card_->Size();
    // The point at which the card touches what it belongs to, and its lower left corner from there.
    engine::Vec2 point{button.x, rowBottom - gap_}, corner = point - engine::Vec2{size.x / 2, size.y};
    if (corner.y < room.Min().y) {
        point.y = rowTop + gap_;
        corner.y = point.y;
    }
    if (corner.y + size.y > room.Max().y) {
        point = {toOwn(buttonArea->Min()).x - gap_, button.y};
        corner = point - engine::Vec2{size.x, size.y / 2};
    }
    const engine::Vec2 last = room.Max() - size;
    // What is too large ends at the right and at the top: the button is there.
    corner.x = std::min(std::max(corner.x, room.Min().x), last.x);
    corner.y = std::min(std::max(corner.y, room.Min().y), last.y);
    const auto* const camera = engine::Camera::Main();
    if (camera && corner.x < toOwn(camera->WorldView().Min()).x) corner.x = room.Min().x;  // a panel at the left edge
    card_->SetPivot({(point.x - corner.x) / size.x, (point.y - corner.y) / size.y});
    card_->SetLocalPosition({point.x, point.y, 0});
    tail_->SetAnchorMin(card_->Pivot());
    tail_->SetAnchorMax(card_->Pivot());
    tail_->SetAnchoredPosition({});
}

void PopOver::Close() {
    if (!std::exchange(isOpen_, false)) return;
    Object().SetActive(false);
    OnClosed.InvokeSafe();
}

/// It doesn't come back with its screen.
void PopOver::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&PopOver::OnBack>(this);
    active ? input.OnBack(taker) : input.RemoveOnBack(taker);
    if (!active) Close();
}

bool PopOver::OnBack() {
    Close();
    return true;
}

}  // namespace KestrowLib::UI::Friends
