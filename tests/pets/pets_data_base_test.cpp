#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/neighbours/i_pet_energy.h"
#include "client/features/pets/data/pets_rx_data_base.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "tests/goods/pretend_backend.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace {

using namespace TandrelRudivirod::Domain::Pets;
using engine::TaskStatus;
using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
using Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived;
using KestrowLib::IOC::ActiveContainer;
using test_support::Get;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr const char* Inventory = R"([
    {"available": true, "userSummary": {"idUser": 5000000000, "active": true,
        "pet": {"uid": "owl", "path": "pets/owl", "EnergyCost": 2, "maxLevel": 9, "translated": {"name": "Uhu"},
            "passives": [{"uid": "a", "currentBoost": 1.5, "nextLevelBoost": 2}, {"uid": "b", "locked": true}]},
        "level": {"level": 3, "costsToLevelUp": [{"currencyType": "COINS", "amount": 100},
                                                 {"currencyType": "GENERIC_2", "amount": 10}]}}},
    {"available": false, "userSummary": {"pet": {"uid": "cat"}, "level": {"level": 1}}}])";

class PetsDataBaseTest : public testing::Test {
protected:
    PetsDataBaseTest() {
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net, &Subsystems::Pets});
        ActiveContainer::Inject<KestrowLib::IRestClientService>(backend);
        backend->answers["GET /pets/inventory"] = Inventory;
    }
    ~PetsDataBaseTest() override { ActiveContainer::RemoveAll(); }

    IPetsRxDataBase& Pets() { return Get<IPetsRxDataBase>(); }
    const PetStatus& Owl() { return *Pets().Pets().at(0); }
    /// For an hour each, told when the clock shows `time`.
    void TellEnergy(int current, int max, std::int64_t time, const char* more = "") {
        backend->answers["GET /energy/status"] =
            R"({"currentEnergy": )" + std::to_string(current) + R"(, "petUserEnergy": {"rechargeTime": 3600000, )" +
            more + R"("maxEnergy": )" + std::to_string(max) + R"(, "lastRecharge": )" + std::to_string(time) + "}}";
    }

    test_support::TestApplication app;
    std::shared_ptr<test_support::PretendBackend> backend = std::make_shared<test_support::PretendBackend>();
};

