#include <gtest/gtest.h>

#include "client/features/goods/records/collections.h"
#include "client/features/goods/records/older_benefit.h"
#include "client/features/goods/wallet/generic_currencies.h"
#include "client/servers/net/rest/json_result.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/data/json.h"

namespace {

using namespace Kestrow::SDK::ApiRest::Common::Models;
using KestrowLib::CurrencyType;

template <class T>
T Read(std::string_view json) {
    return KestrowLib::FromJson<T>(engine::ParseJson(json).value());
}

TEST(GoodsRecords, ReadTheItemsOfTheBackendWithAllThatLiesInside) {
    const auto item = Read<Item>(R"({
        "id": 57, "storeGraphic": {"path": "pawns/star"}, "equipable": true,
        "translated": {"shortDescription": "Star", "description": "Win matches"},
        "itemCurrencyPrices": [{"id": {"idItem": 57, "priceOption": 1}, "price": 5, "currencyType": "CREDITS"}],
        "equipmentTypes": [{"id": "pawntype"}, {"id": "RARITY.EPIC"}, {"id": "rarity.rare"}, {"id": "rarity.epic"}],
        "itemPart": {"id": 58}, "requiredAmountOfParts": 5,
        "benefits": [{"description": "LOBBY.item", "type": "ITEM", "item": {"id": 3}},
                     {"description": "lobby.credits", "type": "INTEGER", "value": 50}]})");
    EXPECT_EQ(item.StoreGraphic->Path, "pawns/star");
    EXPECT_EQ(item.Translated.ShortDescription, "Star");
    EXPECT_EQ(item.ItemCurrencyPrices.at(0).Id.IdItem, 57);
    EXPECT_EQ(item.ItemPart->Id, 58);
    EXPECT_EQ(item.GetRarity(), Rarity::Rare);
    EXPECT_TRUE(item.HasEquipmentType("type"));
    EXPECT_FALSE(item.HasEquipmentType("PAWN"));

    ASSERT_EQ(item.Benefits.size(), 2U);
    EXPECT_EQ(item.Benefits[0].GiveDesc(), BenefitDesc::LobbyItem);
    EXPECT_EQ(item.Benefits[0].Item->Id, 3);
    const IGive& credits = item.Benefits[1];
    EXPECT_EQ(credits.CurrencyType(), CurrencyType::Credits);
    EXPECT_EQ(credits.Amount(), 1);
    EXPECT_EQ(credits.CastedValue<std::int32_t>(), 50);
    EXPECT_EQ(credits.CastedValue<std::string>(), "50");
}

TEST(GoodsRecords, FindTheKeysOfTheBackendInAnyCase) {
    const auto entry = Read<InventoryItem>(
        R"({"id": 5000000000, "beingused": true, "Item": {"id": 4, "storegraphic": {"path": "dice"}}})");
    EXPECT_EQ(entry.Id, 5000000000);
    EXPECT_TRUE(entry.BeingUsed);
    EXPECT_EQ(entry.Item->StoreGraphic->Path, "dice");
}

TEST(GoodsRecords, LackWhatTheBackendDoesNotSend) {
    const auto item = Read<Item>(R"({"id": 4, "storeGraphic": null})");
    EXPECT_FALSE(item.StoreGraphic);
    EXPECT_FALSE(item.ItemPart);
    EXPECT_FALSE(Read<StoreCollections>(R"({"collections": []})").IsComplete);
    EXPECT_TRUE(Read<StoreCollections>(R"({"Collections": [], "itemsbycollection": {}})").IsComplete);
}

TEST(GoodsRecords, ReadTheCurrenciesOfTheGame) {
    const auto currencies =
        Read<KestrowLib::IGenericCurrencyManager::Currencies>(R"({"GENERIC_1": {"amount": 12, "lastUpdate": 1000}})");
    ASSERT_EQ(currencies.size(), 1u);
    EXPECT_EQ(currencies.at("GENERIC_1").Amount, 12);
    EXPECT_EQ(currencies.at("GENERIC_1").LastUpdate, 1000);
}

TEST(GoodsRecords, ChooseTheCurrencyThatAnItemIsSoldForAndThePlayerHas) {
    struct Case {
        const char* item;
        CurrencyType preferred;
        std::int64_t coins;
        std::int32_t credits;
        std::pair<CurrencyType, std::int64_t> best;
        bool canBuy;
    };
    constexpr auto Coins = CurrencyType::Coins, Credits = CurrencyType::Credits;
    const Case cases[] = {
        {R"({"costCoins": 100})", Coins, 50, 0, {Coins, 100}, false},
        {R"({"costCoins": 100})", Credits, 150, 9, {Coins, 100}, true},
        {R"({"costCoins": 500, "costCredits": 5})", Coins, 100, 10, {Credits, 5}, true},
        {R"({"costCoins": 500, "costCredits": 5})", Coins, 100, 2, {Coins, 500}, false},
        {R"({"costCoins": 500, "costCredits": 5})", Coins, 500, 10, {Coins, 500}, true},
        {"{}", Coins, 500, 10, {Coins, 0}, false},
    };
    for (const Case& test : cases) {
        KestrowLib::UserVariables player;
        player.Coins = test.coins;
        player.Credits = test.credits;
        const auto item = Read<KestrowLib::Item>(test.item);
        EXPECT_EQ(item.GetBestCurrency(player, test.preferred), test.best) << test.item << test.coins;
        EXPECT_EQ(item.CanBuy(player), test.canBuy) << test.item << test.coins;
    }
    // The game server's objects have no costs either, rather than one of 0.
    const KestrowLib::ServerObject sent = engine::GameServerObject{{"id", 3}, {"costCoins", 100}};
    EXPECT_FALSE(KestrowLib::Item::CreateOrEmpty(sent).CostCredits);
}

