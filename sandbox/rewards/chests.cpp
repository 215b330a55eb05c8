#include "sandbox/rewards/chests.h"

#include "sandbox/backend/backend_services.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {

void AddChests(BackendServices& services, Goods& goods, Payouts& payouts) {
    services.AddForPlayer(
        "POST", "/web/game/chest/[^/]+/[^/]+/open", [&goods, &payouts](PlayerRecord& player, const auto& call) {
            engine::Table content{{"lobby.coins", 150}, {"lobby.credits", 2}};
            if (const std::int32_t part = goods.NextPart(player)) content.Set("lobby.item", part);
            engine::ValueList prizes;
            const auto [begin, end] = call.params.equal_range("chests");
            for (auto chest = begin; chest != end; ++chest)
                if (goods.UseUp(player, ChestItem)) prizes.push_back(content);
            const auto benefits = payouts.PayForDoubling(player, prizes, BackendServices::LanguageOf(call));
            return BackendReply{.body = engine::ValueList{engine::Table{{"benefits", benefits}}}};
        });
}

}  // namespace sandbox
