#include "client/screens/legacy_ui/input/procedural_bounds.h"

#include "client/screens/legacy_ui/texts/rich_text_widget.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

void RichTextWidgetBounds::Describe(engine::ClassBuilder<RichTextWidgetBounds>& type) { type.Base<ProceduralBounds>(); }

engine::Bounds RichTextWidgetBounds::GenerateBounds() const {
    const auto* text = Get<RichTextWidgets::RichTextWidget>();
    return text ? text->GetBounds() : engine::Bounds{Transform().Position(), {}};
}

void UI::PolygonBounds::Describe(engine::ClassBuilder<PolygonBounds>& type) {
    type.Base<ProceduralBounds>()
        .Field("polygon", &PolygonBounds::Polygon)
        .Field("origin", &PolygonBounds::Origin)
        .Field("updateTickRate", &PolygonBounds::UpdateTickRate);
}

void UI::PolygonBounds::OnAwake() {
    ProceduralBounds::OnAwake();
    RefreshBounds();
}

void UI::PolygonBounds::OnStart() {
    ProceduralBounds::OnStart();
    RefreshBounds();
}

void UI::PolygonBounds::RefreshBounds() const {
    const engine::Transform& origin = Origin ? *Origin : Transform();
    box_ = {origin.Position(), {}};
    bool isFirst = true;
    for (const engine::Vec2 corner : Polygon) {
        const engine::Bounds point{origin.TransformPoint(corner), {}};
        box_ = std::exchange(isFirst, false) ? point : box_.Union(point);
    }
}

engine::Bounds UI::PolygonBounds::GenerateBounds() const {
    if (UpdateTickRate > 0 && ++ticks_ >= UpdateTickRate) {
        ticks_ = 0;
        RefreshBounds();
    }
    return box_;
}

void WidgetMaskDinamic::Describe(engine::ClassBuilder<WidgetMaskDinamic>& type) { type.Base<Node>(); }

void WidgetMaskDinamic::OnStart() {
    Node::OnStart();
    auto* picture = Get<engine::SpriteRenderer>();
    const auto* area = Get<ProceduralBounds>();
    if (!picture || !picture->Sprite() || !area) return;
    const auto measure = [&] {
        const engine::OwnSpace space(Transform());
        return area->GetMaxBounds();
    };
    const engine::Bounds box = measure();
    const engine::Vec2 natural = picture->Sprite()->Size();
    const auto share = [](float size, float by) { return by == 0 ? 0 : size / by; };
    picture->SetMode(engine::SpriteMode::Plain);
    picture->SetScale({share(box.size.x, natural.x), share(box.size.y, natural.y)});
    Transform().SetPositionIn(Transform(), box.center);
}

void ProceduralBounds::Describe(engine::ClassBuilder<ProceduralBounds>& type) { type.Base<Widget>(); }

void SimpleBounds::Describe(engine::ClassBuilder<SimpleBounds>& type) {
    type.Base<ProceduralBounds>().Field("extense", &SimpleBounds::Extense);
}

void ProgramaticBounds::Describe(engine::ClassBuilder<ProgramaticBounds>& type) { type.Base<ProceduralBounds>(); }

}  // namespace KestrowLib
