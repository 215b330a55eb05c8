#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/features/pets/choice/pet_selector_popup.h"
#include "client/match/board/pets/home_piece.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/text_renderer.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Kestrow::SDK::Views::IUIViewService;
using testing::ElementsAre;
using testing::IsEmpty;

/// The whole game with the sandbox's pets.
class PetsGame : public testing::Test {
protected:
    void Enter() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        Wait(0.5);
    }
    void Wait(double seconds) { game.Run(seconds); }
    bool PressesTableForFour() {
        SelectModeSignal mode;
        mode.GameMode = "FOUR";
        game.Get<ISignalBus>().Publish(mode);
        return game.Press("Play");
    }
    bool OpensChoice() {
        return PressesTableForFour() &&
               game.Until([this] { return IsChoosing() && game.app->Scenes().FindObject("Confirm"); });
    }
    bool IsChoosing() { return game.Get<IUIViewService>().IsViewOpen<PetSelectorPopup>(); }
    bool ComesToTheTable() {
        return game.Until([this] { return game.IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30);
    }
    sandbox::Account& Account() {
        return game.backend.Players().AccountOf(game.backend.Players().Find("guest of the test"));
    }
    /// "Pip, in use", those that can be touched.
    std::vector<std::string> OwnPets() {
        std::vector<std::string> pets;
        for (const auto* box : game.app->Scenes().FindAll<PetSelectorBox>()) {
            if (!box->IsActive() || !box->Pet()->Available.Value()) continue;
            const auto& pet = box->Pet()->UserSummary;
            pets.push_back(pet.Pet.Translated.Name + (pet.Active.Value() ? ", in use" : ""));
        }
        return pets;
    }
    bool IsCovered() {
        const auto* const loading = game.app->Scenes().FindObject("LoadingScreen");
        return loading && loading->IsActiveInHierarchy();
    }
    std::size_t CountOnBoard() {
        const auto homes = game.app->Scenes().FindAll<HomePiece>();
        return std::size_t(
            std::ranges::count_if(homes, [](const auto* home) { return home->CurrentPet() != nullptr; }));
    }

    test_support::StartedGame game;
};

TEST_F(PetsGame, RaisesAPetAndTakesAnotherOneAlong) {
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Until([this] { return OwnPets().size() == 2; }));
    EXPECT_THAT(OwnPets(), ElementsAre("Pip, in use", "Bibi"));
    const auto* const detail = game.app->Scenes().FindFirst<PetDetailView>();
    const std::int64_t coins = Account().coins, experience = Account().petExperience;
    ASSERT_TRUE(game.Press("Raise"));
    EXPECT_TRUE(game.Until([&] { return detail->Pet()->UserSummary.Level.Level.Value() == 2; }));
    EXPECT_LT(Account().coins, coins);
    EXPECT_LT(Account().petExperience, experience);
    Wait(0.5);
    EXPECT_FALSE(game.Tap("Raise")) << "the next level costs more than there is";
    EXPECT_FALSE(game.app->Scenes().FindObject("Raise")->FindChild("Gold")->IsActive()) << "gold is for what works";

    ASSERT_TRUE(game.Press("PetSelectorBox1"));
    ASSERT_TRUE(game.Press("Use"));
    EXPECT_TRUE(game.Until([this] { return OwnPets() == std::vector<std::string>{"Pip", "Bibi, in use"}; }));
    EXPECT_FALSE(game.Tap("PetSelectorBox2")) << "a pet that is still to come";

    auto* const skill = game.app->Scenes().FindFirst<PetAbilityView>();
    const auto textFor = [skill](const char* type, double boost) {
        skill->UpdateEffects("", type, boost, boost);
        return skill->Object().FindChild("Effect/Now")->Get<engine::TextRenderer>()->Text();
    };
    EXPECT_EQ(textFor("CURRENCY_MULTIPLIER", 1.25), "+25%");
    EXPECT_EQ(textFor("CURRENCY_MULTIPLIER", 1.075), "+7.5%");
    EXPECT_EQ(textFor("CURRENCY_ADDER", 1500.0625), "+1500.063");
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(PetsGame, RaisesAPetOnceForADoubleTap) {
    Enter();
    Account().petExperience = 100'000;
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Until([this] { return !OwnPets().empty(); }));
    Wait(1);
    game.TapTwice(*game.app->Scenes().FindObject("Raise"));
    Wait(1);
    EXPECT_EQ(game.app->Scenes().FindFirst<PetDetailView>()->Pet()->UserSummary.Level.Level.Value(), 2);
}

