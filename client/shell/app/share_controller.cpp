#include "client/shell/app/share_controller.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_missions.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/gfx/screen_capture.h"
#include "engine/ports/system_port.h"
#include "engine/tasks/scheduler.h"

namespace KestrowPlugin::ShareController {

void Share(const Content& content) {
    const std::string body = content.text.empty() ? content.url : content.text + " " + content.url;
    engine::SystemPort& system = engine::SystemPort::Current();
    system.Share({body, content.subject, content.title, content.imagePath});
    if (!content.url.empty() && !system.ShowsWhatIsShared())
        KestrowLib::IToasts::Current().FireInfoToast("", KestrowLib::ILocales::Current().Get("Share.LinkCopied"));
}

void ShareUrl(const std::string& url, const std::string& title) {
    Share({.url = url, .title = title});
    KestrowLib::IMissions::Current().OnInvitationShared();
}

engine::Task<> CaptureScreenshotAndShare(std::string text, std::string title) {
    engine::Application& app = engine::Application::Current();
    const auto take = app.Get<engine::ScreenCapture>().take;
    if (!take) co_return;
    co_await engine::EndOfFrame();
    const std::string path = app.Settings().data + "/screenshot.png";
    if (take().SavePng(path)) ShareScreenShot(path, title, text);
}

void ShareGameLink(const std::string& gameHost, const std::string& gameName) {
    ShareUrl(gameHost + "/home/game/" + gameName + "/redirect", gameName);
}

}  // namespace KestrowPlugin::ShareController
