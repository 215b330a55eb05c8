#pragma once

namespace sandbox {

class BackendServices;
class Goods;
class Payouts;

/// Chests are goods that players open. Each holds coins, credits and a part of something that the player hasn't yet.
void AddChests(BackendServices& services, Goods& goods, Payouts& payouts);
/// Its number among the goods.
inline constexpr int ChestItem = 71;

}  // namespace sandbox
