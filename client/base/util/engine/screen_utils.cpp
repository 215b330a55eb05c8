#include "client/base/util/engine/screen_utils.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/core/neighbours/legacy_widgets.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"

namespace KestrowLib::ScreenUtils {

using engine::Camera;
using engine::Rect;
using engine::Vec2;

namespace {

/// What the camera showed when it was first asked: a shaking camera doesn't move the layout, a phone that is turned
/// does.
struct KnownView {
    engine::Ref<Camera> camera;
    std::optional<Rect> rect;
    int width = 0, height = 0;  ///< of the screen
};

KnownView& Known() { return engine::Application::Current().Get<KnownView>(); }

const engine::Screen& TheScreen() { return engine::Application::Current().Get<engine::Screen>(); }
int LongestSide() { return std::max(TheScreen().Width(), TheScreen().Height()); }

const IScreenFit* FitOf(const Camera* camera) { return camera ? camera->Get<IScreenFit>() : nullptr; }

}  // namespace

bool ShouldUseLetterBox() {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const IScreenFit* fit = FitOf(camera);
    const auto wanted = fit ? fit->GetLetterBox() : IScreenFit::LetterBox::DontOverride;
    return wanted == IScreenFit::LetterBox::DontOverride ? IProjectSettings::Current().UsesLetterBox()
                                                         : wanted == IScreenFit::LetterBox::UseLetterBox;
}

Rect GetNativeScreenRect() {
    const Camera* camera = Camera::Main();
    if (!camera) return TheScreen().SafeArea();
    const IScreenFit* fit = FitOf(camera);
    return fit ? fit->NativeScreenExtents() : camera->WorldView();
}

Rect GetScreenRect() {
    Camera* camera = Camera::Main();
    if (!camera) return {};
    KnownView& known = Known();
    const int width = TheScreen().Width(), height = TheScreen().Height();
    if (known.rect && known.camera == camera && known.width == width && known.height == height) return *known.rect;
    Rect view = camera->WorldView();
    if (ShouldUseLetterBox()) {
        const Rect native = GetNativeScreenRect();
        view.width = std::min(view.width, native.width);
        view.height = std::min(view.height, native.height);
    }
    known = {camera, view, width, height};
    return view;
}

float CanvasUnit() {
    constexpr Vec2 Phone{720, 1280};
    const Camera* camera = Camera::Main();
    return camera ? engine::Canvas::ScaleIn(camera->WorldView().Size(), Phone, true) : 1;
}

void OnCameraMutatorChanged() { Known().rect.reset(); }

Vec2 WorldToScreenPoint(engine::Vec3 position) {
    const Camera* camera = Camera::Main();
    return camera ? camera->WorldToScreen(position) : Vec2();
}

Vec2 TargetResolutionToScreenRectPoint(Vec2 point) {
    const IScreenFit* fit = FitOf(Camera::Main());
    const Vec2 target = fit ? fit->TargetResolution() : Vec2{float(TheScreen().Width()), float(TheScreen().Height())};
    const Rect view = GetScreenRect();
    return {point.x * view.width / target.x, point.y * view.height / target.y};
}

std::string ResolveScreenSpritePlatform() {
    const int longest = LongestSide();
    return longest < 1000 ? "1x" : longest < 1600 ? "2x" : "4x";
}

std::string CurrentScreenSpritePlatform() { return ISpriteToolkit::Current().CurrentPlatform(); }

std::string CurrentScreenStaticResourcesPlatform() {
    const std::string platform = CurrentScreenSpritePlatform();
    return platform == "1x" ? "mobile" : platform == "2x" ? "mobilehd" : "tablethd";
}

float GetLoadingScreenSizeMultiplier() {
    const std::string platform = CurrentScreenSpritePlatform();
    return platform == "1x" ? 4 : platform == "2x" ? 2 : 1;
}

SpriteAtlasQuality GetPlatformQuality() {
    return LongestSide() < 1600 ? SpriteAtlasQuality::LD : SpriteAtlasQuality::HD;
}

float GetScreenDiagonal() {
    const float pixels = std::hypot(float(TheScreen().Width()), float(TheScreen().Height()));
    const float density = TheScreen().Density();
    return pixels / (density > 0 ? density : 90);
}

bool IsTabletDevice() { return GetScreenDiagonal() >= 6.1f; }
bool IsSquareDevice() { return IGameClient::Current().IsSquareDevice(); }

ScreenAspectRatio GetAspectRatio(float ratio) {
    static constexpr std::pair<float, ScreenAspectRatio> Least[] = {{1.7f, ScreenAspectRatio::Ratio16X9},
                                                                    {1.6f, ScreenAspectRatio::Ratio16X10},
                                                                    {1.5f, ScreenAspectRatio::Ratio3X2},
                                                                    {1.3f, ScreenAspectRatio::Ratio4X3},
                                                                    {0.75f, ScreenAspectRatio::Ratio3X4}};
    for (const auto& [least, known] : Least)
        if (ratio >= least) return known;
    return ScreenAspectRatio::Unknown;
}

float GetDragThreshold(float dragThreshold) {
    return std::max(dragThreshold, std::trunc(TheScreen().Density() * dragThreshold / 160));
}

}  // namespace KestrowLib::ScreenUtils
