#include <gmock/gmock.h>

#include <filesystem>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/chat/history/chat_cache_controller.h"
#include "client/screens/content/downloads/cache_controller.h"
#include "tests/support/files.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Times = std::vector<std::int64_t>;

/// Past talks of the account 1 with others, each message told by its time.
class PastTalks : public testing::Test {
protected:
    struct Player : IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return account; }
        std::int64_t account = 1;
    };
    PastTalks() { IGameClient::SetCurrent(&player); }

    static ChatMessageItems Lines(const Times& times) {
        ChatMessageItems lines;
        for (const std::int64_t time : times) {
            ChatMessageItemData data;
            data.TimeStamp = time;
            data.SenderId = 7;
            data.Message = "Line " + std::to_string(time);
            lines.push_back(std::make_shared<ChatMessageItem>(data));
        }
        return lines;
    }
    static Times Span(std::int64_t first, std::int64_t last) {
        Times times;
        for (std::int64_t time = first; time <= last; ++time) times.push_back(time);
        return times;
    }
    /// What a program finds that has just been started.
    Times Read(std::int64_t partner, std::int64_t start, int amount, bool backward = true) {
        ChatCacheController fresh;
        Times times;
        const auto lines = fresh.GetMessages(partner, start, amount, backward);
        for (const auto& line : lines.value_or(ChatMessageItems())) {
            times.push_back(line->ChatMessageItemData().TimeStamp);
            EXPECT_EQ(line->Text(), "Line " + std::to_string(times.back()));
        }
        return times;
    }
    std::string Folder() const { return CacheController::GetDownloadBasePath() + "/chat"; }

    test_support::TestApplication app;
    Player player;
    ChatCacheController store;
};

TEST_F(PastTalks, AreReadInBothDirectionsAndWithoutGaps) {
    store.WriteMessages(7, Lines({10, 20, 30}));
    store.WriteMessages(7, Lines({30, 40, 50}));
    store.WriteMessages(7, Lines({5, 7}));
    store.WriteMessages(7, Lines({20, 30}));
    EXPECT_THAT(Read(7, -1, 3), ElementsAre(30, 40, 50));
    EXPECT_THAT(Read(7, 30, 2), ElementsAre(10, 20));
    EXPECT_THAT(Read(7, 10, 2, false), ElementsAre(20, 30));
    EXPECT_THAT(Read(7, -1, 7), ElementsAre(5, 7, 10, 20, 30, 40, 50));
    EXPECT_THAT(Read(7, -1, 8), IsEmpty()) << "the server has to be asked";
    EXPECT_THAT(Read(7, 60, 2), IsEmpty());
    EXPECT_THAT(Read(8, -1, 1), IsEmpty());

    // So much was said meanwhile that nobody knows what lies between.
    store.WriteMessages(7, Lines({90, 91}));
    EXPECT_THAT(Read(7, 90, 1), IsEmpty());
    store.WriteMessages(7, Lines(Span(100, 119)));
    EXPECT_THAT(Read(7, 100, 1), IsEmpty());
    store.WriteMessages(7, Lines({60, 70}), {.until = 80});
    EXPECT_THAT(Read(7, 100, 1), IsEmpty()) << "older ones that don't touch the rest";
    store.WriteMessages(7, Lines({98, 99}), {.until = 100});
    EXPECT_THAT(Read(7, 100, 2), ElementsAre(98, 99));
}

TEST_F(PastTalks, BelongToOneAccount) {
    store.WriteMessages(7, Lines({10, 20}));
    player.account = 2;
    EXPECT_THAT(Read(7, -1, 2), IsEmpty());
    EXPECT_FALSE(std::filesystem::exists(Folder() + "/7"));
    store.WriteMessages(7, Lines({30}));
    EXPECT_THAT(Read(7, -1, 1), ElementsAre(30));
    player.account = 1;
    EXPECT_THAT(Read(7, -1, 1), IsEmpty());
    player.account = 0;
    store.WriteMessages(7, Lines({40}));
    player.account = 1;
    EXPECT_THAT(Read(7, -1, 1), IsEmpty()) << "written while nobody was logged in";
}

TEST_F(PastTalks, TakeNoMoreThanFiftyPages) {
    const auto pages = [&] {
        int count = 0;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Folder()))
            count += entry.path().filename().string().ends_with("content.json");
        return count;
    };
    for (std::int64_t time = 1; time <= 30; ++time) store.WriteMessages(7, Lines({time}), {.from = time - 1});
    app.wallClock->now += 60'000;
    for (std::int64_t time = 1; time <= 45; ++time) store.WriteMessages(8, Lines({time}), {.from = time - 1});
    EXPECT_EQ(pages(), 50);
    EXPECT_THAT(Read(7, -1, 5), ElementsAre(26, 27, 28, 29, 30)) << "the talk that rested longest has lost its past";
    EXPECT_THAT(Read(8, -1, 45).size(), 45u);
    app.wallClock->now += 60'000;
    for (std::int64_t time = 1; time <= 60; ++time) store.WriteMessages(9, Lines({time}), {.from = time - 1});
    EXPECT_EQ(pages(), 50);
    EXPECT_THAT(Read(7, -1, 1), IsEmpty());
}

TEST_F(PastTalks, AreFetchedAgainWhenAFileIsDamaged) {
    store.WriteMessages(7, Lines({10, 20}));
    test_support::WriteFile(Folder() + "/7/0/0content.json", "{");
    EXPECT_THAT(Read(7, -1, 2), IsEmpty());
}

}  // namespace
}  // namespace KestrowLib
