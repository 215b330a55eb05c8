#include "client/core/ioc/bucket.h"
#include "client/device/native/mobile_input.h"
#include "client/device/native/web_player_plugins.h"
#include "client/device/webview/popup_webview.h"
#include "client/device/webview/web_page_settings.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<KestrowPlugin::MobileInput, KestrowPlugin::WebGL::KWWebLocalStoragePlugin>();
    types.Add<PopupWebview, PopupAdWebview, WidgetWebview, Settings::WebPageSettings>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace Kestrow::SDK::Services::WebView;
    using namespace Kestrow::SDK::WebView;
    services.Add<IWebViewComponent, WebViewComponent>()
        .Add<IWebViewService, WebViewService>()
        .Add<IWebViewInteractionService, NativeWebViewInteractionService>();
    if (engine::Application::Exists()) KestrowLib::Settings::WebPageSettings::Apply();
}

}  // namespace

const Subsystem Subsystems::Device{.addTypes = AddTypes, .addServices = AddServices};
