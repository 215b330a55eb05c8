#pragma once

#include "client/screens/web_pages/popup_webview.h"

namespace KestrowLib {

/// The maker's own store, a page over the whole screen. It closes itself; the back key does it too.
class PopupStoreWebview : public PopupWebview {
public:
    static void Describe(engine::ClassBuilder<PopupStoreWebview>& type);

    void Init(bool openInventory, Callback onClosed = {});
    /// "openInventory"
    void ShowData(const engine::Table& data) override;
    bool OnBackButtonPressed() override;

    static std::string BuildUrl(bool openInventory);

protected:
    void OnPageMissing() override;

private:
    void HandleMessageReceived(const std::string& path, const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters);
};

}  // namespace KestrowLib
