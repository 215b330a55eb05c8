/*
 * Checks how the counters in the header follow the player's balance, and how long they are held
 * back. Wallet stands for the player's account: it raises OnValuesChanged, and the header, built
 * from small JSON assets, shows the new amount at once or lets a coin fly first. News of a reward
 * through the lobby's events, or a mute, delays this until a popup is confirmed, the holder lets
 * go or a time has passed. The last two tests cover the checks for players who are short of
 * something and the heart that shows lives.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/buying/counters/currency_updater.h"
#include "client/features/buying/counters/older_currency_widgets.h"
#include "client/screens/views/generic_popup.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/currency_helper.h"
#include "engine/files/program_folders.h"
#include "engine/scene/scene_reader.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace {

using namespace TandrelRudivirod::Presentation;
using engine::GameServerArray;
using engine::GameServerObject;
using Kestrow::SDK::Views::ViewConfirmSignal;
using KestrowLib::CurrencyType;
using KestrowLib::GameController;
using KestrowLib::Ui::Currencies::CurrencyFakeUpdateSignal;
using TandrelRudivirod::Domain::ILobbyMode;

// Adds nothing of its own, since the tests raise the events of the interface themselves.
struct Lobby : ILobbyMode {};

/// Counts the bursts.
struct Wallet : KestrowLib::IGameClient {
    Wallet() {
        SetCurrent(this);
        variables.PlayerId = 7;
        variables.SetKestrowId(1);
    }
    KestrowLib::UserVariables* PlayerVariables() const override { return &variables; }
    // Tells listeners whether anybody still holds the counters.
    bool NotifyVariablesUpdated() const override { return suspensions == 0; }
    void DisableNotifications() override { ++suspensions; }
    void EnableNotifications(bool, bool animate, bool particles) override {
        // Holds are counted, so after two calls of DisableNotifications only the second
        // EnableNotifications raises the event, with the flags of that last call.
        if (--suspensions == 0) variables.OnValuesChanged.Invoke(variables, animate, particles);
    }
    /// As the server's news of a balance end.
    void SetCoins(std::int64_t coins) {
        variables.Coins = coins;
        // Raised even while notifications are suspended, so whoever listens has to ask
        // NotifyVariablesUpdated before showing the new amount.
        variables.OnValuesChanged.Invoke(variables, true, true);
    }

    // Mutable because PlayerVariables is const but hands out a pointer through which the values
    // can be changed.
    mutable KestrowLib::UserVariables variables;
    int suspensions = 0;
};

/// Counts the loops that can be heard.
struct Sounds : TandrelRudivirod::Application::Shouter::ISoundManager {
    using Key = TandrelRudivirod::Application::Shouter::ZuruvevShouterKeys;
    void Initialize() override {}
    void PlaySound(Key) override {}
    void PlaySoundLoop(Key) override { isHeard = true; }
    void StopSoundLoop(Key) override { isHeard = false; }
    // A flag and not a number: a single stop ends the sound, however many starts came before it.
    bool isHeard = false;
};

class CountersTest : public testing::Test, public virtual engine::Tracked {
protected:
    CountersTest() {
        RegisterTypes();
        using KestrowLib::IOC::ActiveContainer;
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net, &Subsystems::Shell,
                                     &Subsystems::Fx, &Subsystems::Views, &Subsystems::Connection});
        ActiveContainer::Inject<ILobbyMode>(lobby);
        ActiveContainer::Inject<TandrelRudivirod::Application::Shouter::ISoundManager>(sounds);
        std::filesystem::create_directories(app.folder / "assets");
        // The real settings are linked in beside the assets that the test adds. The target must be
        // absolute, as a relative one would be looked up from the folder of the link.
        std::filesystem::create_directory_symlink(
            std::filesystem::absolute(engine::DefaultAssetsFolder() + "/settings"), app.folder / "assets/settings");
        engine::SceneObject::Create("controller").Add<GameController>();
        // A flight takes half a second, which the waiting times in the tests build on.
        app.AddAsset("sequences/flight.json", R"({"class": "TweenSequencerAsset", "tweens": [
            {"duration": 0.5, "action": {"tweenType": "MoveToTarget", "easeType": "Linear"}}]})");
        app.AddAsset("templates/coin.json", R"({"objects": [{"name": "Coin"}]})");
        // Each burst sends exactly one coin. Only the soft currency has a tweener, so credits have
        // to count without particles.
        app.AddAsset("templates/header.json", R"({"objects": [
            {"name": "Header", "components": [{"class": "CurrencyUpdater", "softCurrencyText": "Coins",
                "hardCurrencyText": "Credits", "softCurrencyTweener": "Flight"}],
             "children": [
                {"name": "Coins", "components": [{"class": "TextNumberAnimated"}]},
                {"name": "Credits", "components": [{"class": "TextNumberAnimated"}]},
                {"name": "Flight", "components": [{"class": "ParticleTweener", "particleSprite": "templates/coin",
                    "sequencer": "sequences/flight", "randomSpawnAmount": [1, 1], "destinationTransform": "../Coins"}]}]}]})");
    }
    ~CountersTest() override {
        // The scene goes first, so that objects can still reach their services while they are
        // destroyed. The container is shared by all tests and has to be emptied for the next one.
        app->Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    void Open() {
        header = &app->Scenes().Clone(*app->Assets().Load<engine::SceneObject>("templates/header"));
        // Gives the components of the new header time to start before the test changes the
        // balance.
        app.Step(2);
        header->FindDescendant("Flight")
            ->Get<Kestrow::SDK::VFX::Particles::ParticleTweener>()
            ->OnBeforeEmit.AddListener({*this, [this] { ++bursts; }});
    }
    std::string Text(const char* name) { return header->FindDescendant(name)->Get<engine::TextRenderer>()->Text(); }
    template <class Signal>
    void Publish(const Signal& signal) {
        test_support::Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }
    // Steps of a tenth of a second; a remainder smaller than that is cut off.
    void Run(double seconds) { app.Step(int(seconds * 10), 0.1); }

    test_support::TestApplication app;
    Wallet wallet;
    std::shared_ptr<Lobby> lobby = std::make_shared<Lobby>();
    std::shared_ptr<Sounds> sounds = std::make_shared<Sounds>();
    // Belongs to the scene, and points to the header opened last.
    engine::SceneObject* header = nullptr;
    int bursts = 0;
};

// A reward of 500 coins, used by the news of levels and of payments alike.
const GameServerObject Coins{{"de", "lobby.coins"}, {"t", 2}, {"int", 500}};

TEST_F(CountersTest, FlyWhatIsGainedAndEndAtTheBalance) {
    wallet.variables.Coins = 1'000;
    Open();
    EXPECT_EQ(Text("Coins"), "1,000");
    wallet.SetCoins(800);
    EXPECT_EQ(Text("Coins"), "800") << "spent money is gone at once";
    EXPECT_EQ(bursts, 0);

    wallet.SetCoins(1'500);
    EXPECT_EQ(bursts, 1);
    EXPECT_EQ(Text("Coins"), "800") << "the coins are on their way";
    Run(2);
    EXPECT_EQ(Text("Coins"), "1,500");

    wallet.variables.Credits = 30;
    // The coins stay the same; the call only raises the event that makes the new credits known.
    wallet.SetCoins(1'500);
    Run(2);
    EXPECT_EQ(Text("Credits"), "30") << "a counter without particles counts all the same";

    // Lowers only what is shown, from 1,500 to 1,300, while the wallet keeps its 1,500. The next
    // news of the balance therefore brings the old number back.
    Publish(CurrencyFakeUpdateSignal(CurrencyType::Coins, 200));
    EXPECT_EQ(Text("Coins"), "1,300");
    wallet.SetCoins(1'500);
    EXPECT_EQ(Text("Coins"), "1,500") << "the server has refused it";
}

TEST_F(CountersTest, SoundAsLongAsCoinsFly) {
    for (const bool isDestroyed : {false, true}) {
        wallet.variables.Coins = 1'000;
        Open();
        wallet.SetCoins(1'500);
        // The first coin needs 0.5 seconds and the second sets out at 0.3. At 0.6 the first has
        // arrived and the second flies until 0.8, so the loop must not stop with the first
        // arrival.
        Run(0.3);
        wallet.SetCoins(2'000);
        Run(0.3);
        EXPECT_TRUE(sounds->isHeard) << "the first ones have arrived, the others haven't";
        // Hiding and destroying the header both cut the flight short, and either has to end the
        // loop, because no arrival will do it any more.
        isDestroyed ? header->DestroyNow() : header->SetActive(false);
        Run(2);
        EXPECT_FALSE(sounds->isHeard) << isDestroyed;
    }
}

TEST_F(CountersTest, HoldARewardUntilThePopupIsConfirmed) {
    wallet.variables.Coins = 1'000;
    Open();
    // The news of the reward comes before the new balance and makes the counters wait for the
    // popup.
    lobby->LevelUpReceived.Invoke({{"ben", GameServerArray::Of(Coins)}});
    wallet.SetCoins(1'500);
    Run(1);
    EXPECT_EQ(Text("Coins"), "1,000");
    EXPECT_EQ(bursts, 0);
    Publish(ViewConfirmSignal());
    EXPECT_EQ(bursts, 1);
    // Every hold taken for the reward has been given back; one left over would keep the counters
    // still from then on.
    EXPECT_EQ(wallet.suspensions, 0);
    Run(2);
    EXPECT_EQ(Text("Coins"), "1,500");
}

TEST_F(CountersTest, DontWaitForAPopupThatNeverComes) {
    wallet.variables.Coins = 1'000;
    Open();
    const GameServerObject payment{{"pack", GameServerObject{{"be", GameServerArray::Of(Coins)}}}};
    lobby->PaymentReceived.Invoke(payment);
    // The balance grows by 700 although the payment speaks of 500, and the wallet is what counts
    // in the end.
    wallet.SetCoins(1'700);
    Run(4);
    EXPECT_EQ(Text("Coins"), "1,000");
    // The wait has to end by itself between the fourth and the eighth second.
    Run(4);
    EXPECT_EQ(wallet.suspensions, 0);
    EXPECT_EQ(Text("Coins"), "1,700") << "whatever the payment said";
    const int before = bursts;
    wallet.SetCoins(2'200);
    // This time the balance comes first and its coin is already on the way, so the payment must
    // not set off a second burst.
    lobby->PaymentReceived.Invoke(payment);
    Run(8);
    EXPECT_EQ(bursts, before + 1) << "the news of a balance that has been shown";
    EXPECT_EQ(Text("Coins"), "2,200");
    // Nothing gives this mute back, so the counters have to free themselves: still held after one
    // second, free after nine.
    GameController::Instance()->MuteNotifications();  // by news of a purchase that nobody tells of
    wallet.SetCoins(2'900);
    Run(1);
    EXPECT_EQ(Text("Coins"), "2,200");
    Run(8);
    EXPECT_EQ(Text("Coins"), "2,900");
}

TEST_F(CountersTest, StandStillOnlyAsLongAsSomebodyHoldsThem) {
    wallet.variables.Coins = 1'000;
    Open();
    {
        const KestrowLib::MutedNotifications wheel;
        wallet.SetCoins(1'500);
        Run(0.5);
        // Gives back a hold that this caller never took, which must not loosen the one of the
        // wheel.
        GameController::Instance()->UnMuteNotifications(false, true, true);  // by somebody else
        Run(0.5);
        EXPECT_EQ(Text("Coins"), "1,000") << "the wheel still turns";
    }
    // The end of the block destroys wheel, and with it goes the last hold.
    EXPECT_EQ(bursts, 1) << "at once";
    {
        const KestrowLib::MutedNotifications wheel;
        lobby->LevelUpReceived.Invoke({{"ben", GameServerArray::Of(Coins)}});
        wallet.SetCoins(2'000);
        // Much longer than the wait for a popup lasts elsewhere, yet the level still holds the
        // coins two seconds after the wheel has stopped. The time under the wheel is thus not
        // taken off that wait.
        Run(20);
    }
    Run(2);
    EXPECT_EQ(bursts, 1) << "the new level that the wheel has brought is celebrated first";
    Run(5);
    EXPECT_EQ(Text("Coins"), "2,000") << "but nothing waits for ever";
}

TEST_F(CountersTest, LetThePromotionFlyWithThePurchase) {
    wallet.variables.Coins = 1'000;
    Open();
    // The promotion multiplies the 500 coins by 1.2, which makes 600 and fits the step from 1,000
    // to 1,600. Reward and promotion share one burst.
    const GameServerObject pack{
        {"currencyType", std::uint8_t(0)}, {"multiplierf", 1.2f}, {"be", GameServerArray::Of(Coins)}};
    lobby->PaymentReceived.Invoke({{"payment", GameServerObject{{"pack", pack}}}});
    wallet.SetCoins(1'600);
    Publish(ViewConfirmSignal());
    EXPECT_EQ(bursts, 1);
    Run(2);
    EXPECT_EQ(Text("Coins"), "1,600");
}

struct Campaigns : KestrowLib::ICampaigns {
    Campaigns() { SetCurrent(this); }
    // Notes the name, the amount needed and the amount owned. The delegate is dropped, so no
    // answer ever comes back to the caller.
    void KnockDecisionPoint(const std::string& name, const engine::Table& data, engine::Delegate<void(bool)>) override {
        knocks.push_back(name + " " + std::to_string(data["amount_needed"].ToInt64()) + " " +
                         std::to_string(data["amount_wallet"].ToInt64()));
    }
    std::vector<std::string> knocks;
};

TEST_F(CountersTest, OfferSomethingToPlayersWhoAreShort) {
    namespace Helper = Helpers::CurrencyHelper;
    Campaigns campaigns;
    wallet.variables.Coins = 80;
    // The second argument decides whether a shortage is reported: 80 of 100 coins fail here
    // without a knock, and the next line has enough and doesn't knock either.
    EXPECT_FALSE(Helper::CheckForCoins(100, false));
    EXPECT_TRUE(Helper::CheckForCoins(80, true));
    EXPECT_TRUE(campaigns.knocks.empty());
    EXPECT_FALSE(Helper::GetCurrencyChecker(CurrencyType::Coins)(100, true, {}));
    EXPECT_FALSE(Helper::CheckForEnergy(1, true));
    // Too little pet experience fails the check like the others but knocks nowhere, which is why
    // the list below has only two entries.
    EXPECT_FALSE(Helper::CheckForPetXp(1, true));
    EXPECT_THAT(campaigns.knocks, testing::ElementsAre("NO_COINS 100 80", "NO_ENERGY 1 0"));
    // Lives have no checker, so callers must look for null before they call the result.
    EXPECT_EQ(Helper::GetCurrencyChecker(CurrencyType::Lives), nullptr);
}

TEST_F(CountersTest, LivesFillAHeartOfFourPieces) {
    const auto layout = [](const std::string& name) {
        return R"({"name": ")" + name +
               R"(", "children": [{"name": "Full"}, {"name": "0"}, {"name": "1"}, {"name": "2"},
                   {"name": "3"}]})";
    };
    const auto fields = [](const std::string& name) {
        return R"({"container": ")" + name + R"(", "full": ")" + name + R"(/Full", "pieces": [")" + name + R"(/0", ")" +
               name + R"(/1", ")" + name + R"(/2", ")" + name + R"(/3"]})";
    };
    app.AddAsset("heart.json",
                 R"({"objects": [{"name": "Heart", "components": [{"class": "WidgetLifeHeart",
        "labelAmount": "Amount", "regularLayout": )" +
                     fields("Lasting") + R"(, "tempLayout": )" + fields("Short") +
                     R"(}], "children": [{"name": "Amount", "components": [{"class": "TextRenderer"}]}, )" +
                     layout("Lasting") + ", " + layout("Short") + "]}]}");
    auto& heart = KestrowLib::IOC::ActiveContainer::Instantiate(engine::LoadTemplate("heart").get());
    // Names each visible part by the first letter of its layout and its own name, such as L0 for
    // piece 0 of Lasting, and then adds the label if it is active.
    const auto shown = [&] {
        std::string names;
        for (const auto& child : heart.Children())
            for (const auto& part : child->Children())
                if (part->IsActiveInHierarchy()) names += child->Name().substr(0, 1) + part->Name() + " ";
        auto& amount = *heart.FindChild("Amount");
        return names + (amount.IsActive() ? amount.Get<engine::TextRenderer>()->Text() : "");
    };
    // Four pieces make a heart. Nine pieces are two full hearts and one piece over, shown as a
    // full heart with the label 2. A single full heart has no label.
    const struct {
        int pieces;
        bool isTemporary;
        const char* shown;
    } cases[] = {{0, false, ""}, {3, false, "L0 L1 L2 "}, {4, true, "SFull "}, {9, false, "LFull 2"}};
    for (const auto& [pieces, isTemporary, parts] : cases) {
        // One widget runs through all cases in turn, so each state also has to clear away what the
        // one before has shown.
        heart.Get<KestrowLib::WidgetLifeHeart>()->UpdateState(pieces, isTemporary);
        EXPECT_EQ(shown(), parts) << pieces;
    }
}

}  // namespace
