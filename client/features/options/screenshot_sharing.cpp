/*
 * Takes a picture of the screen at the tap of a button and offers it for sharing. TakePicture is a
 * coroutine that captures, saves a PNG, flashes, and then opens the popup with both the image in
 * memory and the path of the file. The popup shows the image and fits its card to it, while Share
 * passes on the path; a picture that couldn't be saved therefore doesn't open the popup.
 */
#include "client/features/options/screenshot_sharing.h"

#include <algorithm>

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/share_controller.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/gfx/screen_capture.h"
#include "engine/gfx/texture.h"
#include "engine/scene/rect_transform.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr const char* SCREENSHOT_FILE_NAME = "screenshot.png";
constexpr float FlashSeconds = 0.15f;
/// So many times the picture is smaller than the screen.
constexpr float Reduction = 2.2f, ReductionOnTablets = 3;

}  // namespace

void WidgetButtonScreenshot::Describe(engine::ClassBuilder<WidgetButtonScreenshot>& type) { type.Base<Button>(); }

void WidgetButtonScreenshot::OnStart() {
    Button::OnStart();
    OnTouched = Callback(*this, [this](Button&) { TakePicture(); });
    // Read once, at the start: a later change in the room's answer doesn't bring the button back
    // or hide it.
    Object().SetActive(!RoomInfo::Current().HidesButtons());
}

engine::Task<> WidgetButtonScreenshot::TakePicture() {
    engine::Application& app = engine::Application::Current();
    const auto take = app.Get<engine::ScreenCapture>().take;
    // Where no capture function is set, a tap does nothing and the button stays enabled.
    if (!take) co_return;
    // Disabled until the flash is over, so that a second tap can't begin another capture
    // meanwhile.
    Enable(false);
    // Waits until the frame is fully drawn before reading it. The flash has to come after the
    // capture, or its shape would be in the picture.
    co_await engine::EndOfFrame();
    const auto picture = std::make_shared<engine::Image>(take());
    const std::string path = app.Settings().data + "/" + SCREENSHOT_FILE_NAME;
    const bool isSaved = picture->SavePng(path);
    Flash();
    co_await engine::Delay(FlashSeconds);
    Enable(true);
    if (!isSaved) co_return;
    // Shares ownership of the picture and copies the path, so both are still there if the popup is
    // set up after this coroutine has ended.
    const auto setUp = [picture, path](PopupShareScreenshot& popup) { popup.Init(*picture, path); };
    OpenPopupUnique<PopupShareScreenshot>(PopupLoaded<PopupShareScreenshot>::Free(setUp));
}

void WidgetButtonScreenshot::Flash() {
    engine::SceneObject& flash = engine::SceneObject::Create("ScreenshotDim");
    auto& shape = flash.Add<engine::ShapeRenderer>();
    shape.SetSortingLayer("System popups");
    shape.SetSize({10'000, 10'000});  // beyond every screen
    RunAction(NodeActionFadeOut::Create(FlashSeconds)->OnFinish({*this, [&flash](NodeAction&) { flash.Destroy(); }}),
              flash);
}

void PopupShareScreenshot::Describe(engine::ClassBuilder<PopupShareScreenshot>& type) {
    type.Base<Popup>().Field("placeholder", &PopupShareScreenshot::placeholder_);
}

void PopupShareScreenshot::Init(const engine::Image& picture, std::string path) {
    path_ = std::move(path);
    const auto sprite = engine::Sprite::Whole(std::make_shared<engine::Texture>("screenshot", picture));
    placeholder_->SetSprite(sprite);
    FitTo(picture);
    GetChildButton("ButtonClose")->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    GetChildButton("ButtonShare")->OnTouched += Button::Callback(*this, [this](Button&) { Share(); });
}

void PopupShareScreenshot::FitTo(const engine::Image& picture) {
    auto* const scene = CurrentScene::Get();
    const auto ratio = scene ? scene->BaseScene().AspectRatio : ScreenAspectRatio::Unknown;
    const bool isTablet = ratio == ScreenAspectRatio::Ratio4X3 || ratio == ScreenAspectRatio::Ratio3X4;
    // On a screen 1100 high the picture becomes 1100 / 2.2 = 500 high, and an image of 2200 x 1100
    // then 1000 wide. With a frame of 400 x 300 the card grows by 600 x 200. Without a scene the
    // ratio is unknown and counts as no tablet.
    const float height = ScreenUtils::GetScreenRect().height / (isTablet ? ReductionOnTablets : Reduction);
    // The lower bound of 1 keeps an image without height from causing a division by zero.
    const engine::Vec2 wanted{height * float(picture.width) / float(std::max(picture.height, 1)), height};
    auto* const card = Transform().AsRect();
    const auto* const frame = placeholder_->Transform().AsRect();
    if (card && frame) card->SetSizeDelta(card->SizeDelta() + wanted - frame->Size());  // what is around it stays
}

void PopupShareScreenshot::Share() {
    const ILocales& texts = ILocales::Current();
    const std::string game = texts.Get("Locales.Games.Rudivirod.Name");
    const std::string link = texts.Get("App.Android.URL", {ProjectSettings::GetGameHost()});
    KestrowPlugin::ShareController::ShareScreenShot(path_, texts.Get("FacebookFeed.placeholder1-title", {game}),
                                                    texts.Get("FacebookFeed.placeholder1-body_url", {game, link}));
}

}  // namespace KestrowLib