TEST_F(PetsGame, CoverTheScreenWhileTheyAreRaisedButNotForEver) {
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    game.backend.Faults().Set("/mc-pets/pets/*/level-up", {.kind = sandbox::CallMishap::Kind::Stalled});
    ASSERT_TRUE(game.Press("Raise"));
    EXPECT_TRUE(game.Until([this] { return IsCovered(); }, 1));
    EXPECT_TRUE(game.Until([this] { return !IsCovered(); }, 15));
}

TEST_F(PetsGame, AreAskedForAgainWithoutACover) {
    game.backend.Faults().Set("*/pets/inventory", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    Wait(3);
    game.backend.Faults().Set("*/pets/inventory", {.delay = std::chrono::seconds(5)});
    EXPECT_FALSE(game.Until([this] { return IsCovered(); }, 12)) << "nobody waits for it";
    EXPECT_TRUE(game.Until([this] { return OwnPets().size() == 2; }));
}

/// Nobody pays for a level without having seen its price.
TEST_F(PetsGame, ShowTheLevelThatTheyReachedWithoutAnAnswer) {
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Until([this] { return OwnPets().size() == 2; }));
    game.backend.Faults().Set("/mc-pets/pets/*/level-up", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    const test_support::ReadToasts toasts;
    ASSERT_TRUE(game.Press("Raise"));
    const auto* const detail = game.app->Scenes().FindFirst<PetDetailView>();
    EXPECT_TRUE(game.Until([&] { return detail->Pet()->UserSummary.Level.Level.Value() == 2; }));
    Wait(0.5);
    EXPECT_EQ(toasts.said, "") << "it has worked";
}

TEST_F(PetsGame, CostWhatThePlayerSeesAlsoOnceTheLineIsBack) {
    Enter();
    Account().coins = Account().petExperience = 100'000;
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Until([this] { return OwnPets().size() == 2; }));
    game.backend.Faults().Set("/mc-pets/pets/inventory", {.kind = sandbox::CallMishap::Kind::Refused, .status = 503});
    game.backend.Faults().Set("/mc-pets/pets/*/level-up", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    ASSERT_TRUE(game.Press("Raise"));
    Wait(3);
    game.backend.Faults().Clear();
    const std::int64_t coins = Account().coins;
    ASSERT_TRUE(game.Press("Raise"));
    const auto* const detail = game.app->Scenes().FindFirst<PetDetailView>();
    EXPECT_TRUE(game.Until([&] { return detail->Pet()->UserSummary.Level.Level.Value() == 2; }));
    Wait(1);
    EXPECT_EQ(Account().coins, coins) << "the next level costs more than the one that was seen";
}

TEST_F(PetsGame, TellWhoComesAlongOnceTheLineIsBack) {
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Press("PetSelectorBox1"));
    game.backend.Faults().Set("/mc-pets/pets/inventory", {.kind = sandbox::CallMishap::Kind::Refused, .status = 503});
    game.backend.Faults().Set("/mc-pets/pets/*/active", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    const test_support::ReadToasts toasts;
    ASSERT_TRUE(game.Press("Use"));
    Wait(2);
    EXPECT_EQ(toasts.said, KestrowLib::ILocales::Current().Get("LostAnswer.Unknown"));
    game.backend.Faults().Clear();
    EXPECT_TRUE(game.Until([this] { return OwnPets() == std::vector<std::string>{"Pip", "Bibi, in use"}; }));
}

TEST_F(PetsGame, AreThereAtOnceWhenTheyComeAsAPresent) {
    using namespace Kestrow::SDK::ApiRest::Common;
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Until([this] { return OwnPets().size() == 2; }));
    game.server.Options().levelReached = {};
    Account().experience = 130;
    game.Get<ISignalBus>().Publish(Signals::BenefitReceived{.BenefitDesc = Models::BenefitDesc::PetUnlock});
    EXPECT_TRUE(game.Until([this] { return OwnPets().size() == 3; }));
}

