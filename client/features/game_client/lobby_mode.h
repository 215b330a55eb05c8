#pragma once

#include <memory>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/screens/views/ui_view_service.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/shell/neighbours/i_lobby_mode.h"

namespace TandrelRudivirod::Domain::Lobby {

/// Hears the game server for the lobby as long as the program runs.
class LobbyMode : public ILobbyMode, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<LobbyMode>& type);
    void PostInjection() override;

    std::int64_t GetPlayerKestrowId() const override { return server_->GetPlayerKestrowId(); }
    std::string GetPlayerNickName() const override { return server_->GetPlayerNickName(); }

    void RequestUserProfile(std::int64_t user, const std::optional<std::string>& zone) override;
    void RequestIfHasReward(const std::string& action, std::int32_t usages) override;
    void RequestCurrencyPacks(std::int32_t currency, const std::string& paymentMethod, const std::string& country,
                              const std::string& zone) override;
    void RequestUserPayments(std::int32_t first, std::int32_t most, std::int64_t from = 0, std::int64_t until = 0);
    void NotifyPayment(const Payload& payment) const { PaymentReceived.InvokeSafe(payment); }

private:
    void OnLevelUp(const Payload& params);
    void OnCurrencyPacks(const Payload& params);
    void OnPayment(const Payload&) { RequestUserPayments(0, 1); }
    void OnUserPayment(const Payload& params);
    void OnUserPayments(const Payload& params);
    void OnChangeServer(const Payload& params);
    void OnWindow(const Payload& params);

    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionStateService> connection_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
};

}  // namespace TandrelRudivirod::Domain::Lobby
