#include "client/features/buying/web_payments/popup_store_webview.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/uri_utils.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_toasts.h"

namespace KestrowLib {

void PopupStoreWebview::Describe(engine::ClassBuilder<PopupStoreWebview>& type) { type.Base<PopupWebview>(); }

std::string PopupStoreWebview::BuildUrl(bool openInventory) {
    const auto& settings = Settings::DefaultGameServerSettings::Current();
    const std::string content = Kestrow::SDK::UriExtensions::UriUtils::GetCDNUrl();
    const std::string page = content + "/" + settings.Configuration.ItemStoreServerUrl;
    const bool mayGetLogin = Settings::WebPageSettings::MayGetLogin(page);
    const auto flag = [](bool isOn) { return isOn ? "true" : "false"; };
    return Extensions::MiscExt::BuildURL(page,
                                         {{"kestrowToken", mayGetLogin ? ConnectionHelpers::GetAuthTokenString() : ""},
                                          {"idVideoGame", std::to_string(IGameClient::Current().IdVideoGame())},
                                          {"gameName", ProjectSettings::GetGameName()},
                                          {"environment", ProjectSettings::GetEnvironmentLabel()},
                                          {"sound", flag(Settings::AudioUserSettings::Current().IsSfxEnabled())},
                                          {"version", std::to_string(DownloadController::CacheVersion)},
                                          {"serverVersion", std::to_string(settings.CacheVersion)},
                                          {"gameVersion", std::to_string(ProjectSettings::GetGameVersion())},
                                          {"locale", ILocales::Current().LocaleCode()},
                                          {"cdnPath", content},
                                          {"webPath", ProjectSettings::GetGameHost()},
                                          {"openInventory", flag(openInventory)}});
}

void PopupStoreWebview::ShowData(const engine::Table& data) {
    Init(Extensions::MiscExt::GetBool(data, "openInventory"));
}

void PopupStoreWebview::Init(bool openInventory, Callback onClosed) {
    ConfigurePopupSettings(false, false, true, std::move(onClosed));
    ConfigureWidgetWebview(true, true);
    const auto onMessage = Kestrow::SDK::WebView::MessageHandler::Of<&PopupStoreWebview::HandleMessageReceived>(this);
    widgetWebview_->OnMessageReceived.Remove(onMessage);
    widgetWebview_->OnMessageReceived += onMessage;
    widgetWebview_->SetShowSpinnerWhenLoading(true);
    widgetWebview_->LoadUrl(BuildUrl(openInventory));
    ChangeVisibility(true);
}

void PopupStoreWebview::OnPageMissing() {
    const ILocales& locales = ILocales::Current();
    IToasts::Current().FireErrorToast(locales.Get("Shop.Unreachable.Title"), locales.Get("Shop.Unreachable"));
}

bool PopupStoreWebview::OnBackButtonPressed() {
    CleanUpAndClose();
    return true;
}

void PopupStoreWebview::HandleMessageReceived(const std::string& path,
                                              const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters) {
    KWLog::L(CommonLogCategories::WebView)("Handling message from PopupStoreWebview: {0}", path);
    const auto type = parameters.find("type");
    if (type == parameters.end()) return;
    if (type->second == "reconnect") IGameClient::Current().Reconnect();
    if (type->second == "close") CleanUpAndClose();
}

}  // namespace KestrowLib
