/*
 * Registers the page popups, their widget and their settings as engine types, puts the web view
 * services into the container, and offers both steps to the program as Subsystems::WebPages.
 */
#include "client/base/core/ioc/bucket.h"
#include "client/screens/web_pages/popup_webview.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<PopupWebview, PopupAdWebview, WidgetWebview, Settings::WebPageSettings>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace Kestrow::SDK::Services::WebView;
    using namespace Kestrow::SDK::WebView;
    services.Add<IWebViewComponent, WebViewComponent>()
        .Add<IWebViewService, WebViewService>()
        .Add<IWebViewInteractionService, NativeWebViewInteractionService>();
    // Apply writes into the rules of the current application, so it is left out where none exists.
    if (engine::Application::Exists()) KestrowLib::Settings::WebPageSettings::Apply();
}

}  // namespace

const Subsystem Subsystems::WebPages{.addTypes = AddTypes, .addServices = AddServices};
