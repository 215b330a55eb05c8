#pragma once

#include "client/features/buying/purchases/products.h"
#include "client/screens/web_pages/popup_webview.h"

namespace KestrowLib {

/// The checkout of the web: what the page says last is how the purchase has ended. Whoever closes it before has bought
/// nothing.
class PopupBoacompraWebview : public PopupWebview {
public:
    using PurchaseResult = Services::InApps::PurchaseResult;
    using OnCompleted = engine::Delegate<void(PurchaseResult)>;

    static void Describe(engine::ClassBuilder<PopupBoacompraWebview>& type);

    /// The form goes to the address. Called back once, when the popup is gone.
    void Init(const std::string& url, const std::string& form, OnCompleted onCompleted);
    bool OnBackButtonPressed() override;

private:
    void OnMessageReceived(const std::string& name, const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters);
    void OnClose();

    OnCompleted onCompleted_;
    PurchaseResult paymentResult_ = PurchaseResult::UserCancelled;
};

}  // namespace KestrowLib
