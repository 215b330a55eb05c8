#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/chests.h"
#include "sandbox/rewards/gifts.h"
#include "tests/support/picture_game.h"

// Gives the player one thing after the other, and keeps a picture of each:
//   rewards_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class Rewards : test_support::PictureGame {
public:
    explicit Rewards(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        StartedGame::Run(2);
        ShowGifts();
        ShowDailyBonus();
        Open("freeCoins");
        Keep("free_coins");
        backend.Options().campaigns = "campaigns.json";
        Tap("ButtonVideo");
        StartedGame::Run(2);
        Keep("video");
        StartedGame::Run(4);
        Keep("video_paid");
        ShowOtherVideos();
        ShowChest();
        ShowOlderGift();
        auto& players = backend.Players();
        constexpr int NewDie = 43;
        backend.Goods().Grant(*players.FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId()),
                              {NewDie});
        StartedGame::Run(2.5);
        Keep("collection_notice");
        Tap("CollectionNotice");
        StartedGame::Run(1.2);
        Keep("collections");
        Tap("Collect");
        StartedGame::Run(1);
        Keep("collected");
        Tap("Close");
        StartedGame::Run(1);
        KestrowLib::IPopups::Current().Open(
            {.popup = "PopupDoubleOrNothing", .data = {{"winl", 500}, {"nextWinl", 500}}});
        StartedGame::Run(1);
        Keep("double_or_nothing");
        KestrowLib::IPopups::Current().Close("PopupDoubleOrNothing");
        StartedGame::Run(1);
        Open("dailyGift");
        Keep("daily_gift");
        Tap("Choice2");
        StartedGame::Run(1.5);
        Keep("daily_gift_chosen");
        return Finish();
    }

private:
    void ShowOtherVideos() {
        using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
        Get<ICampaignManagerCommandProcessor>().ProcessCommand("show.aerobox",
                                                               {{"delayMinInSec", 0}, {"delayMaxInSec", 0}}, {});
        StartedGame::Run(7);
        Keep("aero_box");
        Tap("AeroWidget");
        StartedGame::Run(1);
        Keep("watch_video");
        KestrowLib::IPopups::Current().Close("PopupWatchVideo");
        KestrowLib::ExtraBonus::TryOpenVipRoulette(true);
        StartedGame::Run(3);
        Keep("wheel_video");
        KestrowLib::IPopups::Current().Close("PopupDailyBonusRoulette");
        StartedGame::Run(1);
    }
    void ShowGifts() {
        const std::pair<const char*, engine::Table> gifts[] = {
            {"coins", {{"value", 1500}}},
            {"credits", {{"description", "lobby.credits"}, {"value", 10}}},
            {"energy", {{"description", "mc-pets.energy.infinite"}, {"value", 60}}},
            {"item", {{"description", "lobby.item"}, {"type", "ITEM"}, {"value", 1003}}},
            {"pet", {{"description", "mc-pets.pet"}, {"type", "STRING"}, {"value", "dragon"}}}};
        for (const auto& [name, gift] : gifts) {
            auto& players = backend.Players();
            backend.Gifts().Give(*players.FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId()), gift);
            const auto& display = Get<KestrowLib::IShowGiftService>();
            Until([&] { return display.IsPopUpOpen(); });
            StartedGame::Run(0.5);
            Keep(std::string("gift_") + name);
            Tap("Collect");
            StartedGame::Run(1);
            if (gift["value"] == engine::Value(1500)) Keep("paid");
        }
    }
    void ShowChest() {
        auto& players = backend.Players();
        backend.Goods().Grant(*players.FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId()),
                              {sandbox::ChestItem});
        Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupPromo"); });
        StartedGame::Run(1.2);
        Keep("chest");
        Tap("ButtonOpen");
        StartedGame::Run(0.5);
        Keep("chest_open");
        StartedGame::Run(1);
        Keep("chest_present");
        for (int i = 0; i < 3; ++i) {
            Tap("Collect");
            StartedGame::Run(1.2);
        }
        Keep("chest_offer");
        Tap("ButtonDouble");
        StartedGame::Run(8);
        Keep("chest_doubled");
        for (int i = 0; i < 3; ++i) {
            Tap("Collect");
            StartedGame::Run(1.2);
        }
        Keep("chest_paid");
    }
    void ShowOlderGift() {
        const engine::Table item{{"translated", engine::Table{{"shortDescription", "Wizard"}}},
                                 {"storeGraphic", engine::Table{{"path", "items/pawn_wizard"}}}};
        for (const engine::Table& gift : {engine::Table{{"description", "lobby.coins"}, {"value", 500}},
                                          engine::Table{{"description", "lobby.item"}, {"item", item}}}) {
            KestrowLib::LegacySpriteShowGiftService().ShowGift(KestrowLib::GiftModel::CreateOrNull(gift), "", {});
            StartedGame::Run(1.2);
            Tap("ButtonOpen");
            StartedGame::Run(1.2);
            Keep("older_gift");
            Tap("ButtonCollect");
            StartedGame::Run(1);
        }
    }
    void ShowDailyBonus() {
        Tap("Rewards");
        StartedGame::Run(1);
        Keep("rewards");
        Open("dailyBonus");
        Keep("present_of_the_day");
        Tap("ButtonAccept");
        StartedGame::Run(0.6);
        Keep("taken");
        StartedGame::Run(2.5);
        Keep("paid");
        Open("dailyBonus");
        Keep("next_present");
        for (const char* const popup : {"PopupDailyBonus", "PopupRewards"}) KestrowLib::IPopups::Current().Close(popup);
        StartedGame::Run(1);
    }
    void Open(const char* door) {
        std::printf("%s: %d\n", door, int(KestrowLib::Doors::Current().Open(door)));
        StartedGame::Run(1.2);
    }
};

}  // namespace

int main(int argc, char** argv) { return test_support::KeepPictures<Rewards>(argc, argv); }
