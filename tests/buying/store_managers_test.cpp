#include "client/features/buying/shop/packs_manager.h"
#include "client/features/buying/shop/store_manager.h"
#include "tests/buying/shop_game.h"

namespace {

using namespace KestrowLib;
using test_support::ShopGame;

template <class T>
T Await(ShopGame& game, const engine::Task<T>& task) {
    EXPECT_TRUE(game.Until([&] { return task.IsDone(); }));
    return task.Result();
}

/// For features that have things of their own to sell, with the sandbox's backend.
TEST(StoreManagers, TellOfGoodsAndPacks) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToShop());

    const auto dice = Await(game, StoreManager::RequestInventoryByEquipmentType("zuruvev.dicetype"));
    ASSERT_FALSE(dice.empty());
    ASSERT_TRUE(dice.front().Item);
    EXPECT_TRUE(dice.front().BeingUsed);
    const auto item = Await(game, StoreManager::RequestItemById(dice.front().Item->Id));
    EXPECT_EQ(item, *dice.front().Item);
    EXPECT_FALSE(item.StoreGraphicApiRest->Path.empty());
    EXPECT_EQ(Await(game, StoreManager::SendUnUseItem(dice.front().Id)), "OK");
    EXPECT_FALSE(Await(game, StoreManager::RequestInventoryByEquipmentType("zuruvev.dicetype")).front().BeingUsed);
    Await(game, StoreManager::SendUseItem(dice.front().Id));
    const auto summary = Await(game, StoreManager::RequestEquipmentTypeSummary("zuruvev.dicetype"));
    EXPECT_TRUE(summary.HasAnyInventoryItem());
    EXPECT_GT(summary.Items.size(), dice.size());
    EXPECT_TRUE(Await(game, TicketManager::GetTickets("ticket.reward")).empty());

    const auto packs = Await(game, PacksManager::RequestPackByUId(ShopGame::SmallCoins));
    ASSERT_EQ(packs.size(), 1u);
    EXPECT_NE(PacksManager::GetExternalPrice(packs.front()), "???");
    ShopGame::Result result = ShopGame::Result::Unknown;
    PacksManager::BeginPurchase(packs.front(), {game, [&](ShopGame::Result ended) { result = ended; }});
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(1);
    EXPECT_TRUE(game.Until([&] { return result == ShopGame::Result::UserCancelled; }));

    const auto page = Model::Store::StoreItemsCollection::CreateOrEmpty(ServerObject::FromJson(
        R"({"collections": [{"id": 4}, {"id": 5}], "itemsByCollection": {"5": [{"id": 50}, {"id": 51}]}})"));
    EXPECT_TRUE(page.Collections[0].CollectionItems.empty());
    EXPECT_EQ(page.Collections[1].CollectionItems[1].Id, 51);
}

}  // namespace
