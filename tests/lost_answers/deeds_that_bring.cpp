#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/community/inbox/user_inbox_settings.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/hourly/store_hourly_bonus.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/screens/views/kit/button.h"
#include "sandbox/rewards/chests.h"
#include "sandbox/rewards/gifts.h"
#include "tests/lost_answers/deeds.h"

namespace lost_answers {

using namespace KestrowLib;

namespace {

bool OpensChest(Game& game) {
    return game.Watch(5, [] { return IPopups::Current().IsOpen("PopupPromo"); }) || Doors::Current().Open("chests");
}
void GiveChest(Game& game) { GiveThing(game, sandbox::ChestItem); }
/// What a chest holds is shown one by one.
bool EmptiesChest(Game& game) {
    if (!OpensChest(game) || !game.Press("ButtonOpen", 5)) return false;
    for (int i = 0; i < 3; ++i) {
        game.Press("Collect", 5);
        game.Watch(1);
    }
    game.Watch(2);
    return true;
}

Deed::Step OpeningWheel(const char* ticket) {
    return [ticket](Game& game) {
        ExtraBonus::TryOpenNoCurrencyRoulette(ticket);
        game.Watch(2);
        return true;
    };
}
bool OpensGoldenWheel(Game& game) {
    ExtraBonus::TryOpenVipRoulette(true);
    game.Watch(4);
    return true;
}
void GiveTickets(Game& game) {
    constexpr std::int32_t Ticket = 62;
    for (int i = 0; i < 2; ++i) GiveThing(game, Ticket);
}
void GiveGoldenTickets(Game& game) {
    constexpr std::int32_t Three = 61;
    GiveThing(game, Three);
}
void HaveCampaigns(Game& game) { game.backend.Options().campaigns = "campaigns.json"; }

bool OpensShop(Game& game) {
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    game.Watch(3);
    return true;
}
bool TakesHourly(Game& game, double patience) {
    return game.Watch(patience, [&] {
        auto* const widget = game.app->Scenes().FindFirst<StoreHourlyBonusWidget>();
        auto* const button = widget ? widget->Get<Kestrow::SDK::UI::Button>() : nullptr;
        if (!button || !button->IsActiveAndInteractable()) return false;
        button->Click();
        return true;
    });
}

void OpenLetter(Game& game) {
    auto& inbox = *Settings::UserInboxSettings::Instance();
    const engine::Table data{{"idUser", game.me}, {"kwPromo", "a letter's present"}};
    inbox.AddInboxMessage(std::make_shared<Settings::InboxMessageItem::MessageHandle>("a", data));
    inbox.CallToAction(Settings::UserInboxSettings::Messages());
}

bool SitsDown(Game& game) {
    game.SitDown();
    const bool plays = game.Watch(20, [&] { return game.IsIn("GameScene") && game.server.FindMatch(game.Account()); });
    game.Watch(5);
    return plays;
}

}  // namespace

std::vector<Deed> DeedsThatBring() {
    return {
        {.name = "daily-bonus",
         .call = "lobby.dailybonus",
         .open = Opening("dailyBonus"),
         .touch = Pressing("ButtonAccept")},
        {.name = "daily-gift",
         .call = "lobby.haveRewardAction",
         .open = Opening("dailyGift"),
         .touch = Pressing("Choice1"),
         .isForGuests = false},
        {.name = "share",
         .call = "lobby.haveRewardAction",
         .open = Opening("freeCoins"),
         .touch = Pressing("ButtonShare"),
         .isForGuests = false},
        {.name = "present",
         .call = "POST /collect/",
         .open = IsThere,
         .touch = Pressing("Collect"),
         .give = [](Game& game) { game.backend.Gifts().Give(game.Record()); }},
        {.name = "chest",
         .call = "POST /chest/",
         .open = OpensChest,
         .touch = Pressing("ButtonOpen"),
         .give = GiveChest},
        {.name = "chest-double",
         .call = "GET /video/double",
         .open = EmptiesChest,
         .touch = Pressing("ButtonDouble"),
         .give = GiveChest},
        {.name = "collection",
         .call = "POST /collections/",
         .open = Opening("collections"),
         .touch = Pressing("Collect"),
         .isAnew = true},
        {.name = "wheel", .call = "POST /play", .open = Opening("wheel"), .touch = Pressing("SpinButton")},
        {.name = "wheel-ticket",
         .call = "POST /ticket/",
         .open = OpeningWheel(ExtraBonus::RewardTicket),
         .touch = Pressing("SpinButton"),
         .give = GiveTickets,
         .isAnew = true},
        {.name = "golden",
         .call = "POST /ticket/",
         .open = OpensGoldenWheel,
         .touch = Pressing("SpinButton"),
         .give = GiveGoldenTickets,
         .isAnew = true},
        {.name = "wheel-video",
         .call = "GET /video/double",
         .open = OpensGoldenWheel,
         .touch = Pressing("ButtonVideo"),
         .give = HaveCampaigns},
        {.name = "hourly", .call = "POST /play", .open = OpensShop, .touch = TakesHourly},
        {.name = "promised", .call = "POST /promo/", .open = IsThere, .touch = Happening([](Game&) {
                                                                          PromisedPresents::Current().Give("present1");
                                                                      })},
        {.name = "letter", .call = "POST /promo/", .open = IsThere, .touch = Happening(OpenLetter)},
        {.name = "free-coins",
         .call = "POST /periodicAction/",
         .open = IsThere,
         .touch = Happening([](Game&) { ICampaigns::Current().KnockDecisionPoint("OPEN_AD"); }),
         .give = HaveCampaigns,
         .isAnew = true},
        {.name = "pawn",
         .call = "POST /buy$",
         .open = IsThere,
         .touch = Happening([](Game& game) { WinMatches(game, 1); }),  // that brings its last parts
         .isAnew = true},
        {.name = "win-by-default",
         .call = "game.acceptWin",
         .open = SitsDown,
         .touch = Happening([](Game& game) {
             if (auto* const match = game.server.FindMatch(game.Account())) match->LetBotLeave();
         }),
         .isAnew = true},
    };
}

}  // namespace lost_answers
