#include "client/features/minigames/pages/popup_supplier_sample.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/web_pages/widget_webview.h"
#include "engine/data/json.h"

namespace KestrowLib {

void PopupSupplierSample::Describe(engine::ClassBuilder<PopupSupplierSample>& type) {
    type.Base<Popup>().Inject(&PopupSupplierSample::commands_).Field("view", &PopupSupplierSample::view_);
}

void PopupSupplierSample::OnAwake() {
    Popup::OnAwake();
    commands_->Register<&PopupSupplierSample::OnReady>(this);
    commands_->Register<&PopupSupplierSample::OnBalance>(this);
    commands_->Register<&PopupSupplierSample::OnShort>(this);
    commands_->Register<&PopupSupplierSample::OnLobby>(this);
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnChildTouched("ButtonReload", [this] { view_->ReloadView(); });
}

void PopupSupplierSample::OnStart() {
    constexpr int InFront = 50;
    Popup::OnStart();
    view_->Initialize(Kestrow::SDK::UriExtensions::UriUtils::GetCDNRoot() + "/pages/supplier.html");
    if (auto* const page = view_->Get<WidgetWebview>())
        page->SetSorting(Extensions::MiscExt::GetSortingLayer(GetChildButton("ButtonClose")), DefaultZ() + InFront);
    view_->ShowWebView();
}

void PopupSupplierSample::Tell(const std::string& news, const GameSuppliersPageEvent& event) {
    const std::string data = event.Data.IsEmpty() ? std::string() : engine::WriteJson(event.Data).value_or("");
    SetChildText("Heard", news + " " + data);
}

}  // namespace KestrowLib
