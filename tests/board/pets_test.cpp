/*
 * Checks when the pets of the players at a table are asked for, who is told of the answer and how
 * a pet appears in its home. The service notes each question and leaves it open until a test
 * completes or fails its answer, so the tests decide what happens while a question is under way.
 * The manager hears of players entering and leaving, asks once both seats are filled and reports
 * through OnGetPets, which the fixture adds up. A test that needs a second, separate answer has to
 * put a fresh source in place before the next question.
 */
#include "client/base/core/ioc/active_container.h"
#include "client/match/board/pets/board_pet_manager.h"
#include "client/match/board/pets/home_piece.h"
#include "client/match/board/pets/user_pet_data_provider.h"
#include "engine/data/json.h"
#include "tests/board/board_test.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::Pets::PetUserSummary;
using testing::ElementsAre;

/// Knows the pets of others.
class PetsService : public Domain::Pets::NullPetsDataBase {
public:
    engine::Task<std::vector<PetUserSummary>> GetPets(std::vector<std::string> users) override {
        asked.push_back(std::move(users));
        // Every question gets the task of the current source, so questions share one outcome until
        // a test replaces the source.
        return answer.Task();
    }
    std::vector<std::vector<std::string>> asked;
    engine::CompletionSource<std::vector<PetUserSummary>> answer;
};

class TwoSeats : public Domain::GameFramework::IGameModeController {
public:
    std::int64_t GetPlayerKestrowId() const override { return 7; }
    std::string GetCurrentGameType() const override { return "TWOPLAYERS"; }
    int GetMaxPlayers() const override { return 2; }
    int GetCurrentPlayersAmount() const override { return 2; }
    bool IsRoomPairs() const override { return false; }
    std::int64_t GetRoomBagCoins() const override { return 0; }
    bool HasOpponentLeft() const override { return false; }
};

class PetsOnBoard : public test_support::BoardTest {
protected:
    PetsOnBoard() {
        KestrowLib::IOC::ActiveContainer::Inject<Domain::Pets::IPetsRxDataBase>(service);
        // The passive b is locked, so only a and c may turn up later among the benefits.
        pet.FromHash(*engine::ParseJsonTable(R"({"idUser": 7, "active": true, "level": {"level": 4},
            "pet": {"uid": "Owl", "passives": [{"uid": "a"}, {"uid": "b", "locked": true}, {"uid": "c"}]}})"));
    }
    /// At a table for two.
    BoardPetManager& AddManager() {
        using Domain::GameFramework::IGameModeController;
        KestrowLib::IOC::ActiveContainer::Inject<IGameModeController>(std::make_shared<TwoSeats>());
        auto& manager = SceneObject::Create("Pets").Add<BoardPetManager>();
        // Adds the number of pets and not of calls, so an answer with three pets can be told from
        // one with a single pet.
        manager.OnGetPets.AddListener({manager, [this](const auto& pets) { answers += int(pets.size()); }});
        return manager;
    }

    test_support::BoardStage stage;
    std::shared_ptr<PetsService> service = std::make_shared<PetsService>();
    PetUserSummary pet;
    int answers = 0;  ///< pets that the manager has told of
};

TEST_F(PetsOnBoard, AreAskedForOnceWhenAllSeatsAreFilled) {
    BoardPetManager& manager = AddManager();
    manager.OnPetEnters(0, 7, true);
    manager.OnPetEnters(0, 7, true);
    // Neither a repeated entry nor seat 9, which lies outside the four places of the question, may
    // count as the second player.
    manager.OnPetEnters(9, 7, true);
    EXPECT_TRUE(service->asked.empty());
    manager.OnPetEnters(2, 8, false);
    EXPECT_TRUE(service->asked.empty());
    manager.OnPetEnters(2, 8, true);
    manager.OnPetEnters(0, 7, true);
    ASSERT_EQ(service->asked.size(), 1u);
    // The place in the list is the number of the seat: players sit at 0 and 2, and the empty seats
    // 1 and 3 are sent as empty strings.
    EXPECT_THAT(service->asked.front(), ElementsAre("7", "", "8", ""));
    service->answer.Complete({pet});
    manager.OnPetEnters(0, 7, true);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(service->asked.size(), 1u);
}

