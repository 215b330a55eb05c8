#pragma once

#include <vector>

#include "client/base/core/neighbours/legacy_widgets.h"
#include "engine/scene/component.h"
#include "engine/types/type.h"

namespace KestrowLib {

/// How a screen that was made for one size fits another one.
enum class AutoScaleMode {
    None,
    FitWidth,
    FitHeight,
    FitVisible,            ///< all of it is seen
    StretchToFit,          ///< as FitVisible: pictures are never distorted
    ClosestMultipleOfTwo,  ///< … at half, once, twice … its size
    PixelPerfect,
    Fill,  ///< nothing beside it is seen
};
std::vector<engine::EnumValue> EnumNames(AutoScaleMode*);

using LetterBoxMode = IScreenFit::LetterBox;
std::vector<engine::EnumValue> EnumNames(LetterBoxMode*);

/// Beside the camera of an older scene: shows a screen of the native resolution, one unit for each of its pixels, on
/// whatever the device has. One that "turns" lies down with the phone, for scenes that arrange themselves anew then.
class SpriteCamera : public engine::Component, public IScreenFit {
public:
    static void Describe(engine::ClassBuilder<SpriteCamera>& type);

    /// The one on the main camera, or none.
    static SpriteCamera* Main();

    engine::Vec2 NativeResolution() const;
    /// What is seen, in units.
    engine::Rect ScreenExtents() const;
    AutoScaleMode ScaleMode() const { return scaleMode_; }
    void SetOverride(AutoScaleMode scaleMode, LetterBoxMode letterBox);

    engine::Rect NativeScreenExtents() const override;
    engine::Vec2 TargetResolution() const override { return NativeResolution(); }
    LetterBox GetLetterBox() const override { return letterBox_; }

protected:
    void Created() override;
    int PassOrder() const override { return -1001; }  // before canvases take its size
    void Frame() override { Fit(); }

private:
    void Fit();

    engine::Vec2 nativeResolution_{720, 1280};
    bool turns_ = false;
    AutoScaleMode scaleMode_ = AutoScaleMode::FitVisible;
    LetterBoxMode letterBox_ = LetterBoxMode::DontOverride;
};

}  // namespace KestrowLib