TEST_F(PetsDataBaseTest, FetchesThePetsOnceForAllWhoAsk) {
    backend->holds = true;
    const auto first = Pets().Build(false), second = Pets().Build(false), third = Pets().Build(true);
    EXPECT_THAT(backend->TakeCalls(), ElementsAre("GET /pets/inventory"));
    backend->answers["GET /pets/inventory"] = "500";
    backend->Release();
    for (const auto& build : {first, second, third}) EXPECT_EQ(build.Status(), TaskStatus::Failed);

    backend->answers["GET /pets/inventory"] = Inventory;
    Pets().Build(false);
    Pets().Build(false);
    EXPECT_THAT(backend->TakeCalls(), ElementsAre("GET /pets/inventory")) << "what failed is tried again";
    ASSERT_EQ(Pets().Pets().size(), 2u);
    const Pet& owl = Owl().UserSummary.Pet;
    EXPECT_EQ(Owl().UserSummary.IdUser, 5'000'000'000);
    EXPECT_EQ(owl.EnergyCost.Value(), 2) << "keys come in any case";
    EXPECT_EQ(owl.Passives.at(0).CurrentBoost.Value(), 1.5);
    EXPECT_EQ(owl.Passives.at(0).NextLevelBoost.Value(), 2);
    EXPECT_EQ(Owl().UserSummary.Level.PriceIn(ParsedCurrency::PetExperience), 10);
    EXPECT_EQ(Owl().UserSummary.Level.PriceIn(ParsedCurrency::Credits), 0);

    backend->answers["GET /pets/inventory"] = "500";
    const auto afterPresent = Pets().TryBuild(true);
    EXPECT_EQ(afterPresent.Status(), TaskStatus::Succeeded) << "the player got a pet, and can do without its picture";
    EXPECT_EQ(Pets().Pets().size(), 2u);
    backend->TakeCalls();
    Pets().TryBuild();
    EXPECT_THAT(backend->TakeCalls(), ElementsAre("GET /pets/inventory")) << "the new one is still to come";
}

TEST_F(PetsDataBaseTest, FetchesThemOnceMoreForWhoKnowsOfAChangeMeanwhile) {
    backend->holds = true;
    const auto first = Pets().Build(false), forced = Pets().Build(true);
    EXPECT_THAT(backend->TakeCalls(), ElementsAre("GET /pets/inventory"));
    backend->holds = false;
    backend->Release();
    EXPECT_THAT(backend->TakeCalls(), ElementsAre("GET /pets/inventory"));
    EXPECT_EQ(first.Status(), TaskStatus::Succeeded);
    EXPECT_EQ(forced.Status(), TaskStatus::Succeeded);
}

TEST_F(PetsDataBaseTest, BringsNewValuesIntoTheRecordsThatScreensLookAt) {
    Pets().Build(false);
    const PetStatusPtr shown = Pets().Pets().at(1);
    std::vector<std::string> news;
    const engine::Tracked screen;
    shown->Available.Subscribe({screen, [&](bool isThere) { news.push_back(isThere ? "here" : "gone"); }});
    std::string inventory = Inventory;
    inventory.replace(inventory.find(R"({"available": false)"), 19, R"({"available": true )");
    backend->answers["GET /pets/inventory"] = "[" + inventory.substr(inventory.find(R"({"available": true )"));

    Get<Kestrow::SDK::React::ISignalBus>().Publish(BenefitReceived{.BenefitDesc = BenefitDesc::PetUnlock});
    Pets().Build(false);
    EXPECT_THAT(news, ElementsAre("here")) << "a pet that the player has just got";
    EXPECT_THAT(Pets().Pets(), ElementsAre(shown)) << "the other one isn't there any more";
}

TEST_F(PetsDataBaseTest, RaisesThePetWhereverItStandsByNow) {
    Pets().Build(false);
    const PetStatusPtr owl = Pets().Pets().at(0);
    backend->answers["POST /pets/owl/level-up"] = R"({"pet": {"uid": "owl",
            "passives": [{"uid": "a", "currentBoost": 2.5}, {"uid": "b", "currentBoost": 1.25}, {"uid": "c"}]},
        "level": {"level": 4, "costsToLevelUp": [{"currencyType": "GENERIC_2", "amount": 20},
                                                 {"currencyType": "CREDITS", "amount": 1}]}})";
    backend->holds = true;
    const auto raise = Pets().LevelUpPet("owl");
    backend->holds = false;
    std::string inventory = Inventory;
    inventory.replace(inventory.find("owl"), 3, "cow");
    backend->answers["GET /pets/inventory"] =
        inventory.substr(0, inventory.size() - 1) + "," + std::string(Inventory).substr(1);
    Pets().Build(true);
    backend->Release();
    EXPECT_TRUE(raise.Result());
    EXPECT_EQ(Pets().Pets().at(0)->UserSummary.Level.Level.Value(), 3) << "another one stands there";
    EXPECT_EQ(owl->UserSummary.Level.Level.Value(), 4);
    EXPECT_EQ(owl->UserSummary.Pet.Passives.at(0).CurrentBoost.Value(), 2.5);
    EXPECT_FALSE(owl->UserSummary.Pet.Passives.at(1).Locked.Value());
    EXPECT_EQ(owl->UserSummary.Level.PriceIn(ParsedCurrency::PetExperience), 20);
    EXPECT_EQ(owl->UserSummary.Level.PriceIn(ParsedCurrency::Coins), 100);
    EXPECT_EQ(owl->UserSummary.Level.CostsToLevelUp.size(), 2u);

    backend->calls.clear();
    EXPECT_FALSE(Pets().LevelUpPet("dodo").Result());
    EXPECT_THAT(backend->calls, IsEmpty());
    backend->answers["POST /pets/owl/level-up"] = "402";
    const auto refused = Pets().LevelUpPet("owl");
    EXPECT_THROW(refused.Result(), Kestrow::SDK::Http::Exceptions::RestResponseInsufficientCurrencyException);
    EXPECT_EQ(owl->UserSummary.Level.Level.Value(), 4);
}

TEST_F(PetsDataBaseTest, LetsOnePetComeAlong) {
    Pets().Build(false);
    EXPECT_FALSE(Pets().CurrentPet());
    backend->answers["POST /pets/cat/active"] = R"({"uid": "cat", "path": "pets/cat"})";
    EXPECT_TRUE(Pets().ActivatePet("cat").Result());
    EXPECT_EQ(Pets().CurrentPet()->Path, "pets/cat");
    EXPECT_FALSE(Owl().UserSummary.Active.Value());
    EXPECT_TRUE(Pets().Pets().at(1)->UserSummary.Active.Value());
    const auto refused = Pets().ActivatePet("owl");
    EXPECT_EQ(refused.Status(), TaskStatus::Failed);
    EXPECT_EQ(Pets().CurrentPet()->Path, "pets/cat");
    backend->calls.clear();
    Pets().Build(false);
    EXPECT_THAT(backend->calls, testing::SizeIs(1)) << "the owl may come along, and only the answer got lost";
    EXPECT_FALSE(Pets().ActivatePet("dodo").Result());
    EXPECT_FALSE(Pets().CurrentPet());
}

