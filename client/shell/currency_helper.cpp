#include "client/shell/currency_helper.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_pet_energy.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/scenes/current_scene.h"

namespace TandrelRudivirod::Presentation::Helpers::CurrencyHelper {
namespace {

using KestrowLib::CurrencyType;

const KestrowLib::UserVariables& Wallet() {
    static const KestrowLib::UserVariables nobody;
    const auto* const wallet = KestrowLib::IGameClient::Current().PlayerVariables();
    return wallet ? *wallet : nobody;
}

/// `sold`: in the store, as something of its own.
bool Check(const char* decisionPoint, std::int64_t price, std::int64_t amount, bool send, const ClientData& build,
           CurrencyType sold = CurrencyType::None) {
    const bool isEnough = amount >= price;
    if (isEnough || !send) return isEnough;
    engine::Table data = build ? build() : engine::Table();
    auto* const scene = KestrowLib::CurrentScene::Get();
    data.Set("scene", scene ? scene->GetSceneName() : std::string());
    data.Set("amount_needed", price);
    data.Set("amount_wallet", amount);
    if (KestrowLib::ICampaigns::HasCurrent())
        KestrowLib::ICampaigns::Current().KnockDecisionPoint(decisionPoint, data);
    else if (sold != CurrencyType::None)
        KestrowLib::IStore::Current().OpenWithCurrency(sold);
    return false;
}

}  // namespace

CurrencyChecker GetCurrencyChecker(CurrencyType currency) {
    switch (currency) {
        case CurrencyType::Coins:
            return CheckForCoins;
        case CurrencyType::Credits:
            return CheckForCredits;
        case CurrencyType::Generic2:
            return CheckForPetXp;
        default:
            return nullptr;
    }
}

bool CheckForCoins(std::int64_t price, bool send, const ClientData& clientData) {
    return Check("NO_COINS", price, Wallet().Coins, send, clientData, CurrencyType::Coins);
}
bool CheckForCredits(std::int64_t price, bool send, const ClientData& clientData) {
    return Check("NO_CREDITS", price, Wallet().Credits, send, clientData, CurrencyType::Credits);
}
bool CheckForEnergy(std::int64_t price, bool send, const ClientData& clientData) {
    return Check("NO_ENERGY", price, KestrowLib::IPetEnergy::Current().CurrentEnergy(), send, clientData);
}
bool CheckForPetXp(std::int64_t price, bool send, const ClientData& clientData) {
    const auto balance = Wallet().CustomCurrencies.find(CurrencyType::Generic2);
    if (balance == Wallet().CustomCurrencies.end()) return false;
    return Check("NO_PROTECTOR_XP", price, balance->second.amount, send, clientData);
}

}  // namespace TandrelRudivirod::Presentation::Helpers::CurrencyHelper
