#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/features/goods/inventory/inventory_loader.h"
#include "client/screens/views/screen_queue.h"
#include "tests/goods/pretend_backend.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace {

using namespace Kestrow::SDK::Services::Feature::Items;
using namespace Kestrow::SDK::Services::Feature::Items::Inventory;
using engine::TaskStatus;
using KestrowLib::IOC::ActiveContainer;
using test_support::Get;
using testing::ElementsAre;
using testing::IsEmpty;

/// Pawn 1 is the player's, 2 and 3 are made of the same parts, nothing tells how to get 4.
constexpr const char* Pawns = R"({"collections": [{"id": 4, "uid": "Pawn Types"}, {"id": 5, "uid": "Hats"}],
    "itemsByCollection": {"4": [
        {"id": 1, "translated": {"shortDescription": "Star"}, "itemPart": {"id": 9}, "requiredAmountOfParts": 5},
        {"id": 2, "itemPart": {"id": 9}, "requiredAmountOfParts": 5,
         "equipmentTypes": [{"id": "pawntype"}, {"id": "rarity.epic"}], "storeGraphic": {"path": "pawns/2"}},
        {"id": 3, "itemPart": {"id": 9}, "requiredAmountOfParts": 2},
        {"id": 4},
        {"id": 2}]}})";
constexpr const char* OwnPawns = R"({
    "equipmentTypeInventoryOrders": [{"id": 7, "equipmentType": {"id": "pawntype"}}, {"id": 8, "equipmentType": {"id": "avatar"}}],
    "inventoryByEquipmentTypeOrder": {"7": [{"id": 6000000000, "beingUsed": true, "item": {"id": 1}}]}})";

class InventoryTest : public testing::Test {
protected:
    InventoryTest() {
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net, &Subsystems::Goods});
        ActiveContainer::Inject<KestrowLib::IRestClientService>(backend);
        backend->answers = {{"GET collections", Pawns},
                            {"GET inventoryItems/inventory", OwnPawns},
                            {"GET inventoryItems/countByItems", R"({"9": 3})"}};
        Get<IInventoryLoader>();  // it hears of logins from the start
    }
    ~InventoryTest() override { ActiveContainer::RemoveAll(); }

    /// "1 5/5 in use", by the items' ids.
    std::vector<std::string> Load() {
        const auto load = Get<IInventoryLoader>().Execute();
        if (load.Status() != TaskStatus::Succeeded) return {"failed"};
        const auto items = load.Result();
        if (!items) return {"none"};
        std::vector<std::string> texts;
        for (const auto& [type, models] : *items)
            for (const auto& model : models)
                texts.push_back(std::to_string(model->Id) + " " + std::to_string(model->OwnedParts) + "/" +
                                std::to_string(model->RequiredParts) +
                                (model->IsEquipped ? " in use"
                                 : model->IsLocked ? " locked"
                                                   : ""));
        return texts;
    }
    ItemViewModelPtr Pawn(std::size_t index) {
        return Get<IInventoryLoader>().Execute().Result()->at(CollectionType::Pawns).at(index);
    }
    /// What the player will be shown in the lobby.
    static std::size_t CountShown() { return Kestrow::SDK::Views::ScreenQueue::Current().Count(); }
    static void Grant(std::int32_t item, std::int64_t entry) {
        Get<KestrowLib::Events::ICommandService>().Trigger(
            Events::GrantInventoryItemsEvent({{}, {{77, 1}, {item, entry}}}));
    }

    test_support::TestApplication app;
    std::shared_ptr<test_support::PretendBackend> backend = std::make_shared<test_support::PretendBackend>();
};

