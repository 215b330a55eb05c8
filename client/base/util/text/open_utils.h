#pragma once

#include <string>

#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_purchase_receipt.h"

/// What opens outside of the screen that is on: the browser, pages in the game, the store, letters to the support.
namespace KestrowLib::Utils {

/// Only addresses of the web, of mail and of the store; others may start any program on the device and are refused.
void OpenInBrowser(const std::string& url);
void OpenInWebView(const std::string& url, const WebViewOptions& options = {});
inline void OpenMiniGameView(MinigameType type, const std::string& minigameUid, engine::Transform* box = nullptr,
                             PopupCallback onClose = {}, PopupCallback onOpen = {}) {
    IPopups::Current().OpenMiniGameView(type, minigameUid, box, std::move(onClose), std::move(onOpen));
}

/// The game's own page in the store, or that of another app.
void OpenAppPage();
void OpenAppStore(const std::string& id);

/// The system's mail program with everything filled in.
void OpenMail(const std::string& sendTo, const std::string& subject, const std::string& body);
void SendSupportMail(const std::string& issue, const std::string& subject, const std::string& body);

/// For a purchase that the backend didn't accept.
void SendPurchaseValidationFailedSupportMail(const IPurchaseReceipt& receipt);

void SetClipBoard(const std::string& value);

}  // namespace KestrowLib::Utils
