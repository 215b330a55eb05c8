#pragma once

#include <string>

#include "engine/math/rect.h"

namespace KestrowLib {

/// From the widest to the narrowest.
enum class ScreenAspectRatio { Ratio16X9, Ratio16X10, Ratio3X2, Ratio4X3, Ratio3X4, Unknown };
/// How detailed the atlases are.
enum class SpriteAtlasQuality { HD, LD };

/// The player's screen, for layout and for the choice of pictures. Its plain facts are engine::Screen, the main camera
/// is engine::Camera::Main().
namespace ScreenUtils {

// What is seen, in units of the world.

/// Within the letter box, if there is one. Stays the same until the camera or its letter box changes; empty without a
/// camera.
engine::Rect GetScreenRect();
/// Without the letter box.
engine::Rect GetNativeScreenRect();
bool ShouldUseLetterBox();
/// The letter box has changed.
void OnCameraMutatorChanged();

/// The units of the world in one of a canvas that turns with the phone.
float CanvasUnit();

/// In pixels, from the lower left corner.
engine::Vec2 WorldToScreenPoint(engine::Vec3 position);
/// From the resolution that the screens were made for to units.
engine::Vec2 TargetResolutionToScreenRectPoint(engine::Vec2 point);

// Which pictures fit.

/// "1x", "2x" or "4x", by the longest side.
std::string ResolveScreenSpritePlatform();
/// The one that is in use.
std::string CurrentScreenSpritePlatform();
/// Its folder of remote pictures: "mobile", "mobilehd" or "tablethd".
std::string CurrentScreenStaticResourcesPlatform();
float GetLoadingScreenSizeMultiplier();
SpriteAtlasQuality GetPlatformQuality();

// What kind of device it is.

/// In inches; 90 pixels to the inch when the density is unknown.
float GetScreenDiagonal();
bool IsTabletDevice();
bool IsSquareDevice();
/// Of width to height.
ScreenAspectRatio GetAspectRatio(float ratio);
/// How many pixels a finger may move before it drags, for a distance meant for 160 pixels an inch.
float GetDragThreshold(float dragThreshold);

}  // namespace ScreenUtils
}  // namespace KestrowLib
