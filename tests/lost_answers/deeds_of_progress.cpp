#include "client/base/core/react/i_signal_bus.h"
#include "client/features/accounts/nickname_view.h"
#include "client/features/community/friends/daily_gifts.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/goods/views/inventory_item_view.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/connection/connection_helpers.h"
#include "engine/render/text_renderer.h"
#include "tests/lost_answers/deeds.h"

namespace lost_answers {

using namespace KestrowLib;

namespace {

Deed::Touch WinningMatches(int count) {
    return Happening([count](Game& game) { WinMatches(game, count); });
}

bool OpensThings(Game& game) { return game.Press("Inventory"); }
bool PutsOnSailor(Game& game, double patience) {
    using View = TandrelRudivirod::Presentation::Inventory::InventoryItemView;
    return game.Watch(patience, [&] {
        for (auto* const view : game.app->Scenes().FindAll<View>()) {
            const auto* const name = view->Object().FindDescendant("Name");
            auto* const button = view->Get<Kestrow::SDK::UI::Button>();
            if (!view->IsActive() || !name || name->Get<engine::TextRenderer>()->Text() != "Sailor") continue;
            if (!button->IsActiveAndInteractable()) continue;
            button->Click();
            return true;
        }
        return false;
    });
}

bool OpensOtherPet(Game& game) { return game.Press("Pets") && game.Press("PetSelectorBox1"); }
bool OpensChoiceOfPets(Game& game) {
    if (!game.app->Scenes().FindObject("PetSelectorPopup")) {
        TandrelRudivirod::Presentation::SelectModeSignal mode;
        mode.GameMode = "FOUR";
        game.Get<Kestrow::SDK::React::ISignalBus>().Publish(mode);
        game.Press("Play", 3);
    }
    game.Watch(3);
    return true;
}

std::int64_t FirstFriend() {
    const auto friends = FriendListManager::Get().FriendList();
    return friends.empty() ? 0 : friends[0].Id;
}
void LoadGifts(Game& game) {
    DailyGifts::Get().Load();
    game.Watch(2);
}
bool SendsGift(Game&, double) {
    if (!FirstFriend() || !DailyGifts::Get().CanSendTo(FirstFriend())) return false;
    DailyGifts::Get().PostSendGift({FirstFriend()});
    return true;
}

bool TypesGuestName(Game& game) {
    using Popup = Kestrow::SDK::Views::NicknamePopup;
    game.Watch(1);
    if (game.app->Scenes().FindFirst<Popup>()) return true;
    auto& views = game.Get<Kestrow::SDK::Views::IUIViewService>();
    const auto request = views.CreateViewRequest<Popup>();
    request->AddViewParameter(Popup::CLOSE_BUTTON, true);
    request->Execute(views);
    game.Watch(2);
    auto* const view = game.app->Scenes().FindFirst<Popup>();
    if (!view) return false;
    view->Object().FindDescendant("Input")->Get<engine::TextField>()->SetText("Zelda77");
    view->Object().FindDescendant("Confirm")->Get<Kestrow::SDK::UI::Button>()->ToggleInteractable(true);
    game.Watch(1);
    return true;
}

void LinkAccount(Game&) { ConnectionHelpers::MergeToFacebook(); }

}  // namespace

std::vector<Deed> DeedsOfProgress() {
    return {
        {.name = "season-collect",
         .call = "POST /milestone/",
         .open = Opening("season"),
         .touch = Pressing("Collect"),
         .give =
             [](Game& game) {
                 WinMatches(game, 6);
                 game.Watch(10);
             },
         .isAnew = true},
        {.name = "season-advance",
         .call = "POST /path/advance",
         .open = IsThere,
         .touch = WinningMatches(3),
         .isAnew = true},
        {.name = "mission",
         .call = "POST /missions/collect",
         .open = Opening("missions"),
         .touch = Pressing("Collect"),
         .give =
             [](Game& game) {
                 WinMatches(game, 2);
                 game.Watch(3);
             },
         .isAnew = true},
        {.name = "mission-change",
         .call = "POST /missions/cancel",
         .open = Opening("missions"),
         .touch = Pressing("Change"),
         .isAnew = true},
        {.name = "mission-report",
         .call = "POST /missions/status",
         .open = IsThere,
         .touch = WinningMatches(1),
         .isAnew = true},
        {.name = "parts", .call = "POST /items/", .open = OpensThings, .touch = WinningMatches(1), .isAnew = true},
        {.name = "equip", .call = "POST /equip", .open = OpensThings, .touch = PutsOnSailor},
        {.name = "pet-use", .call = "POST /active", .open = OpensOtherPet, .touch = Pressing("Use")},
        {.name = "pet-choice", .call = "POST /active", .open = OpensChoiceOfPets, .touch = Pressing("Confirm")},
        {.name = "friend-gift", .call = "POST /dailyGifts", .open = IsThere, .touch = SendsGift, .give = LoadGifts},
        {.name = "friend-removed",
         .call = "POST /user/friend/",
         .open = IsThere,
         .touch = Happening([](Game&) { FriendListManager::Get().DeleteFriend(FirstFriend()); }),
         .isAnew = true},
        {.name = "guest-name",
         .call = "GET /changenicknameguest",
         .open = TypesGuestName,
         .touch = Pressing("Confirm")},
        {.name = "link", .call = "POST /merge", .open = IsThere, .touch = Happening(LinkAccount)},
        {.name = "link-last", .call = "POST /merge$", .open = IsThere, .touch = Happening(LinkAccount)},
    };
}

}  // namespace lost_answers