TEST_F(InventoryTest, AsksTheBackendInItsWords) {
    const auto item = std::make_shared<Models::ItemViewModel>();
    item->Id = 57;
    Get<Store::IBuyItemRequest>().SendAsync({item});
    Get<Store::IFindItemByIdRequest>().SendAsync({item});
    Get<Store::IFindMultipleItemsByIdRequest>().SendAsync({{item, item}, {.HasBenefits = true}});
    Get<ICountItemsInInventoryRequest>().SendAsync({3, 9});
    Get<ICountItemsInInventoryRequest>().SendAsync({});
    Get<IFindItemsInInventoryByEquipmentTypeRequest>().SendAsync({{"avatar", "dice"}});
    Get<IFindItemsInInventoryByEquipmentTypeRequest>().SendAsync({{}, false});
    Get<IFindItemsInInventoryByIdRequest>().SendAsync(item);
    Get<IEquipInventoryItemRequest>().SendAsync(6'000'000'000);
    Get<IUnuseInventoryItemRequest>().SendAsync(6'000'000'000);
    const std::string others =
        " hasItemCurrencyPrice=False hasCurrencyPack=False hasStoreCollection=False "
        "hasStoreGraphic=False";
    EXPECT_THAT(backend->calls,
                ElementsAre("POST items/57/buy quantity=1 priceOption=1 buyUsingItemParts=True",
                            "GET items/57 hasBenefits=False" + others,
                            "GET items idItems=57 idItems=57 hasBenefits=True" + others,
                            "GET inventoryItems/countByItems idItems=3 idItems=9", "GET inventoryItems/countByItems",
                            "GET inventoryItems/equipmentType equipmentTypes=avatar equipmentTypes=dice",
                            "GET inventoryItems/equipmentType ignoreVisibility=False",
                            "GET inventoryItems/inventoryItem/57", "POST inventoryItems/inventory/6000000000/equip",
                            "POST inventoryItems/inventory/6000000000/un-use"));
}

TEST_F(InventoryTest, ShowsWhatIsThereAndWhatThePlayerHasOfIt) {
    backend->answers["POST items/3/buy"] = "[]";
    EXPECT_THAT(Load(), ElementsAre("1 5/5 in use", "2 1/5 locked", "3 2/2", "4 0/0 locked"))
        << "the third is made of two of the parts, and the second can't have them any more";
    EXPECT_EQ(CountShown(), 1u) << "the new one";
    EXPECT_EQ(Pawn(0)->InventoryId, 6'000'000'000);
    EXPECT_EQ(Pawn(0)->Name, "Star");
    EXPECT_EQ(Pawn(1)->Rarity, Models::Rarity::Epic);
    EXPECT_EQ(Pawn(1)->RemoteImagePath, "pawns/2");
    EXPECT_FALSE(Pawn(3)->IdItemPart);
}

TEST_F(InventoryTest, KeepsAnItemLockedThatCanNotBeMade) {
    EXPECT_THAT(Load(), ElementsAre("1 5/5 in use", "2 3/5 locked", "3 3/2 locked", "4 0/0 locked"));
}

TEST_F(InventoryTest, ShowsOnceWhatWasMadeThoughTheAnswerGotLost) {
    backend->answers["POST items/3/buy"] = "500";
    backend->answers["GET inventoryItems/inventoryItem/3"] = "[]";
    EXPECT_THAT(Load(), testing::Contains("3 3/2 locked"));
    EXPECT_EQ(CountShown(), 0u);
    backend->answers["GET inventoryItems/inventoryItem/3"] = R"([{"id": 31}])";
    Grant(9, 13);
    EXPECT_FALSE(Pawn(2)->IsLocked);
    EXPECT_EQ(Pawn(2)->InventoryId, 31);
    EXPECT_EQ(CountShown(), 1u);

    // Nobody knows until the line is back.
    backend->answers["GET inventoryItems/countByItems"] = R"({"9": 5})";
    backend->answers["POST items/2/buy"] = backend->answers["GET inventoryItems/inventoryItem/2"] = "500";
    Grant(9, 14);
    EXPECT_EQ(CountShown(), 1u);
    backend->answers["GET inventoryItems/inventory"] = R"({
        "equipmentTypeInventoryOrders": [{"id": 7, "equipmentType": {"id": "pawntype"}}],
        "inventoryByEquipmentTypeOrder": {"7": [{"id": 21, "item": {"id": 2}}, {"id": 31, "item": {"id": 3}}]}})";
    for (int i = 0; i < 2; ++i) {
        KestrowLib::ConnectionEvents::OnReloginComplete.InvokeSafe();
        EXPECT_THAT(Load(), testing::IsSupersetOf({"2 5/5", "3 2/2"}));
        EXPECT_EQ(CountShown(), 2u);
    }
}

TEST_F(InventoryTest, KnowsWhichOfSeveralCopiesIsInUse) {
    backend->answers["GET inventoryItems/inventory"] = R"({
        "equipmentTypeInventoryOrders": [{"id": 7, "equipmentType": {"id": "pawntype"}}],
        "inventoryByEquipmentTypeOrder": {"7": [{"id": 71, "item": {"id": 1}},
                                                {"id": 72, "beingUsed": true, "item": {"id": 1}},
                                                {"id": 73, "item": {"id": 1}}]}})";
    EXPECT_THAT(Load(), testing::Contains("1 5/5 in use"));
    EXPECT_EQ(Pawn(0)->InventoryId, 72);
}