TEST_F(PetsGame, AreFetchedAnewWhenTwoAccountsHaveBecomeOne) {
    using KestrowLib::UserMergeResponse;
    Enter();
    ASSERT_TRUE(game.Press("Pets"));
    ASSERT_TRUE(game.Until([this] { return OwnPets().size() == 2; }));
    const auto fetches = [this] { return game.backend.Faults().Requests("/mc-pets/pets/inventory"); };
    const int before = fetches();
    for (const auto merge : {UserMergeResponse::NOTHING_TO_MERGE, UserMergeResponse::EXIST_USER_MERGED}) {
        game.Get<KestrowLib::IConnectionData>().OnPostMerge(merge);
        Wait(2);
        EXPECT_EQ(fetches(), before + (merge == UserMergeResponse::EXIST_USER_MERGED));
    }
}

TEST_F(PetsGame, AreNotThoseOfWhoPlayedBefore) {
    Enter();
    auto& pets = game.Get<Domain::Pets::IPetsRxDataBase>();
    const auto built = pets.Build(false);
    ASSERT_TRUE(game.Until([&] { return built.IsDone(); }));
    game.backend.Faults().Set("/mc-pets/pets/*", {.delay = std::chrono::seconds(15)}, 2);
    const auto risen = pets.LevelUpPet("hedgehog"), chosen = pets.ActivatePet("bunny");
    Wait(0.5);
    KestrowLib::IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }));
    Wait(0.5);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToLobby());
    const auto rebuilt = pets.Build(false);
    ASSERT_TRUE(game.Until([&] { return rebuilt.IsDone(); }));
    ASSERT_FALSE(risen.IsDone() || chosen.IsDone());
    ASSERT_TRUE(game.Until([&] { return risen.IsDone() && chosen.IsDone(); }, 20));
    const auto& hedgehog = pets.Pets().front()->UserSummary;
    EXPECT_EQ(hedgehog.Level.Level.Value(), 1);
    EXPECT_TRUE(hedgehog.Active.Value());
}

