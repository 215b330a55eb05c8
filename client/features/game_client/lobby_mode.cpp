#include "client/features/game_client/lobby_mode.h"

#include "client/base/core/ioc/active_container.h"
#include "client/screens/legacy_ui/scenes/lobby_window.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/login_extra_params.h"
#include "client/shell/scenes/current_scene.h"

namespace TandrelRudivirod::Domain::Lobby {

using KestrowLib::Read;

namespace Requests = KestrowLib::GameRequests;

void LobbyMode::Describe(engine::ClassBuilder<LobbyMode>& type) {
    type.Implements<ILobbyMode>()
        .Inject(&LobbyMode::server_)
        .Inject(&LobbyMode::connection_)
        .Inject(&LobbyMode::views_);
}

void LobbyMode::PostInjection() {
    using Handler = KestrowLib::ServerExtensionHandler;
    const std::pair<const char*, Handler> handlers[] = {
        {"lobby.levelUp", Handler::Of<&LobbyMode::OnLevelUp>(this)},
        {"lobby.changeServer", Handler::Of<&LobbyMode::OnChangeServer>(this)},
        {"currency.packs", Handler::Of<&LobbyMode::OnCurrencyPacks>(this)},
        {"lobby.payment", Handler::Of<&LobbyMode::OnPayment>(this)},
        {"currency.onUserPayment", Handler::Of<&LobbyMode::OnUserPayment>(this)},
        {"currency.userPayments", Handler::Of<&LobbyMode::OnUserPayments>(this)},
        {"lobby.window", Handler::Of<&LobbyMode::OnWindow>(this)},
        // This lobby has no window for it. Without a listener it would wait for one.
        {"room.invite", Handler::Free([](const Payload&) {})},
    };
    auto& events = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IServerEvents>().Service();
    for (const auto& [name, handler] : handlers) events.SubscribeToServerExtension(*this, name, handler);
}

// What the server tells

void LobbyMode::OnLevelUp(const Payload& params) {
    if (params) LevelUpReceived.InvokeSafe(params);
}

void LobbyMode::OnCurrencyPacks(const Payload& params) {
    if (!params.ContainsKey("zone")) CurrencyPacksReceived.InvokeSafe(params);
}

/// Where the notice doesn't carry the payment itself, it is asked for.
void LobbyMode::OnUserPayment(const Payload& params) {
    if (KestrowLib::Settings::DefaultGameServerSettings::Current().Options.UseLobbyPayments)
        return RequestUserPayments(0, 1);
    if (Read::GetLong(params, "idReceiver", 0) == GetPlayerKestrowId()) NotifyPayment(params);
}

void LobbyMode::OnUserPayments(const Payload& params) {
    if (!Read::GetArray(params, "payments", {}).IsEmpty()) NotifyPayment(params);
}

/// Older lobbies show it in their own way.
void LobbyMode::OnWindow(const Payload& params) {
    KestrowLib::LobbyWindow window(params);
    if (!window.SaysSomething() || dynamic_cast<KestrowLib::SpriteScene*>(KestrowLib::CurrentScene::Get())) return;
    window.HoldBack();
    using Kestrow::SDK::Views::GenericPopup;
    GenericPopup::GenericPopupParams notice;
    notice.Message = window.Text();
    notice.OnClosed = engine::Delegate<void()>::Free([window] { window.GiveBack(); });
    const auto request = views_->CreateViewRequest<GenericPopup>();
    request->AddViewParameter(GenericPopup::PARAMS_KEY, notice);
    Kestrow::SDK::Views::ScreenQueue::Current().Add(views_.Service(), request, KestrowLib::ScreenMoment::InLobby);
}

void LobbyMode::OnChangeServer(const Payload& params) {
    const Payload host = Read::GetObject(params, "server", params);
    if (!host.ContainsKey("host") || !host.ContainsKey("port") || !host.ContainsKey("id")) return;
    KestrowLib::LoginExtraParams::Current() = Read::GetObject(params, "loginParams", nullptr);
    const auto clear = [](bool) { KestrowLib::LoginExtraParams::Current() = nullptr; };
    connection_->MigrateHost(Read::GetShort(host, "id", -1), engine::Delegate<void(bool)>::Free(clear));
}

// Requests

void LobbyMode::RequestUserProfile(std::int64_t user, const std::optional<std::string>& zone) {
    Requests::RequestUserProfile(user, zone);
}

void LobbyMode::RequestIfHasReward(const std::string& action, std::int32_t usages) {
    Requests::RequestHaveRewardAction(action, usages);
}

void LobbyMode::RequestCurrencyPacks(std::int32_t currency, const std::string& paymentMethod,
                                     const std::string& country, const std::string& zone) {
    using KestrowLib::IfAny;
    constexpr KestrowLib::GameRequest<std::string, std::int32_t, std::string, std::string> packs{
        "currency.packs", {"pm", "ct", IfAny("country"), IfAny("zone")}};
    packs(paymentMethod.empty() ? KestrowLib::ProjectSettings::GetPaymentPlatform() : paymentMethod, currency, country,
          zone);
}

void LobbyMode::RequestUserPayments(std::int32_t first, std::int32_t most, std::int64_t from, std::int64_t until) {
    Requests::RequestUserPayments(first, most, from, until);
}

}  // namespace TandrelRudivirod::Domain::Lobby