/// Nobody comes any more who would bring the question up again.
TEST_F(PetsOnBoard, AreAskedForAgainWhenTheBackendStumbles) {
    BoardPetManager& manager = AddManager();
    manager.OnPetEnters(0, 7, true);
    manager.OnPetEnters(2, 8, true);
    // The source is taken out before it fails, so that the second question meets a fresh, open one
    // and not the failure again.
    auto refused = std::exchange(service->answer, {});
    refused.Fail(std::make_exception_ptr(engine::EngineException("Not now")));
    EXPECT_EQ(service->asked.size(), 1u);
    // Ten steps of one second, in which the manager has to repeat the question without a new
    // entry.
    app.Step(10, 1);
    EXPECT_EQ(service->asked.size(), 2u);
    service->answer.Complete({pet});
    EXPECT_EQ(answers, 1);
}

/// Also when somebody leaves while the backend is still asked: that answer is for other players.
TEST_F(PetsOnBoard, AreAskedForAnewWhenAnotherPlayerTakesTheSeat) {
    BoardPetManager& manager = AddManager();
    manager.OnPetEnters(0, 7, true);
    manager.OnPetEnters(2, 8, true);
    manager.OnPlayerLeaves(2);
    auto late = std::exchange(service->answer, {});
    manager.OnPetEnters(2, 9, true);
    ASSERT_EQ(service->asked.size(), 2u);
    EXPECT_THAT(service->asked.back(), ElementsAre("7", "", "9", ""));
    // Three pets instead of one: if the late answer were accepted, answers would be 3 here and not
    // 0.
    late.Complete({pet, pet, pet});
    EXPECT_EQ(answers, 0);
    service->answer.Complete({pet});
    EXPECT_EQ(answers, 1);
    manager.OnPlayerLeaves(2);
    EXPECT_TRUE(manager.CurrentPets().empty());
    manager.OnPetEnters(2, 8, true);
    EXPECT_EQ(service->asked.size(), 3u);
}

TEST_F(PetsOnBoard, CampaignsAreToldOfTheOneThatComesAlong) {
    auto& provider = stage.Get<Domain::Providers::IUserPetDataProvider>();
    provider.CacheUserPetData(7);
    // Three results are told apart in this test: an empty table while the answer is open or after
    // it failed, nullopt when no pet is active, and the filled table otherwise.
    EXPECT_EQ(provider.GetCachedUserPetData(), engine::Table());
    PetUserSummary other = pet;
    other.Active.SetValue(false);
    // The inactive pet comes first, so taking simply the first one of the answer would not pass
    // unnoticed by its order alone, as the activity has to decide.
    service->answer.Complete({other, pet});
    const engine::Table expected{{"PROTECTOR_ID", "Owl"},
                                 {"PROTECTOR_LEVEL", std::int64_t(4)},
                                 {"PROTECTOR_BENEFIT", engine::ValueList{"a", "c"}}};
    EXPECT_EQ(provider.GetCachedUserPetData(), expected);
    service->answer = {};
    service->answer.Complete({other});
    provider.CacheUserPetData(7);
    EXPECT_EQ(provider.GetCachedUserPetData(), std::nullopt);
    service->answer = {};
    const auto refused = provider.CacheUserPetData(7);
    service->answer.Fail(std::make_exception_ptr(engine::EngineException("Not now")));
    EXPECT_EQ(refused.Status(), engine::TaskStatus::Failed);
    EXPECT_EQ(provider.GetCachedUserPetData(), engine::Table());
}

TEST_F(PetsOnBoard, LiveInTheHomeOfTheirPlayer) {
    RegisterTypes();
    app.AddAsset("templates/owl.json", R"({"objects": [{"name": "Owl", "components": [{"class": "BoardPet"}]}]})");
    app.AddAsset("pets.json",
                 R"({"class": "BoardPetsDefinition", "pets": [{"uid": "owl", "petTemplate": "templates/owl"}]})");
    auto& home = SceneObject::Create("Home").Add<HomePiece>();
    home.Build(1, app->Assets().Load<BoardPetsDefinition>("pets"));
    home.SetPet("cat");
    home.ActivatePet();
    // The definition has no cat, and the two calls above leave one error each or two between them,
    // but no exception.
    EXPECT_EQ(app.errors.size(), 2u);
    // The definition says owl in small letters, so the pet is found whatever the case of its name.
    home.SetPet("OWL");
    ASSERT_TRUE(home.CurrentPet());
    // SetPet only makes the pet; it stays hidden until ActivatePet.
    EXPECT_FALSE(home.CurrentPet()->Object().IsActive());
    home.ActivatePet();
    EXPECT_TRUE(home.CurrentPet()->Object().IsActive());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
