#include "client/servers/net/users/user_variables.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/events/command_service.h"
#include "client/base/core/events/player_events.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/net/users/range_info.h"
#include "engine/net/game_server_room.h"
#include "sandbox/game_server/account_records.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;

class UserVariablesTest : public testing::Test, public IGameClient, public ICampaigns, public ICurrentScene {
protected:
    UserVariablesTest() {
        IGameClient::SetCurrent(this);
        ICampaigns::SetCurrent(this);
        ICurrentScene::SetCurrent(this);
        user->id = 3;
        user->variables = sandbox::PublicVariables(account.id, "cat");
        player.OnCurrencyUpdated.AddListener(
            {*this, [this](CurrencyType currency, std::int64_t change, std::int64_t amount) {
                 told.push_back(std::to_string(int(currency)) + ": " + std::to_string(change) + " of " +
                                std::to_string(amount));
             }});
    }

    std::int64_t GetPlayerKestrowId() const override { return account.id; }
    std::string GetPlayerName() const override { return "Me"; }
    std::string GetNickname(std::int32_t) const override { return "Somebody"; }
    bool LiveBased() const override { return true; }
    std::int64_t TimeOffset() const override { return 3'600'000; }
    std::int32_t IdVideoGame() const override { return 7; }
    bool NotifyVariablesUpdated() const override { return !isMuted; }
    engine::GameServerUserPtr MySelf() const override { return user; }
    void KnockDecisionPoint(const std::string& name, const engine::Table&, engine::Delegate<void(bool)>) override {
        told.push_back(name);
    }

    GameServerObject Profile() { return sandbox::Profile(account, {}, 3, "1", ++version); }
    static GameServerObject With(GameServerObject params, std::string_view key, engine::GameServerValue value) {
        return params.Put(key, std::move(value));
    }
    static GameServerObject WithPetFood(GameServerObject params, std::int64_t amount, std::int64_t date) {
        params.Put("currencyUpdates", GameServerArray::Of(GameServerObject{
                                          {"category", "PETS"}, {"currencyType", 10}, {"finalAmount", amount}}));
        return params.Put("currencyUpdatesDate", date);
    }

    bool isMuted = false;
    sandbox::Account account{.id = 8, .nickname = "Ana", .coins = 100, .credits = 5, .experience = 250};
    engine::GameServerUserPtr user = std::make_shared<engine::GameServerUser>();
    std::int64_t version = 0;
    std::vector<std::string> told;
    UserVariables player;
};

TEST_F(UserVariablesTest, TakesWhatTheServerSendsAndNothingOlder) {
    player.UpdateUser(Profile());
    EXPECT_EQ(player.KestrowId(), 8);
    EXPECT_EQ(player.RealName, "Ana");
    EXPECT_EQ(player.NickName(), "Me");
    EXPECT_EQ(player.Avatar, "cat");
    EXPECT_EQ(player.Z, 1);
    EXPECT_EQ(player.Coins, 100);
    EXPECT_EQ(player.Level(), 3);
    EXPECT_EQ(player.StatusRangeIndex, 0);
    EXPECT_TRUE(told.empty());

    account.coins = 200;
    --version;
    player.UpdateUser(Profile());
    EXPECT_EQ(player.Coins, 100);
    --version;
    player.UpdateUser(WithPetFood(Profile(), 40, 1'000));
    EXPECT_EQ(player.Coins, 200);
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Generic2), 40);
    player.UpdateUser(WithPetFood(Profile(), 50, 1'000));
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Generic2), 40);
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Generic1), 0);
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Exp), 250);
}

