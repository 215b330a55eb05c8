/*
 * Draws a rectangle with rounded corners, borders and soft edges, filled with a sprite if there is
 * one. The radii come from a behaviour on the same object, which Draw asks each time, so a
 * behaviour needn't report its changes. The mesh is kept between draws and built again only when
 * the area, the radii or the image's own settings differ. Mesh effects are worked into that kept
 * mesh, while the sprite is looked up at each draw.
 */
#include "client/screens/views/kit/procedural_image.h"

#include <algorithm>

#include "client/base/util/engine/component_extensions.h"
#include "engine/gfx/draw_list.h"
#include "engine/gfx/sprite_mesh.h"
#include "engine/gfx/texture.h"
#include "engine/render/render_system.h"
#include "engine/ui/mesh_effect.h"

namespace Kestrow::SDK::UI {

std::vector<engine::EnumValue> EnumNames(ProceduralImageCorner*) {
    return {{"Top", 0}, {"Bottom", 1}, {"Left", 2}, {"Right", 3}};
}

void UniformProceduralImage::Describe(engine::ClassBuilder<UniformProceduralImage>& type) {
    type.Base<ProceduralImageBehaviour>().Field("radius", &UniformProceduralImage::Radius);
}

void RoundProceduralImage::Describe(engine::ClassBuilder<RoundProceduralImage>& type) {
    type.Base<ProceduralImageBehaviour>();
}

// Half the shorter side is the largest radius that fits: 200 by 80 gets 40 and has half circles at
// its ends, and a square becomes a circle.
CornerRadii RoundProceduralImage::CalculateCorners(const engine::Rect& rect) const {
    const float half = std::min(rect.width, rect.height) / 2;
    return {half, half, half, half};
}

void SingleCornerProceduralImage::Describe(engine::ClassBuilder<SingleCornerProceduralImage>& type) {
    type.Base<ProceduralImageBehaviour>()
        .Field("corner", &SingleCornerProceduralImage::Corner)
        .Field("radius", &SingleCornerProceduralImage::Radius);
}

CornerRadii SingleCornerProceduralImage::CalculateCorners(const engine::Rect&) const {
    // Despite the name, the value picks a side, and both corners on it are rounded. The order is
    // top left, top right, bottom right, bottom left.
    switch (Corner) {
        case ProceduralImageCorner::Top:
            return {Radius, Radius, 0, 0};
        case ProceduralImageCorner::Bottom:
            return {0, 0, Radius, Radius};
        case ProceduralImageCorner::Left:
            return {Radius, 0, 0, Radius};
        case ProceduralImageCorner::Right:
            return {0, Radius, Radius, 0};
    }
    // Reached only by a value outside the enumerators, which then gets the default radii.
    return {};
}

void FreeTransformProceduralImage::Describe(engine::ClassBuilder<FreeTransformProceduralImage>& type) {
    using Self = FreeTransformProceduralImage;
    // Gives each radius a name of its own in the data instead of one nested value. The plus signs
    // turn the lambdas into plain function pointers. The setters mark nothing as dirty, as Draw
    // compares the radii that come out.
    type.Base<ProceduralImageBehaviour>()
        .Property(
            "topLeft", +[](const Self& self) { return self.Radius.topLeft; },
            +[](Self& self, const float& radius) { self.Radius.topLeft = radius; })
        .Property(
            "topRight", +[](const Self& self) { return self.Radius.topRight; },
            +[](Self& self, const float& radius) { self.Radius.topRight = radius; })
        .Property(
            "bottomRight", +[](const Self& self) { return self.Radius.bottomRight; },
            +[](Self& self, const float& radius) { self.Radius.bottomRight = radius; })
        .Property(
            "bottomLeft", +[](const Self& self) { return self.Radius.bottomLeft; },
            +[](Self& self, const float& radius) { self.Radius.bottomLeft = radius; });
}

void ProceduralImage::Describe(engine::ClassBuilder<ProceduralImage>& type) {
    // Border width and sharpness go through setters because the mesh depends on them. The sprite
    // is a plain field, since it has no part in the mesh.
    type.Base<Renderer>()
        .Field("sprite", &ProceduralImage::sprite_)
        .Property("borderWidth", &ProceduralImage::BorderWidth, &ProceduralImage::SetBorderWidth)
        .Property("sharpness", &ProceduralImage::Sharpness, &ProceduralImage::SetSharpness);
}

void ProceduralImage::SetBorderWidth(const float& width) {
    // Negative widths become 0. The mark is needed because Draw compares only the area and the
    // radii, so it wouldn't notice a new width by itself.
    borderWidth_ = std::max(width, 0.f);
    isDirty_ = true;
}

void ProceduralImage::SetSharpness(const float& sharpness) {
    sharpness_ = std::max(sharpness, 0.f);
    isDirty_ = true;
}

// Without a behaviour, Draw falls back to the default radii.
void ProceduralImage::RemoveBehaviours() {
    Behaviour::Extensions::ComponentExtensions::DeleteComponents<ProceduralImageBehaviour>(this);
}

engine::Rect ProceduralImage::LocalBounds() const {
    const auto* rectangle = Transform().AsRect();
    return rectangle ? rectangle->LocalRect() : engine::Rect();
}

void ProceduralImage::Draw(const engine::DrawContext& context) {
    const engine::Rect area = LocalBounds();
    if (area.width <= 0 || area.height <= 0) return;
    const ProceduralImageBehaviour* behaviour = nullptr;
    // Where there are several behaviours, the last one in the list wins. Those already destroyed
    // can still be listed and are passed over, so a replacement added after RemoveBehaviours takes
    // effect.
    for (const auto& component : Object().Components())
        if (const auto* found = dynamic_cast<const ProceduralImageBehaviour*>(component.get()))
            if (!found->IsDestroyed()) behaviour = found;
    const CornerRadii corners = behaviour ? behaviour->CalculateCorners(area) : CornerRadii();
    // The radii are compared as the behaviour gave them, before negative ones are raised to 0.
    // Were the raised ones kept instead, a radius of -5 would never match and the mesh would be
    // built at every draw.
    if (isDirty_ || !(area == builtFor_) || !(corners == builtCorners_)) {
        const auto radius = [](float value) { return std::max(value, 0.f); };
        mesh_.Clear();
        engine::AddRoundedRectangle(mesh_, area, engine::Color32(255, 255, 255),
                                    {radius(corners.topLeft), radius(corners.topRight), radius(corners.bottomRight),
                                     radius(corners.bottomLeft), borderWidth_, sharpness_});
        // Effects change the vertices of the fresh mesh, once for each build. A changed effect
        // therefore shows only after the mesh has been marked dirty, and running the effects on
        // the kept mesh again would apply them twice.
        engine::ApplyMeshEffects(Object(), mesh_, area);
        builtFor_ = area;
        builtCorners_ = corners;
        isDirty_ = false;
    }
    engine::DrawItem item = MakeItem(context, context.system.ShapeMaterial());
    // The item points to the mesh of this image and doesn't own it.
    item.mesh = &mesh_;
    if (sprite_ && sprite_->texture) {
        item.texture = sprite_->texture.get();
        const engine::Vec2 size{float(sprite_->texture->Width()), float(sprite_->texture->Height())};
        const engine::Rect& part = sprite_->rect;
        // The part of the texture as fractions of its size: a sprite of 64 by 32 at (128, 0) in a
        // texture of 256 by 256 gives (0.5, 0, 0.25, 0.125).
        Parameters().Set("_TextureArea",
                         engine::Vec4{part.x / size.x, part.y / size.y, part.width / size.x, part.height / size.y});
        // Parameters that come with the context take precedence over those of the image.
        if (!context.parameters) item.parameters = &Parameters();
    }
    Submit(context, item);
}

void ProceduralImageBehaviour::Describe(engine::ClassBuilder<ProceduralImageBehaviour>& type) {
    type.Base<Component>();
}

}  // namespace Kestrow::SDK::UI
