#include "client/shell/scenes/camera_adapter.h"

#include "client/base/util/engine/screen_utils.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {

engine::Rect CameraAdapter::ScreenExtents() const {
    return engine::Application::Current().Get<engine::Screen>().SafeArea();
}

engine::Rect SpriteCameraAdapter::ScreenExtents() const { return ScreenUtils::GetScreenRect(); }

}  // namespace KestrowLib
