#include "client/features/buying/web_payments/fortumo_payment_manager.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/web_pages/popup_webview.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/payments_server_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib::Model::FortumoPayment {
namespace {

/// Signed by the backend for this player.
struct FortumoPaywallInfo : ServerObjectWrapper<FortumoPaywallInfo> {
    std::string Sig, Cuid, ServiceId, CreditName;

    void UpdateObject(const ServerObject& source) {
        Sig = source.GetString("sig");
        Cuid = source.GetString("cuid");
        ServiceId = source.GetString("service_id");
        CreditName = source.GetString("credit_name");
    }
};

std::string AddressOf(const FortumoPaywallInfo& info) {
    const std::string& base = Settings::PaymentsServerSettings::Current().FortumoConfiguration.Url;
    const std::string service = Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString(info.ServiceId);
    return Extensions::MiscExt::BuildURL(base + "/" + service,
                                         {{"credit_name", info.CreditName}, {"cuid", info.Cuid}, {"sig", info.Sig}});
}

/// In the layer of the other checkout: what makes room for something else leaves it to whoever is paying.
void OpenPage(const std::string& address) {
    const auto init = [address](PopupWebview& page) {
        page.Get<SortingLayer>()->SetLayer("System popups");
        page.Init(address, {});
    };
    PopupWebview::OpenWebview<PopupWebview>(engine::Delegate<void(PopupWebview&)>::Free(init));
}

}  // namespace

bool FortumoPaymentManager::IsOffered() {
    return Settings::PaymentsServerSettings::Current().FortumoConfiguration.Enabled;
}

engine::Task<> FortumoPaymentManager::RequestOpenFortumoPaywall() {
    const LoadingCover cover;
    const engine::Ref place(CurrentScene::Get());
    const std::string game = std::to_string(ProjectSettings::GetGameId());
    const std::string player = std::to_string(IGameClient::Current().GetPlayerKestrowId());
    try {
        const std::string path = RESTClient::MakePath("/payment/fortumo/info/{0}/{1}", {game, player});
        const FortumoPaywallInfo info = co_await Backend::GetOnce<FortumoPaywallInfo>(path);
        if (place) OpenPage(AddressOf(info));  // else the player sits at a table
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::Store)("The page for phone bills can't be opened: {0}", error.what());
        const ILocales& locales = ILocales::Current();
        IToasts::Current().FireErrorToast(locales.Get("Shop.Unreachable.Title"),
                                          locales.Get("PopupError.PurchaseStoreNotReady.ANDROID"));
    }
}

}  // namespace KestrowLib::Model::FortumoPayment