TEST_F(PetsGame, ComeAlongToTheMatchOfAllPlayers) {
    Enter();
    ASSERT_TRUE(OpensChoice());
    const std::int64_t energy = Account().energy;
    ASSERT_TRUE(game.Press("Confirm"));
    ASSERT_TRUE(ComesToTheTable());
    EXPECT_TRUE(game.Until([this] { return CountOnBoard() == 4; })) << CountOnBoard();
    EXPECT_EQ(Account().energy, energy - 1);
    EXPECT_EQ(game.Get<Domain::Pets::IPetsRxDataBase>().CurrentPet()->Uid, "hedgehog");
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// The results show which pet has raised them.
TEST_F(PetsGame, AreKnownToTheirPlayerAfterARestartInTheMiddleOfAMatch) {
    Enter();
    ASSERT_TRUE(OpensChoice());
    ASSERT_TRUE(game.Press("Confirm"));
    ASSERT_TRUE(ComesToTheTable());
    Wait(1);
    game.Kill();
    game.Start();
    ASSERT_TRUE(ComesToTheTable());
    auto& pets = game.Get<Domain::Pets::IPetsRxDataBase>();
    ASSERT_TRUE(game.Until([&] { return pets.CurrentPet().has_value(); }));
    EXPECT_EQ(pets.CurrentPet()->Uid, "hedgehog");
    const auto rebuilt = pets.Build(true);  // as a present or a new level does
    ASSERT_TRUE(game.Until([&] { return rebuilt.IsDone(); }));
    EXPECT_TRUE(pets.CurrentPet());
}

TEST_F(PetsGame, StayWithThePlayerUntilThereIsASeat) {
    Enter();
    ASSERT_TRUE(OpensChoice());
    for (const auto mishap : {sandbox::Mishap::Refused, sandbox::Mishap::TableIsGone}) {
        game.server.Options().mishap = [mishap](const std::string& command) {
            return command == "room.play" ? mishap : sandbox::Mishap::None;
        };
        ASSERT_TRUE(game.Press("Confirm"));
        EXPECT_FALSE(game.Tap("Confirm")) << "one table at a time";
        Wait(2);
        EXPECT_TRUE(IsChoosing());
    }
    game.server.Options().mishap = {};
    ASSERT_TRUE(game.Press("PetSelectorBox1"));
    game.backend.Faults().Set("/mc-pets/pets/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500}, 1);
    ASSERT_TRUE(game.Press("Confirm"));
    Wait(1);
    EXPECT_TRUE(IsChoosing()) << "the pet couldn't be woken";
    ASSERT_TRUE(game.Press("Confirm"));
    EXPECT_TRUE(ComesToTheTable());
}

TEST_F(PetsGame, AreTooTiredUntilTheirEnergyComesBack) {
    Enter();
    Account().energy = 0;
    Account().energyTime = game.server.Options().UnixTime() - 290'000;
    ASSERT_TRUE(OpensChoice());
    Wait(1);
    EXPECT_FALSE(game.Tap("Confirm"));
    EXPECT_TRUE(game.Press("Confirm", 20)) << "the first one comes back after 300 s";
    EXPECT_TRUE(ComesToTheTable());
}

TEST_F(PetsGame, GlowEachTimeThatTheirEnergyIsEndless) {
    Enter();
    ASSERT_TRUE(OpensChoice());
    const engine::Transform& sign = game.app->Scenes().FindObject("Energy")->FindChild("Icon")->Transform();
    const auto swells = [&](std::int64_t endlessUntil) {
        Account().infiniteEnergyUntil = endlessUntil;
        const auto answer = game.Get<Domain::Pets::IPetsRxDataBase>().GetStatus();
        EXPECT_TRUE(game.Until([&] { return answer.IsDone(); }));
        Wait(0.3);
        return sign.LocalScale().x > 1;
    };
    for (int time = 1; time <= 2; ++time) {
        EXPECT_TRUE(swells(game.server.Options().UnixTime() + 3'600'000)) << time;
        EXPECT_FALSE(swells(0)) << time;
    }
}

/// The game server takes nobody back whose device has slept for so long: they log in anew.
TEST_F(PetsGame, ComeAlongFromAChoiceThatWasOpenWhileTheDeviceSlept) {
    Enter();
    ASSERT_TRUE(OpensChoice());
    Wait(1);
    int logins = 0;
    KestrowLib::ConnectionEvents::OnLoginComplete.AddListener({game, [&] { ++logins; }});
    game.PassTime(5'400);
    ASSERT_TRUE(game.Until([&] { return logins > 0; }, 30));
    Wait(1);
    ASSERT_TRUE(IsChoosing());
    EXPECT_TRUE(game.Press("Confirm"));
    EXPECT_TRUE(ComesToTheTable());
}

/// Who taps twice where the second tap meets the next button doesn't leave without them.
TEST_F(PetsGame, AreKnownBeforeOneCanPlay) {
    Enter();
    game.backend.Faults().Set("/mc-pets/pets/inventory", {.kind = sandbox::CallMishap::Kind::Stalled});
    ASSERT_TRUE(PressesTableForFour());
    EXPECT_FALSE(game.Press("Confirm", 1));
}

/// Nobody is kept from playing.
TEST_F(PetsGame, ArentNeededWhenTheyCantBeReached) {
    Enter();
    game.backend.Faults().Set("/mc-pets/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 503});
    ASSERT_TRUE(OpensChoice());
    ASSERT_TRUE(game.Press("Confirm"));
    EXPECT_TRUE(ComesToTheTable());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
