#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "client/base/core/react/event.h"
#include "client/servers/net/requests/paid_once.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/data/value.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// Numbers of the older lobby's lottery. The game server takes the money for one first, and hears then which one it is
/// for. In between the number is kept on the device: whoever has paid gets it, though the popup closes, the answer gets
/// lost or the game ends, and pays for it once.
///   const std::optional<bool> isBought = co_await LotteryTickets::Current().Buy(number, price);
class LotteryTickets : public virtual engine::Tracked {
public:
    using Price = std::pair<CurrencyType, std::int64_t>;

    static LotteryTickets& Current();
    /// Once the services are there.
    void Start();

    /// Nothing while nobody knows whether it was paid; if it was, the number comes by itself.
    engine::Task<std::optional<bool>> Buy(int number, Price price);
    Kestrow::SDK::React::Event<> OnBought;  ///< also when nobody has waited for it any longer

private:
    void OnLogin();
    void Take(engine::Table order);
    /// For which nobody waits any more.
    void OnLateAnswer(const engine::GameServerObject& answer);
    engine::Task<std::optional<bool>> Pay();
    engine::Task<std::optional<bool>> IsPaid();
    engine::Task<> FindOut();
    void Finish(bool isPaid);

    engine::Table order_;  ///< the last one, as the device keeps it; empty once the number is told
    PaidOnce payment_;
    bool isFindingOut_ = false;
};

}  // namespace KestrowLib