TEST_F(InventoryTest, LoadsOnceForAllWhoAsk) {
    backend->holds = true;
    const auto first = Get<IInventoryLoader>().Execute();
    const auto second = Get<IInventoryLoader>().Execute();
    EXPECT_EQ(backend->calls.size(), 2u);
    backend->Release();
    EXPECT_EQ(first.Result(), second.Result());
    EXPECT_EQ(first.Result(), Get<IInventoryLoader>().Execute().Result());
    EXPECT_EQ(backend->calls.size(), 4u) << "the parts were counted, and a pawn made";
}

TEST_F(InventoryTest, TriesAgainAfterAFailure) {
    backend->answers["GET collections"] = "500";
    EXPECT_THAT(Load(), ElementsAre("failed"));
    backend->answers["GET collections"] = R"({"collections": []})";
    EXPECT_THAT(Load(), ElementsAre("none"));
    backend->answers["GET collections"] = R"({"collections": [], "itemsByCollection": {}})";
    EXPECT_THAT(Load(), IsEmpty());
}

TEST_F(InventoryTest, FollowsWhatThePlayerGets) {
    ASSERT_THAT(Load(), testing::Contains("2 3/5 locked"));
    int news = 0;
    Pawn(1)->OnGranted.AddListener({*Pawn(1), [&news] { ++news; }});
    backend->TakeCalls();

    Grant(4, 12);
    EXPECT_FALSE(Pawn(3)->IsLocked);
    EXPECT_EQ(Pawn(3)->InventoryId, 12);
    EXPECT_THAT(backend->TakeCalls(), IsEmpty());

    backend->answers["GET inventoryItems/countByItems"] = R"({"9": 4})";
    Grant(9, 13);
    EXPECT_EQ(Pawn(1)->OwnedParts, 4);
    EXPECT_TRUE(Pawn(1)->IsLocked);
    EXPECT_EQ(news, 1);

    // With the item itself its parts don't matter.
    Get<KestrowLib::Events::ICommandService>().Trigger(Events::GrantInventoryItemsEvent({{}, {{9, 16}, {3, 17}}}));
    EXPECT_FALSE(Pawn(2)->IsLocked);
    EXPECT_EQ(Pawn(2)->InventoryId, 17);

    // Two more at once: it is made once.
    backend->answers["GET inventoryItems/countByItems"] = R"({"9": 6})";
    backend->answers["POST items/2/buy"] = "[]";
    backend->answers["GET inventoryItems/inventoryItem/2"] = "[]";
    backend->TakeCalls();
    backend->holds = true;
    Grant(9, 14);
    Grant(9, 15);
    backend->Release();
    EXPECT_FALSE(Pawn(1)->IsLocked);
    EXPECT_EQ(std::ranges::count(backend->calls, "POST items/2/buy quantity=1 priceOption=1 buyUsingItemParts=True"),
              1);
}

TEST_F(InventoryTest, LoadsAnewAfterALogin) {
    ASSERT_THAT(Load(), testing::Contains("1 5/5 in use"));
    int news = 0;
    Get<IInventoryLoader>().OnOutdated.AddListener({*backend, [&news] { ++news; }});
    backend->answers["GET inventoryItems/inventory"] =
        R"({"equipmentTypeInventoryOrders": [], "inventoryByEquipmentTypeOrder": {}})";
    KestrowLib::ConnectionEvents::OnLoginComplete.InvokeSafe();
    EXPECT_EQ(news, 1);
    EXPECT_THAT(Load(), testing::Contains("1 3/5 locked"));
}

