/*
 * Fits a layout made for a native resolution to the screen at hand by setting how much of the
 * world the engine's camera shows. Fit derives a scale in pixels per unit from the screen size and
 * the scale mode, and turns it into the camera's half height. It runs on creation, on each Frame
 * and after SetOverride, so a turned or resized screen is picked up without an event. The letter
 * box mode is merely kept here for callers to read and has no part in the fit.
 */
#include "client/screens/legacy_ui/camera/sprite_camera.h"

#include <cmath>

#include "client/screens/legacy_ui/camera/camera_handler.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace KestrowLib {

// The enumerators have no explicit values, so these numbers follow their order in the header; one
// inserted in the middle shifts the rest and needs the same change here.
std::vector<engine::EnumValue> EnumNames(AutoScaleMode*) {
    return {{"None", 0},         {"FitWidth", 1},     {"FitHeight", 2},
            {"FitVisible", 3},   {"StretchToFit", 4}, {"ClosestMultipleOfTwo", 5},
            {"PixelPerfect", 6}, {"Fill", 7}};
}

std::vector<engine::EnumValue> EnumNames(LetterBoxMode*) {
    return {{"DontOverride", 0}, {"UseLetterBox", 1}, {"DontUseLetterBox", 2}};
}

void SpriteCamera::Describe(engine::ClassBuilder<SpriteCamera>& type) {
    type.Base<Component>()
        .Field("nativeResolution", &SpriteCamera::nativeResolution_)
        .Field("turns", &SpriteCamera::turns_)
        .Field("scaleMode", &SpriteCamera::scaleMode_)
        .Field("letterBox", &SpriteCamera::letterBox_);
}

void SpriteCamera::Created() {
    Fit();
    UI::CameraHandler::Instance();  // is there from the first older scene on
}

SpriteCamera* SpriteCamera::Main() {
    const engine::Camera* camera = engine::Camera::Main();
    return camera ? camera->Get<SpriteCamera>() : nullptr;
}

// With turns_ set, 720 x 1280 becomes 1280 x 720 on a screen of an aspect above 1; a square one
// counts as standing.
engine::Vec2 SpriteCamera::NativeResolution() const {
    const bool isLying = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    return turns_ && isLying ? engine::Vec2{nativeResolution_.y, nativeResolution_.x} : nativeResolution_;
}

engine::Rect SpriteCamera::ScreenExtents() const {
    const auto* camera = Get<engine::Camera>();
    return camera ? camera->WorldView() : engine::Rect();
}

// Stays the native size around this object's position, however much more or less the camera shows;
// ScreenExtents tells the latter.
engine::Rect SpriteCamera::NativeScreenExtents() const {
    return engine::Rect::FromCenter(Transform().Position().Xy(), NativeResolution());
}

void SpriteCamera::SetOverride(AutoScaleMode scaleMode, LetterBoxMode letterBox) {
    scaleMode_ = scaleMode;
    letterBox_ = letterBox;
    Fit();
}

void SpriteCamera::Fit() {
    auto* camera = Get<engine::Camera>();
    const engine::Vec2 native = NativeResolution();
    // A native side of zero or less can't be divided by; the camera then keeps the size it had.
    if (!camera || native.x <= 0 || native.y <= 0) return;
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    // For a native 720 x 1280 on 1080 x 2400 pixels, byWidth is 1.5 and byHeight 1.875. FitVisible
    // takes 1.5 and has units to spare above and below; Fill takes 1.875 and cuts the sides.
    const float byWidth = float(screen.Width()) / native.x;
    const float byHeight = float(screen.Height()) / native.y;
    const auto scale = [&] {
        switch (scaleMode_) {
            case AutoScaleMode::None:
            case AutoScaleMode::PixelPerfect:
                return 1.f;
            case AutoScaleMode::FitWidth:
                return byWidth;
            case AutoScaleMode::FitHeight:
                return byHeight;
            case AutoScaleMode::Fill:
                return std::max(byWidth, byHeight);
            case AutoScaleMode::ClosestMultipleOfTwo:
                // Rounds the fitting scale down to a power of two, so that all of it still fits:
                // 1.5 becomes 1, 3 becomes 2 and 0.7 becomes 0.5.
                return std::exp2(std::floor(std::log2(std::min(byWidth, byHeight))));
            case AutoScaleMode::FitVisible:
            case AutoScaleMode::StretchToFit:
                break;
        }
        return std::min(byWidth, byHeight);
    };
    camera->SetLeastWidth(0);
    // Pixels divided by pixels per unit give units: 2400 / 1.5 / 2 is a half height of 800.
    camera->SetHalfHeight(float(screen.Height()) / scale() / 2);
}

}  // namespace KestrowLib
