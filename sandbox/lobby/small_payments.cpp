#include "sandbox/lobby/small_payments.h"

#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerObject;

constexpr struct {
    const char* reason;
    std::int64_t coins;
} SmallPayments[] = {{"tipsStewardess", 900}, {"campaign.christmasLottery", 20000}};

std::optional<GameServerObject> Pay(Account& account, const GameServerObject& params) {
    const auto* reason = params.Find<std::string>("reason");
    for (const auto& [name, coins] : SmallPayments) {
        if (!reason || *reason != name || account.coins < coins) continue;
        account.coins -= coins;
        if (const auto* const key = params.Find<std::int64_t>("key")) account.lastPayment = *key;
        return GameServerObject{{"valid", true}, {"reason", name}, {"amount", coins}};
    }
    return GameServerObject{{"valid", false}};
}

}  // namespace

void AddSmallPayments(GameServer& game) { game.Add("lobby.deleteCurrency", Pay); }

}  // namespace sandbox
