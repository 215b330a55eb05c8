/*
 * Hands addresses, mails and clipboard text to the system, and web pages to a popup in the game.
 * Store pages and mails are built as addresses and go through OpenInBrowser, so they meet the same
 * check of the scheme as a web link. Support mails add one more layer: they fill texts from the
 * string tables with data on game, device and player, and then go out as ordinary mail.
 */
#include "client/base/util/text/open_utils.h"

#include <algorithm>
#include <array>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/uri_utils.h"
#include "engine/ports/system_port.h"

namespace KestrowLib::Utils {
namespace {

using Extensions::MiscExt::BuildURL;
using namespace Kestrow::SDK::UriExtensions;

// Store pages need "market" and mails need "mailto"; without them OpenAppStore and OpenMail would
// be refused by OpenInBrowser. The search compares these with a std::string, so by content and not
// by pointer.
constexpr std::array AllowedSchemes = {"http", "https", "mailto", "market"};
constexpr const char* SupportAddress = "support@example.com";  ///< where the string tables have none

}  // namespace

/// Letters to the support hold receipts: the log says no more than what sort of address it was.
void OpenInBrowser(const std::string& url) {
    const auto uri = Uri::Parse(UriUtils::EscapeWhatIsLeft(url));
    // An address that can't be parsed is refused like one with a foreign scheme; testing it first
    // keeps the scheme from being read from nothing.
    if (!uri || std::find(AllowedSchemes.begin(), AllowedSchemes.end(), uri->scheme) == AllowedSchemes.end())
        KWLog::E(CommonLogCategories::Core)("This is no address to open: {0}…", uri ? uri->scheme : "");
    else if (!engine::SystemPort::Current().OpenUrl(uri->ToString()))
        KWLog::E(CommonLogCategories::Core)("The system has nothing to open this with: {0}…", uri->scheme);
}

void OpenInWebView(const std::string& url, const WebViewOptions& options) {
    // The options travel by name, so a key that is changed here has to change wherever the popup's
    // data is read.
    IPopups::Current().Open({.popup = "PopupWebview",
                             .data = {{"url", url},
                                      {"transparent", options.transparent},
                                      {"showCloseButton", options.showCloseButton},
                                      {"showDim", options.showDim},
                                      {"fullscreen", options.fullscreen},
                                      {"enableEscapeKey", options.enableEscapeKey}}});
}

void OpenAppPage() { OpenAppStore(ILocales::Current().Get("game.Android.AppId")); }

void OpenAppStore(const std::string& id) {
    OpenInBrowser(BuildURL("market://details", {{"id", id}, {"hl", ILocales::Current().LocaleCode()}}));
}

void OpenMail(const std::string& sendTo, const std::string& subject, const std::string& body) {
    // The last "@" divides name and domain. Without one the minimum gives the full length, and the
    // whole text is escaped as the name.
    const std::size_t at = std::min(sendTo.rfind('@'), sendTo.size());
    std::string address = UriUtils::EscapeDataString(sendTo.substr(0, at));
    if (at < sendTo.size()) address += "@" + UriUtils::EscapeDataString(sendTo.substr(at + 1));
    OpenInBrowser(BuildURL("mailto:" + address, {{"subject", subject}, {"body", body}}));
}

void SendSupportMail(const std::string& issue, const std::string& subject, const std::string& body) {
    const ILocales& locales = ILocales::Current();
    const IProjectSettings& project = IProjectSettings::Current();
    const IGameClient& player = IGameClient::Current();
    OpenMail(locales.HasKey("Support.Mail") ? locales.Get("Support.Mail") : SupportAddress,
             locales.Get("Support.Mail.Subject",
                         {project.GetDeviceLabel(), project.GetGameName(), project.GetGameId(),
                          player.GameVersionLabel(), project.GetBackofficeEnvironmentLabel(), issue, subject}),
             locales.Get("Support.Mail.Body", {player.GetPlayerName(), player.GetPlayerKestrowId(), body}));
}

void SendPurchaseValidationFailedSupportMail(const IPurchaseReceipt& receipt) {
    const ILocales& locales = ILocales::Current();
    // This text becomes the last value of the general support body, so the receipt and the device
    // details follow the player's name and id.
    const std::string body =
        locales.Get("Support.Mail.ValidationFailed.Body", {receipt.Sku(), receipt.ToString(), receipt.Payload()});
    SendSupportMail("PurchaseValidationFailed", locales.Get("Support.Mail.ValidationFailed.Subject"),
                    body + "\n" + IGameController::Current().GetDeviceInfo() + "\n");
}

void SetClipBoard(const std::string& value) { engine::SystemPort::Current().SetClipboard(value); }

}  // namespace KestrowLib::Utils
