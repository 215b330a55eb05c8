#pragma once

#include <cstdint>

#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/net/transport/i_game_server_transport.h"

namespace Kestrow::SDK::Services::Feature::Wallet {

/// What the player can pay: `if (!wallet_->HasEnoughCurrency(CurrencyType::Credits, price)) …`. The answers are those
/// of the moment.
class IUserWalletService : public KestrowLib::IOC::IService {
public:
    virtual bool HasEnoughCurrency(KestrowLib::CurrencyType currency, std::int64_t amount) const = 0;
    /// Lives in whole ones.
    virtual std::int64_t CurrencyAmount(KestrowLib::CurrencyType currency) const = 0;
};

class UserWalletService : public IUserWalletService {
public:
    static void Describe(engine::ClassBuilder<UserWalletService>& type);

    bool HasEnoughCurrency(KestrowLib::CurrencyType currency, std::int64_t amount) const override {
        return server_->HasEnoughCurrency(currency, amount);
    }
    std::int64_t CurrencyAmount(KestrowLib::CurrencyType currency) const override {
        return server_->CurrencyAmount(currency);
    }

private:
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerTransport> server_;
};

}  // namespace Kestrow::SDK::Services::Feature::Wallet
