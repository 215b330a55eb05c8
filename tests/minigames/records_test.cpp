#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/features/minigames/records/minigame_records.h"
#include "tests/support/test_application.h"

namespace KestrowLib::REST::Minigames {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MinigameRecords : public testing::Test {
protected:
    template <class Record>
    static Record Read(const char* json) {
        return Record::CreateOrEmpty(ServerObject::FromJson(json));
    }
    test_support::TestApplication app;
};

TEST_F(MinigameRecords, OneOddElementCostsNothingButItself) {
    const auto config = Read<MinigameConfigWrapper>(R"({
        "bets": [1, "abc", 2.5], "prizeDivisor": 100, "minBet": 9007199254740993,
        "availableBets": [[100, 0], [100, "x"], 7, [100], [16777217, 1]],
        "payTableData": [[1, 1, 1, 250], [1, 2], "odd", [3, 3, 3, 500]]})");
    EXPECT_THAT(*config.Bets, ElementsAre(1, 2.5));
    EXPECT_EQ(config.MinBet, 9007199254740993);
    EXPECT_EQ(config.MaxBet, std::nullopt);
    EXPECT_THAT(*config.AvailableBets, ElementsAre(AvailableBetWrapper{100, CurrencyType::COINS},
                                                   AvailableBetWrapper{16777217, CurrencyType::CREDITS}));
    ASSERT_EQ(config.PaytableData->size(), 3u);
    EXPECT_EQ(config.PaytableData->at(0).Multiplier, 2.5);
    EXPECT_THAT(config.PaytableData->at(1).Symbols, IsEmpty());
    EXPECT_THAT(config.PaytableData->at(2).Symbols, ElementsAre(3, 3, 3));
}

TEST_F(MinigameRecords, APaytableThatIsDividedByNothingStaysAsItIs) {
    const auto config = Read<MinigameConfigWrapper>(R"({"prizeDivisor": 0, "payTableData": [[1, 1, 1, 5]]})");
    EXPECT_EQ(config.PaytableData->front().Multiplier, 5);
}

TEST_F(MinigameRecords, TheTwoListsOfSortsCountDifferently) {
    EXPECT_EQ(int(Read<ConfigMinigameResponseWrapper>(R"({"miniGameType": "EXTRA_BONUS"})").Type), 3);
    EXPECT_EQ(int(Read<MinigameWrapper>(R"({"type": "EXTRA_BONUS"})").Type), 4);
    EXPECT_EQ(Read<MinigameWrapper>(R"({"type": "CHEST"})").Type, ListedMinigameType::UNSUPPORTED);
    using Model::Minigame::MinigameModel;
    EXPECT_EQ(Read<MinigameModel>(R"({"type": "CHEST"})").MinigameType, ListedMinigameType::CHEST);
    EXPECT_EQ(Read<MinigameModel>(R"({"type": "chest"})").MinigameType, ListedMinigameType::UNSUPPORTED);
}

TEST_F(MinigameRecords, APrizeCountsMoreThanASpin) {
    using KestrowLib::Minigames::MinigameReward;
    const auto play = [](const char* json) { return MinigameReward::Of(Read<PlayMinigameResponseWrapper>(json)); };
    const auto both = play(R"({"prize": {"description": "lobby.credits", "value": 5}, "spin": {"prize": 70}})");
    EXPECT_EQ(both.Amount, 5);
    EXPECT_EQ(both.BenefitType, BenefitWrapper::BenefitTypes::CREDITS);
    EXPECT_EQ(both.SpinResult, std::nullopt);
    const auto spin = play(R"({"spin": {"bet": 10, "prize": 70, "spinResult": [1, 2, 3]}})");
    EXPECT_EQ(spin.Amount, 70);
    EXPECT_THAT(*spin.SpinResult, ElementsAre(1, 2, 3));
    EXPECT_EQ(play("{}").Amount, 0);
}

}  // namespace
}  // namespace KestrowLib::REST::Minigames
