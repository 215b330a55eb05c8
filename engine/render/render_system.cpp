/*
 * Walks the scene tree once for each camera, hands what it finds to a draw list, and then tells
 * objects whose visibility has changed. DrawTree() copies the DrawContext at objects that change
 * it, so alpha, clip, order and stencil count reach the children but not the siblings. DrawOne()
 * settles the final place in the order and notes which renderers were seen. NoteVisibility() has
 * to come after the last camera, since being seen by one of them is enough.
 */
#include "engine/render/render_system.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/material.h"
#include "engine/gfx/render_texture.h"
#include "engine/gfx/texture.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/raised.h"
#include "engine/render/sorting_layers.h"
#include "engine/scene/rect_transform.h"

namespace engine {
namespace {

constexpr float StencilEqual = 3, StencilIncrease = 3, StencilDecrease = 4;

// Rectangles that don't meet give an empty one, never a negative size: from 0 to 10 and from 20 to
// 30 the low side is 20, and the high side is raised from 10 to 20.
Rect Common(const Rect& a, const Rect& b) {
    const Vec2 low{std::max(a.x, b.x), std::max(a.y, b.y)};
    const Vec2 high{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
    return Rect::FromMinMax(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
}

}  // namespace

RenderSystem::RenderSystem(GraphicsDevice& device) : list_(device), shaders_(PackagedFilePath("shaders")) {
    sprite_ = std::make_shared<Material>(shaders_.Find("sprite"), "Sprite");
    twoTone_ = std::make_shared<Material>(shaders_.Find("two_tone"), "Two tone");
    shape_ = std::make_shared<Material>(shaders_.Find("rounded_rectangle"), "Shape");
    text_ = std::make_shared<Material>(shaders_.Find("text"), "Text");
    shape_->SetMainTexture(Texture::White());
    if (!Application::Exists()) return;
    Application::Current().Assets().SetLoader<const Material>([this](const std::string& shader) {
        const auto found = shaders_.Find(shader);
        return found ? std::make_shared<const Material>(found, shader) : nullptr;
    });
}

// The loader from the constructor holds `this`, so one that finds nothing takes its place before
// this object goes.
RenderSystem::~RenderSystem() {
    if (Application::Exists())
        Application::Current().Assets().SetLoader<const Material>([](const auto&) { return nullptr; });
}

void RenderSystem::DrawFrame() {
    SceneManager& scenes = Application::Current().Scenes();
    // Counts before drawing, so the first frame is 1 and a renderer's initial `seenIn_` of 0
    // matches no frame.
    ++frame_;
    list_.ResetStatistics();
    for (const Camera* camera : Camera::InDrawOrder()) {
        CameraView view{camera->WorldView(), camera->Viewport(), camera->Target().get()};
        if (camera->Background().a > 0) view.background = camera->Background();
        list_.Begin(view);
        DrawContext context{list_, *this};
        context.camera = camera;
        scenes.ForEachRoot([&](SceneObject& root) {
            DrawTree(root, context, false);
            return false;
        });
        list_.End();
    }
    NoteVisibility();
}

void RenderSystem::DrawTree(SceneObject& object, const DrawContext& outer, bool onCanvas) {
    if (!object.IsActiveInHierarchy()) return;
    const DrawRoles& roles = object.DrawRoles();
    // Without a role that changes the context, the outer one goes on to the children uncopied.
    if (!roles.canvas && !roles.group && !roles.mask && !roles.raised) {
        if (roles.renderer) DrawOne(*roles.renderer, outer, onCanvas);
        for (const auto& child : object.Children()) DrawTree(*child, outer, onCanvas);
        return;
    }
    DrawContext context = outer;
    if (roles.group) context.alpha *= roles.group->Alpha();
    // Leaves out the whole branch, masks included, so its renderers count as unseen in this
    // picture.
    if (context.alpha <= 0) return;
    if (roles.canvas) {
        onCanvas = true;
        context.layer = SortingLayers::IndexOf(roles.canvas->SortingLayer());
        context.order = roles.canvas->SortingOrder();
    }
    if (roles.raised) context.raised = roles.raised;
    // A mask by shape without a renderer has no picture to go by and falls back to its rectangle
    // below.
    const bool byShape = roles.mask && roles.mask->ByShape() && roles.renderer;
    if (byShape) {
        EnterMask(*roles.mask, *roles.renderer, context, onCanvas);
    } else {
        // Drawn before the clip is set, so the mask's own picture is cut by outer masks only.
        if (roles.renderer) DrawOne(*roles.renderer, context, onCanvas);
        const auto* rectangle = roles.mask ? object.Transform().AsRect() : nullptr;
        if (rectangle) {
            const Rect inside = rectangle->TransformRect(rectangle->LocalRect()).Flat();
            context.clip = context.clip ? Common(*context.clip, inside) : inside;
        }
    }
    for (const auto& child : object.Children()) DrawTree(*child, context, onCanvas);
    // The context still has the count that EnterMask() raised, which is the value the stencil now
    // holds inside the shape.
    if (byShape) LeaveMask(*roles.mask, *roles.renderer, context, onCanvas);
}

void RenderSystem::DrawOne(Renderer& renderer, DrawContext context, bool onCanvas) {
    if (!onCanvas) {
        context.layer = renderer.SortingLayerIndex();
        context.order = renderer.SortingOrder();
    }
    if (context.raised) {
        // Packs the object's own layer and order into one number, so that raised things keep their
        // order among each other. Layer 4 with order -1 gives 4 * 2^32 - 1, still above everything
        // in layer 3, because orders span no more than 2^32.
        context.suborder = std::int64_t(context.layer) * (std::int64_t(1) << 32) + context.order;
        context.layer = context.raised->Depth().layer;
        context.order = context.raised->Depth().order;
    }
    // Asked after raising, so a camera that draws only a part of the order goes by the raised
    // place.
    if (context.camera && !context.camera->Draws({context.layer, context.order})) return;
    renderer.Draw(context);
    // Submit() sets the flag; clearing it here makes the next camera start afresh.
    if (!std::exchange(renderer.seen_, false)) return;
    // A second camera finds `seenIn_` already at this frame, so a renderer is added once at most.
    if (!renderer.visible_ && renderer.seenIn_ != frame_) appeared_.push_back(&renderer);
    renderer.seenIn_ = frame_;
}

/// Counts the stencil up where the mask's picture is; what lies inside is drawn only there.
void RenderSystem::EnterMask(Mask& mask, Renderer& renderer, DrawContext& context, bool onCanvas) {
    // Items only point to their parameters, so these live in the mask, with a set each for
    // entering and leaving. The outermost mask passes where the stencil is 0 and makes it 1; one
    // inside it passes where it is 1 and makes it 2.
    mask.enter_.Set("_Stencil", float(context.stencil));
    mask.enter_.Set("_StencilComp", StencilEqual);
    mask.enter_.Set("_StencilOp", StencilIncrease);
    mask.enter_.Set("_AlphaCutoff", 0.01f);
    DrawContext inside = context;
    inside.parameters = &mask.enter_;
    DrawOne(renderer, inside, onCanvas);
    ++context.stencil;
}

/// Takes the count back, without a visible trace.
void RenderSystem::LeaveMask(Mask& mask, Renderer& renderer, const DrawContext& context, bool onCanvas) {
    mask.leave_.Set("_Stencil", float(context.stencil));
    mask.leave_.Set("_StencilComp", StencilEqual);
    mask.leave_.Set("_StencilOp", StencilDecrease);
    mask.leave_.Set("_AlphaCutoff", 0.01f);
    mask.leave_.Set("_ColorMask", 0.f);
    DrawContext inside = context;
    inside.parameters = &mask.leave_;
    DrawOne(renderer, inside, onCanvas);
}

void RenderSystem::NoteVisibility() {
    const auto tell = [](Renderer& renderer, bool visible) {
        renderer.visible_ = visible;
        const auto components = renderer.Object().Components();
        for (const auto& component : components)
            if (component->IsRunning())
                RunHook(*component, "VisibilityChanged", [&] { component->VisibilityChanged(visible); });
    };
    // Hooks may destroy or switch anything, so the list is finished before the first one runs, and
    // each reference is checked again before its turn. Renderers that no longer exist drop out
    // untold.
    std::vector<Ref<Renderer>> gone;
    std::erase_if(visible_, [&](const Ref<Renderer>& ref) {
        const Renderer* renderer = ref.Get();
        if (renderer && renderer->seenIn_ == frame_) return false;
        if (renderer) gone.push_back(ref);
        return true;
    });
    for (const Ref<Renderer>& ref : gone)
        if (ref) tell(*ref, false);
    // Emptied before the hooks run, so the loop goes over a list that nothing else can change.
    for (const Ref<Renderer>& ref : std::exchange(appeared_, {})) {
        if (!ref) continue;
        visible_.push_back(ref);
        tell(*ref, true);
    }
}

}  // namespace engine