/// The game stays open for weeks, and each return to it may bring the whole catalogue again.
TEST_F(InventoryTest, KeepsTheNewestCatalogueAlone) {
    auto& store = Get<Store::IStoreCollectionsSupplier>();
    const std::weak_ptr former = store.GetCollections().Result()->ItemsByCollection.begin()->second.front();
    KestrowLib::ConnectionEvents::OnReloginComplete.InvokeSafe();
    ASSERT_THAT(Load(), testing::Contains("1 5/5 in use"));
    EXPECT_TRUE(former.expired());
}

TEST_F(InventoryTest, PutsTheEntryOfAnItemIntoUse) {
    auto& equip = Get<IEquipInventoryItemUseCase>();
    const auto item = std::make_shared<Models::ItemViewModel>();
    item->Id = 5;
    backend->answers["GET inventoryItems/inventoryItem/5"] = "[]";
    EXPECT_FALSE(equip.Execute(item).Result());
    EXPECT_EQ(backend->TakeCalls().size(), 1u) << "nothing to put into use";

    backend->answers["GET inventoryItems/inventoryItem/5"] = R"([{"id": 7000000000}, {"id": 8}])";  // now it is there
    backend->answers["POST inventoryItems/inventory/7000000000/equip"] = "null";
    EXPECT_FALSE(equip.Execute(item).Result());
    backend->answers["POST inventoryItems/inventory/7000000000/equip"] = "[]";
    EXPECT_TRUE(equip.Execute(item).Result());
    EXPECT_FALSE(item->IsEquipped) << "the screen decides";
}

/// What a login loads meanwhile may still have another item in use.
TEST_F(InventoryTest, LoadsAnewWhenItDoesNotKnowWhatIsInUse) {
    const std::string equip = "POST inventoryItems/inventory/6000000000/equip";
    backend->answers[equip] = "[]";
    const ItemViewModelPtr pawn = Pawn(0);
    int news = 0;
    Get<IInventoryLoader>().OnOutdated.AddListener({*backend, [&news] { ++news; }});
    EXPECT_TRUE(Get<IInventoryLoader>().Equip(pawn).Result());
    EXPECT_EQ(news, 0);

    backend->held = equip;
    const auto answer = Get<IInventoryLoader>().Equip(pawn);
    KestrowLib::ConnectionEvents::OnReloginComplete.InvokeSafe();
    EXPECT_EQ(news, 1);
    backend->Release();
    EXPECT_TRUE(answer.Result());
    EXPECT_EQ(news, 2);

    backend->answers[equip] = "500";
    EXPECT_TRUE(Get<IInventoryLoader>().Equip(Pawn(0)).Result()) << "only the answer has got lost";
    EXPECT_EQ(news, 3);
}

TEST(GrantedItems, AreReadInTheirOrder) {
    using engine::GameServerArray;
    using engine::GameServerObject;
    const auto read = [](const GameServerObject& params) {
        return GameServer::GrantInventoryItemsEventMapper::MapGrantInventoryItemsEvent(params).Data;
    };
    const GameServerObject first{{"idItem", 3}, {"idInventoryItem", std::int64_t(6'000'000'000)}},
        second{{"idItem", 2}};
    const auto grant = read({{"idSender", std::int64_t(0)}, {"addedItems", GameServerArray::Of(first, "?", second)}});
    EXPECT_EQ(grant.IdSender, 0);
    ASSERT_EQ(grant.AddedItems.size(), 2u);
    EXPECT_EQ(grant.AddedItems[0].IdInventoryItem, 6'000'000'000);
    EXPECT_EQ(grant.AddedItems[1].IdItem, 2);
    EXPECT_FALSE(read({{"addedItems", GameServerArray()}}).IdSender);
    EXPECT_THAT(read({}).AddedItems, IsEmpty());
}

}  // namespace
