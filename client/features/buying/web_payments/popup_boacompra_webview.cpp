#include "client/features/buying/web_payments/popup_boacompra_webview.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/ui/web_view.h"

namespace KestrowLib {
namespace {

constexpr CommonLogCategories Log = CommonLogCategories::Store;

Services::InApps::PurchaseResult ResultOf(const std::string& number) {
    using Services::InApps::PurchaseResult;
    if (number == "1") return PurchaseResult::Success;
    return number == "2" ? PurchaseResult::UserCancelled : PurchaseResult::Unknown;
}

}  // namespace

void PopupBoacompraWebview::Describe(engine::ClassBuilder<PopupBoacompraWebview>& type) { type.Base<PopupWebview>(); }

void PopupBoacompraWebview::Init(const std::string& url, const std::string& form, OnCompleted onCompleted) {
    onCompleted_ = std::move(onCompleted);
    ConfigurePopupSettings(true, true, true, Callback(*this, [this](Popup&) { OnClose(); }));
    ConfigureWidgetWebview(false, true);
    widgetWebview_->SetShowSpinnerWhenLoading(true);
    widgetWebview_->OnMessageReceived +=
        Kestrow::SDK::WebView::MessageHandler::Of<&PopupBoacompraWebview::OnMessageReceived>(this);
    if (!engine::WebView::MayShow(url)) {
        KWLog::E(Log)("[BoaCompra] The checkout lies at an unknown place");
        paymentResult_ = PurchaseResult::ProductUnavailable;
        return CleanUpAndClose();
    }
    widgetWebview_->PostUrl(url, form);
    ChangeVisibility(true);
}

void PopupBoacompraWebview::OnMessageReceived(const std::string& name,
                                              const Kestrow::SDK::WebView::IWebViewMessage::Data& parameters) {
    KWLog::L(Log)("[BoaCompra] Received message: {0}", name);
    const auto command = parameters.find("command"), result = parameters.find("resultPayment");
    if (name != "payment") return KWLog::W(Log)("[BoaCompra] Ignoring message: {0}", name);
    if (command == parameters.end()) return KWLog::W(Log)("[BoaCompra] Ignoring message without a command argument");
    if (command->second == "webview.close") return CleanUpAndClose();
    if (command->second != "webview.onLoad") return;
    if (result == parameters.end()) return KWLog::W(Log)("[BoaCompra] Error getting resultPayment value");
    paymentResult_ = ResultOf(result->second);
}

bool PopupBoacompraWebview::OnBackButtonPressed() {
    CleanUpAndClose();
    return true;
}

void PopupBoacompraWebview::OnClose() { Take(onCompleted_)(paymentResult_); }

}  // namespace KestrowLib
