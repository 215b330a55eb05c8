#include "client/features/community/friends/pop_over.h"

#include <algorithm>

#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/input/touch.h"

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
    const engine::Rect room = dynamic_cast<const engine::RectTransform&>(Transform()).LocalRect();
    const engine::Vec2 rowMin = toOwn(rowArea->Min()), rowMax = toOwn(rowArea->Max());
    const float x = toOwn(buttonArea->Center()).x;

    card_->SetSize({card_->Size().x, content_->Size().y + 2 * margin_});
    const engine::Vec2 size = card_->Size();
    const bool isBelow = rowMin.y - gap_ - size.y >= room.Min().y || rowMin.y - room.Min().y > room.Max().y - rowMax.y;
    const float left = std::clamp(x - size.x / 2, room.Min().x, std::max(room.Min().x, room.Max().x - size.x));
    const float edge = isBelow ? rowMin.y - gap_ : rowMax.y + gap_;
    const float top =
        std::clamp(isBelow ? edge : edge + size.y, std::min(room.Min().y + size.y, room.Max().y), room.Max().y);
    // It grows out of the button.
    card_->SetPivot({(x - left) / size.x, isBelow ? 1.f : 0.f});
    card_->SetLocalPosition({x, isBelow ? top : top - size.y, 0});
    tail_->SetAnchorMin({card_->Pivot().x, isBelow ? 1.f : 0.f});
    tail_->SetAnchorMax(tail_->AnchorMin());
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
    if (!active) Close();
}

void PopOver::LateFrame() {
    if (engine::Application::Current().Get<engine::Input>().WentDown(engine::Key::Escape)) Close();
}

}  // namespace KestrowLib::UI::Friends
