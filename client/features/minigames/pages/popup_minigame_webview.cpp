#include "client/features/minigames/pages/popup_minigame_webview.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/collections/dictionary_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/screen_queue.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/scenes/scene_mutexes.h"

namespace KestrowLib {

using Kestrow::SDK::Services::WebView::IWebViewInteractionService;
using Kestrow::SDK::WebView::IWebViewClient;
using Kestrow::SDK::WebView::IWebViewMessage;
namespace UriUtils = Kestrow::SDK::UriExtensions::UriUtils;

void PopupMiniGameWebview::Describe(engine::ClassBuilder<PopupMiniGameWebview>& type) { type.Base<PopupWebview>(); }

void PopupMiniGameWebview::Open(const std::string& minigameUid) {
    const auto init = [minigameUid](PopupMiniGameWebview& popup) {
        popup.Init(MinigameType::MiniGamePopup, minigameUid);
    };
    OpenWebview<PopupMiniGameWebview>(engine::Delegate<void(PopupMiniGameWebview&)>::Free(init));
}

std::string PopupMiniGameWebview::BuildUrl(const char* page, const std::string& minigameUid) {
    const std::string server = UriUtils::GetCDNRoot();
    const auto* const audio = AudioManager::Instance();
    const bool isProduction = ProjectSettings::GetBackOfficeEnvironment() == BackOfficeEnvironment::Production;
    const std::pair<const char*, std::string> query[] = {
        {"idVideoGame", std::to_string(ProjectSettings::GetGameId())},
        {"gameName", ProjectSettings::GetGameName()},
        {"environment", ProjectSettings::GetEnvironmentLabel()},
        {"sound", audio && audio->IsSfxEnabled() ? "true" : "false"},
        {"version", std::to_string(DownloadController::CacheVersion)},
        {"serverVersion", std::to_string(Settings::DefaultGameServerSettings::Current().CacheVersion)},
        {"gameVersion", std::to_string(ProjectSettings::GetGameVersion())},
        {"locale", ILocales::Current().LocaleCode()},
        {"animations", "false"},
        {"context", isProduction ? "true" : "false"},
        {"loadGames", minigameUid},
        {"cdnPath", server},
        {"webPath", ProjectSettings::GetGameHost()},
    };
    std::string url = server + "/" + page;
    char before = '?';
    for (const auto& [name, value] : query) {
        if (value.empty()) continue;
        url += before + std::string(name) + "=" + UriUtils::EscapeDataString(value);
        before = '&';
    }
    return url;
}

void PopupMiniGameWebview::ShowData(const engine::Table& data) {
    using namespace Extensions::MiscExt;
    Init(MinigameType(GetInt(data, "type", 0)), GetString(data, "uid"));
}

void PopupMiniGameWebview::Init(MinigameType type, const std::string& minigameUid) {
    type_ = type;
    Options options;
    options.transparent = true;
    options.showDim = options.enableEscapeKey = IsOwnPopup();
    PopupWebview::Init(BuildUrl(type == MinigameType::MiniTandrelSlot ? MiniTandrelSlotUrl : MiniGameUrl, minigameUid),
                       options);
    if (IsClosing()) return;
    interaction_ = IOC::ActiveContainer::Resolve<IWebViewInteractionService>()->BuildInteraction(*Webview());
    Webview()->OnMessageReceived +=
        Kestrow::SDK::WebView::MessageHandler::Of<&PopupMiniGameWebview::HandleMessageReceived>(this);
    Webview()->OnWebViewLoadComplete +=
        Kestrow::SDK::WebView::LoadCompleteDelegate::Of<&PopupMiniGameWebview::OnLoaded>(this);
}

void PopupMiniGameWebview::ChangeVisibility(bool visible) {
    if (IsOwnPopup()) PopupWebview::ChangeVisibility(visible);
}

void PopupMiniGameWebview::OnPopupNewVisibilityChanged(Popup& popup, bool visible) {
    if (IsOwnPopup()) PopupWebview::OnPopupNewVisibilityChanged(popup, visible);
}

void PopupMiniGameWebview::OnLateUpdate() {
    PopupWebview::OnLateUpdate();
    if (!IsOwnPopup() && !IsClosing()) UpdateVisibility();
}

void PopupMiniGameWebview::UpdateVisibility() {
    const bool isFree = SceneMutexes::Current().MiniGame.IsOpen() && !Kestrow::SDK::Views::IsScreenCovered();
    if (!Webview() || Webview()->Visible() == isFree) return;
    SetPopupVisible(isFree);
    Webview()->SetVisible(isFree);
}

/// Wherever the page has led by now: only our own server's pages get the login. One that takes it has a way out itself.
void PopupMiniGameWebview::OnLoaded(IWebViewClient&, int status, const std::string&) {
    if (status >= 400 || IsClosing() || !Settings::WebPageSettings::MayGetLogin(Webview()->PageAddress())) return;
    const std::string token = IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->GetCachedAuthTokenString();
    const auto onAnswer = [this](bool arrived) {
        if (Button* const close = GetChildButton("ButtonClose"); close && arrived) close->Object().SetActive(false);
    };
    interaction_->SendEvent("token", {{"token", token}}, {*this, onAnswer});
}

void PopupMiniGameWebview::HandleMessageReceived(const std::string& path, const IWebViewMessage::Data& parameters) {
    KWLog::L(CommonLogCategories::WebView)("Handling message from PopupMiniGameWebview: {0}", path);
    if (path != "minigame") return;
    using Kestrow::SDK::Extensions::DictionaryExtensions::Get;
    const std::string type = Get(parameters, "type", std::string()), value = Get(parameters, "value", std::string());
    if (type == "fullscreen" && value == "true") Webview()->SetFullScreen(true);
    if (type == "noCurrency") ProcessNoCurrency(value == "coins");
    if (type == "close") CleanUpAndClose();
}

void PopupMiniGameWebview::ProcessNoCurrency(bool coins) {
    constexpr int NoCoins = 2, NoCredits = 15;
    const std::string text =
        ILocales::Current().Get("PopupSystem.ErrorMessage." + std::to_string(coins ? NoCoins : NoCredits));
    const auto init = [coins, text](PopupSystem& popup) { popup.Init(text, {.type = coins ? NoCoins : NoCredits}); };
    OpenPopup<PopupSystem>(PopupLoaded<PopupSystem>::Free(init));
    CleanUpAndClose();
}

}  // namespace KestrowLib