TEST_F(PetsDataBaseTest, AsksForThePetsOfThoseWhoSitThere) {
    backend->answers["GET /pets/users"] = R"([{"idUser": 12}])";
    EXPECT_EQ(Pets().GetPets({"12", "", "34", ""}).Result().at(0).IdUser, 12);
    EXPECT_THAT(backend->calls, ElementsAre("GET /pets/users idUsers=12 idUsers=34"));
}

TEST_F(PetsDataBaseTest, KnowsTheEnergyThatComesBackWithTheServersTime) {
    constexpr std::int64_t Hour = 3'600'000;
    auto& energy = Pets().PetUserEnergySummary();
    const auto currentEnergy = [] { return KestrowLib::IPetEnergy::Current().CurrentEnergy(); };
    app.wallClock->now = 100 * Hour;
    TellEnergy(2, 5, 100 * Hour - Hour / 4);
    int news = 0;
    const engine::Tracked screen;
    Get<Kestrow::SDK::React::ISignalBus>().Subscribe<PetUserEnergyUpdated>({screen, [&](const auto&) { ++news; }});
    EXPECT_TRUE(Pets().GetStatus().Result());
    EXPECT_EQ(news, 1);
    EXPECT_EQ(currentEnergy(), 2);
    EXPECT_EQ(energy.TimeToRefill(100 * Hour), 3 * Hour / 4);

    app.wallClock->now += 2 * Hour;
    EXPECT_EQ(currentEnergy(), 4) << "the game may have slept";
    EXPECT_EQ(currentEnergy(), 4) << "nothing is counted twice";
    EXPECT_EQ(energy.TimeToRefill(app.wallClock->now), 3 * Hour / 4);
    app.wallClock->now += 24 * Hour;
    EXPECT_EQ(currentEnergy(), 5);
    EXPECT_EQ(energy.TimeToRefill(app.wallClock->now), 0);

    TellEnergy(0, 5, 0, R"("rechargeTime": 0, )");
    Get<Kestrow::SDK::React::ISignalBus>().Publish(BenefitReceived{.BenefitDesc = BenefitDesc::PetMaxEnergy});
    EXPECT_EQ(news, 2) << "the player has got some";
    EXPECT_EQ(currentEnergy(), 0) << "a period of nothing brings nothing";
    TellEnergy(0, 5, app.wallClock->now, R"("rechargeTime": 299999, )");
    EXPECT_TRUE(Pets().GetStatus().Result());
    EXPECT_EQ(energy.TimeToRefill(app.wallClock->now), 299'000) << "whole seconds count";
    news = 2;

    TellEnergy(0, 5, 0, R"("infiniteEnergy": true, )");
    EXPECT_TRUE(Pets().GetStatus().Result());
    EXPECT_GT(currentEnergy(), 5) << "without an end the balance doesn't count";
    TellEnergy(0, 5, app.wallClock->now);
    EXPECT_TRUE(Pets().GetStatus().Result());
    news = 2;

    backend->answers["GET /energy/status"] = R"({"currentEnergy": 9})";
    EXPECT_FALSE(Pets().GetStatus().Result());
    EXPECT_EQ(currentEnergy(), 0);
    EXPECT_EQ(news, 2);
}

TEST_F(PetsDataBaseTest, WaitsForItsOwnPlayersAnswer) {
    struct Login : KestrowLib::ILoginState {
        int PlayerNumber() const override { return number; }
        int number = 0;
    } login;
    KestrowLib::ILoginState::SetCurrent(&login);
    backend->holds = true;
    const auto former = Pets().Build(false);
    ++login.number;
    KestrowLib::ConnectionEvents::OnLoginComplete.Invoke();
    const auto next = Pets().Build(false);
    backend->Release();
    EXPECT_EQ(next.Status(), TaskStatus::Succeeded);
    EXPECT_THAT(Pets().Pets(), SizeIs(2));
}

TEST_F(PetsDataBaseTest, ForgetsThePetsOfWhoeverPlayedBefore) {
    Pets().Build(false);
    TellEnergy(7, 7, 0);
    Pets().GetStatus();
    backend->holds = true;
    Pets().Build(true);
    KestrowLib::ConnectionEvents::OnLoginComplete.Invoke();
    EXPECT_THAT(Pets().Pets(), SizeIs(2)) << "the same player as before";
    struct Client : KestrowLib::IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return 2; }
    } somebodyElse;
    KestrowLib::IGameClient::SetCurrent(&somebodyElse);
    KestrowLib::ConnectionEvents::OnLoginComplete.Invoke();
    EXPECT_THAT(Pets().Pets(), IsEmpty());
    EXPECT_EQ(Pets().PetUserEnergySummary().PetUserEnergy->MaxEnergy.Value(), 0);
    backend->calls.clear();
    backend->Release();
    EXPECT_THAT(backend->calls, ElementsAre("GET /pets/inventory")) << "the answer on its way was for the other one";
    EXPECT_EQ(Pets().Pets().size(), 2u);
}

}  // namespace