TEST_F(UserVariablesTest, AnnouncesWhatThePlayerGains) {
    account.coins = 0;
    player.UpdateUser(Profile());
    account.coins = 100;  // from nothing: no gain
    player.UpdateUser(Profile());
    account.coins = 500;
    account.credits = 4;
    player.UpdateUser(Profile());
    account.coins = 1'000;
    player.UpdateUser(With(Profile(), "maxCoins", std::int64_t(1'000)));
    player.UpdateUser(With(Profile(), "maxCoins", std::int64_t(1'000)));
    player.UpdateUser(With(Profile(), "lives", std::int16_t(450)));
    EXPECT_THAT(told, ElementsAre("0: 400 of 100", "0: 500 of 500", "MAX_COINS", "5: -50 of 450"));
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Lives), 4);
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::MaxLives), 5);

    told.clear();
    player.IncrementCurrency(CurrencyType::Exp, 50);
    player.IncrementCurrency(CurrencyType::Lives, 50);
    EXPECT_THAT(told, ElementsAre("254: 50 of 300"));
    account.coins = 2'000;
    player.UpdateUser(With(Profile(), "elt", "QUIZ_GAME_BUY"));
    EXPECT_EQ(player.Coins, 1'000);
}

TEST_F(UserVariablesTest, AddsUpWhatComesWhileNothingIsShown) {
    player.UpdateUser(Profile());
    isMuted = true;
    for (account.coins = 500; account.coins <= 1'000; account.coins += 500) player.UpdateUser(Profile());
    EXPECT_EQ(player.AccumulatedIncrease(CurrencyType::Coins), 900);
    player.NotifyAccumValues();
    EXPECT_EQ(player.AccumulatedIncrease(CurrencyType::Coins), 900);
    isMuted = false;
    player.NotifyAccumValues();
    EXPECT_EQ(player.AccumulatedIncrease(CurrencyType::Coins), 0);
}

TEST_F(UserVariablesTest, KnowsTheNewBalanceWhateverItsListenersDo) {
    const auto fail = [](auto&&...) { throw std::runtime_error("a listener's fault"); };
    player.OnCurrencyUpdated.AddListener({*this, fail});
    player.OnBenefitsChanged.AddListener({*this, fail});
    user->variables = {{"ben", GameServerArray()}};
    player.UpdateUser(Profile());
    account.coins = 500;
    player.UpdateUser(With(Profile(), "lives", std::int16_t(450)));
    EXPECT_EQ(player.Coins, 500);
    EXPECT_EQ(player.LivesContainer.Lives(), 4);
    EXPECT_THAT(told, ElementsAre("0: 400 of 100", "5: -50 of 450"));
}

TEST_F(UserVariablesTest, EndsInfiniteLivesByTheServersClock) {
    const std::int64_t serverTime = TimeUtils::CurrentTimeMillis() - TimeOffset();
    player.UpdateUser(With(Profile(), "infiniteLivesUntil", serverTime + 60'000));
    EXPECT_TRUE(player.LivesContainer.HasInfiniteLives());
    player.UpdateUser(With(Profile(), "infiniteLivesUntil", serverTime - 60'000));
    EXPECT_FALSE(player.LivesContainer.HasInfiniteLives());
}

TEST_F(UserVariablesTest, KnowsOthersWithoutTouchingTheirMoney) {
    account.id = 9;
    const GameServerObject params = Profile();
    account.id = 8;
    player.UpdateUser(WithPetFood(params, 40, 1'000));
    EXPECT_EQ(player.NickName(), "Somebody");
    EXPECT_TRUE(player.CustomCurrencies.empty());
    player.IncrementCurrency(CurrencyType::Coins, 50);
    EXPECT_EQ(player.Coins, 100);
    EXPECT_TRUE(told.empty());

    user->variables = {{"BEN", GameServerArray::Of(GameServerObject{{"type", "X"}})}};
    player.UpdateUser(*user, {"BEN", "gone"});
    ASSERT_EQ(player.Benefits.size(), 1u);
    EXPECT_EQ(player.Benefits[0].GetString("type"), "X");
    player.EmptyUser(2);
    EXPECT_EQ(player.Z, 2);
    EXPECT_EQ(player.RealName, "Guest");
    EXPECT_EQ(player.Coins, 0);
}

TEST_F(UserVariablesTest, TellsTheCommandServiceOfItsProgress) {
    IOC::ActiveContainer::Push(std::make_shared<IOC::DependencyContainer>(IOC::Bucket()));
    std::vector<std::int64_t> levels, gains;
    const auto commands = IOC::ActiveContainer::Resolve<Events::ICommandService>();
    commands->Register(Events::EventDelegate<Events::PlayerLevelUpdatedEvent>(
        *this, [&](const Events::PlayerLevelUpdatedEvent& event) { levels.push_back(event.Level); }));
    commands->Register(Events::EventDelegate<Events::PlayerUserPointsUpdatedEvent>(
        *this, [&](const Events::PlayerUserPointsUpdatedEvent& event) { gains.push_back(event.IncreasedAmount); }));
    player.UpdateUser(Profile());
    account.experience = 260;
    player.UpdateUser(Profile());
    EXPECT_THAT(levels, ElementsAre(3));
    EXPECT_THAT(gains, ElementsAre(250, 10));
    IOC::ActiveContainer::RemoveAll();
}

TEST_F(UserVariablesTest, PutsPlayersIntoGroupsByTheirAccount) {
    const struct {
        std::int64_t id;
        int groups, index;
    } cases[] = {{7, 3, 0}, {8, 3, 1}, {8, 0, 0}, {0, 2, -1}};
    for (const auto& [id, groups, index] : cases) {
        player.SetKestrowId(id);
        EXPECT_EQ(player.GetTestANIndex(groups), index) << id << " of " << groups;
    }
}

TEST_F(UserVariablesTest, ReadsARangesFactorForThisGame) {
    const GameServerObject range{{"name", "Gold"}, {"7.multiplier.special", 1.5}, {"8.multiplier.special", 9.0}};
    EXPECT_EQ(RangeInfo::CreateOrEmpty(range).SpecialGameMult, 1.5);
    EXPECT_EQ(RangeInfo::CreateOrEmpty(range).Source.GetString("name"), "Gold");
    EXPECT_EQ(RangeInfo::CreateOrEmpty(GameServerObject()).SpecialGameMult, 1);
}

TEST(CurrencyType, TranslatesWhatServersCallIt) {
    for (const engine::EnumValue& value : EnumNames(static_cast<CurrencyType*>(nullptr))) {
        const CurrencyType type{int(value.number)};
        const auto back = CurrencyTypeConv::FromInt(CurrencyTypeConv::ToInt(type));
        EXPECT_EQ(back.value_or(CurrencyType::None), type) << value.name;
    }
    EXPECT_EQ(CurrencyTypeConv::FromInt(7), CurrencyType::Lives);
    EXPECT_FALSE(CurrencyTypeConv::FromInt(5));
    EXPECT_EQ(CurrencyTypeConv::FromString("ITEM_PACK"), CurrencyType::ItemPack);
    EXPECT_EQ(CurrencyTypeConv::FromString("coins"), CurrencyType::None);
}

}  // namespace
}  // namespace KestrowLib
