#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/chests.h"
#include "sandbox/rewards/gifts.h"
#include "tests/support/drawn_game.h"

// Gives the player one thing after the other, and keeps a picture of each:
//   rewards_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class Rewards {
public:
    Rewards(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(2);
        ShowGifts();
        ShowDailyBonus();
        Open("freeCoins");
        Keep("free_coins");
        game_.backend.Options().campaigns = "campaigns.json";
        game_.Tap("ButtonVideo");
        game_.Run(2);
        Keep("video");
        game_.Run(4);
        Keep("video_paid");
        ShowOtherVideos();
        ShowChest();
        auto& players = game_.backend.Players();
        constexpr int NewDie = 43;
        game_.backend.Goods().Grant(*players.FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId()),
                                    {NewDie});
        game_.Run(2.5);
        Keep("collection_notice");
        game_.Tap("CollectionNotice");
        game_.Run(1.2);
        Keep("collections");
        game_.Tap("Collect");
        game_.Run(1);
        Keep("collected");
        game_.Tap("Close");
        game_.Run(1);
        KestrowLib::IPopups::Current().Open(
            {.popup = "PopupDoubleOrNothing", .data = {{"winl", 500}, {"nextWinl", 500}}});
        game_.Run(1);
        Keep("double_or_nothing");
        KestrowLib::IPopups::Current().Close("PopupDoubleOrNothing");
        game_.Run(1);
        Open("dailyGift");
        Keep("daily_gift");
        game_.Tap("Choice2");
        game_.Run(1.5);
        Keep("daily_gift_chosen");
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    void ShowOtherVideos() {
        using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
        game_.Get<ICampaignManagerCommandProcessor>().ProcessCommand("show.aerobox",
                                                                     {{"delayMinInSec", 0}, {"delayMaxInSec", 0}}, {});
        game_.Run(7);
        Keep("aero_box");
        game_.Tap("AeroWidget");
        game_.Run(1);
        Keep("watch_video");
        KestrowLib::IPopups::Current().Close("PopupWatchVideo");
        KestrowLib::ExtraBonus::TryOpenVipRoulette(true);
        game_.Run(3);
        Keep("wheel_video");
        KestrowLib::IPopups::Current().Close("PopupDailyBonusRoulette");
        game_.Run(1);
    }
    void ShowGifts() {
        const std::pair<const char*, engine::Table> gifts[] = {
            {"coins", {{"value", 1500}}},
            {"credits", {{"description", "lobby.credits"}, {"value", 10}}},
            {"energy", {{"description", "mc-pets.energy.infinite"}, {"value", 60}}},
            {"item", {{"description", "lobby.item"}, {"type", "ITEM"}, {"value", 1003}}},
            {"pet", {{"description", "mc-pets.pet"}, {"type", "STRING"}, {"value", "dragon"}}}};
        for (const auto& [name, gift] : gifts) {
            auto& players = game_.backend.Players();
            game_.backend.Gifts().Give(*players.FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId()),
                                       gift);
            const auto& display = game_.Get<KestrowLib::IShowGiftService>();
            game_.Until([&] { return display.IsPopUpOpen(); });
            game_.Run(0.5);
            Keep(std::string("gift_") + name);
            game_.Tap("Collect");
            game_.Run(1);
            if (gift["value"] == engine::Value(1500)) Keep("paid");
        }
    }
    void ShowChest() {
        auto& players = game_.backend.Players();
        game_.backend.Goods().Grant(*players.FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId()),
                                    {sandbox::ChestItem});
        game_.Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupPromo"); });
        game_.Run(1.2);
        Keep("chest");
        game_.Tap("ButtonOpen");
        game_.Run(0.5);
        Keep("chest_open");
        game_.Run(1);
        Keep("chest_present");
        for (int i = 0; i < 3; ++i) {
            game_.Tap("Collect");
            game_.Run(1.2);
        }
        Keep("chest_offer");
        game_.Tap("ButtonDouble");
        game_.Run(8);
        Keep("chest_doubled");
        for (int i = 0; i < 3; ++i) {
            game_.Tap("Collect");
            game_.Run(1.2);
        }
        Keep("chest_paid");
    }
    void ShowDailyBonus() {
        game_.Tap("Rewards");
        game_.Run(1);
        Keep("rewards");
        Open("dailyBonus");
        Keep("present_of_the_day");
        game_.Tap("ButtonAccept");
        game_.Run(0.6);
        Keep("taken");
        game_.Run(2.5);
        Keep("paid");
        Open("dailyBonus");
        Keep("next_present");
        for (const char* const popup : {"PopupDailyBonus", "PopupRewards"}) KestrowLib::IPopups::Current().Close(popup);
        game_.Run(1);
    }
    void Open(const char* door) {
        std::printf("%s: %d\n", door, int(KestrowLib::Doors::Current().Open(door)));
        game_.Run(1.2);
    }
    void Keep(const std::string& station) {
        game_.Picture().SavePng(folder_ + "/" + std::to_string(++pictures_ + 100).substr(1) + "_" + station + ".png");
    }

    test_support::DrawnGame game_;
    std::string folder_;
    int pictures_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::printf("rewards_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 2;
    }
    return Rewards(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