TEST(GoodsRecords, ReadTagsInBothForms) {
    const auto fromGameServer = Read<KestrowLib::Item>(R"({"equipmentTypes": ["avatar"], "storeGraphic": "a/b"})");
    const auto fromBackend = Read<KestrowLib::Item>(
        R"({"equipmentTypes": [{"id": "avatar"}, {"id": "rarity.legendary"}], "storeGraphic": {"path": "a/b"}})");
    EXPECT_EQ(fromGameServer.GetEquipmentTypes(), std::vector<std::string>{"avatar"});
    EXPECT_EQ(fromGameServer.StoreGraphic, "a/b");
    EXPECT_EQ(fromBackend.GetEquipmentTypes().size(), 2U);
    EXPECT_EQ(fromBackend.GetRarity(), Rarity::Legendary);
    EXPECT_EQ(fromBackend.StoreGraphicApiRest->Path, "a/b");

    using namespace KestrowLib::Model::Store;
    const auto chest = Read<EquipmentInventoryItem>(
        R"({"item": {"equipmentTypes": [{"id": "chest"}, {"id": "UNCOMMON.99999999999"}, {"id": "level 12 of 20"}]}})");
    EXPECT_EQ(chest.Item.Category, EquipmentItem::CategoryType::UNCOMMON);
    EXPECT_EQ(chest.GetLevel(), 12);

    const auto inventories = Read<EquipmentInventories>(R"({
        "equipmentTypeInventoryOrders": [{"id": 3, "equipmentType": {"id": "avatar"}}, {"id": 4}],
        "inventoryByEquipmentTypeOrder": {"3": [{"id": 7000000000, "beingUsed": true, "item": {"id": 2}}]}})");
    EXPECT_EQ(inventories.Inventories.at(0).InventoryItems.at(0).Id, 7000000000);
    EXPECT_TRUE(inventories.Inventories.at(1).InventoryItems.empty());
}

TEST(GoodsRecords, ReadTheBenefitsOfTheGameServer) {
    using KestrowLib::Core::Benefit;
    auto benefit = Read<Benefit>(R"({"t": 2, "int": 500, "de": "lobby.coins"})");
    EXPECT_TRUE(benefit.IsCoins());
    EXPECT_EQ(benefit.CurrencyType(), CurrencyType::Coins);
    EXPECT_EQ(benefit.IntValue(), 500);
    EXPECT_EQ(benefit.ToString(), "[LobbyCoins] - [500]");

    // The same record again, with something else: nothing of the old value stays.
    benefit.Refresh(engine::GameServerObject{
        {"t", 4}, {"de", "lobby.item"}, {"item", engine::GameServerObject{{"id", 9}, {"description", "A hat"}}}});
    EXPECT_TRUE(benefit.IsItem());
    EXPECT_EQ(benefit.GetLocalText(), "A hat");
    EXPECT_EQ(benefit.CastedValue<std::shared_ptr<KestrowLib::Item>>()->Id, 9);
    EXPECT_EQ(benefit.IntValue(), 0);

    EXPECT_EQ(Read<Benefit>(R"({"de": "lobby.coins"})").GetId(), -1);
    EXPECT_EQ(Read<Benefit>(R"({"t": 3, "str": "#FF0000"})").GetColorValue({}), (engine::Color{1, 0, 0, 1}));
}

TEST(GoodsRecords, ReadTheLongBenefitsOfPrizes) {
    using KestrowLib::BenefitWrapper;
    const auto coins = Read<BenefitWrapper>(R"({"description": "LOBBY.COINS", "value": 30})");
    EXPECT_EQ(coins.IntValue(), 30);
    EXPECT_EQ(coins.BenefitType(), BenefitWrapper::BenefitTypes::UNSUPPORTED);
    EXPECT_EQ(coins.CurrencyType(), CurrencyType::Coins);

    const auto factor = Read<BenefitWrapper>(R"({"type": "DOUBLE", "value": 1.5, "description": "lobby.maxLives"})");
    EXPECT_EQ(factor.IntValue(), 0);
    EXPECT_EQ(factor.CastedValue<double>(), 1.5);
    EXPECT_EQ(factor.BenefitType(), BenefitWrapper::BenefitTypes::MAX_LIVES);

    const auto picture = Read<BenefitWrapper>(R"({"type": "GRAPHIC", "graphic": {"path": "hat"}})");
    EXPECT_EQ(picture.CastedValue<std::shared_ptr<KestrowLib::GraphicResourcesData>>()->Path, "hat");

    EXPECT_EQ(Read<KestrowLib::BenefitSummary>(R"({"intVal": -1, "value": 30})").IntVal, 30);
}

}  // namespace
