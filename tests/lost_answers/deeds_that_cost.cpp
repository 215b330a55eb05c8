#include "client/base/core/neighbours/i_popups.h"
#include "client/features/accounts/popup_change_nick.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/lobby/doors.h"
#include "client/features/rooms/popup_create_game.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/button.h"
#include "tests/lost_answers/deeds.h"

namespace lost_answers {

using namespace KestrowLib;

namespace {

bool BuysCoins(Game& game, double) {
    using namespace Services::InApps;
    auto& shop = game.Get<IInAppsService>();
    const auto pack = shop.TryRequestProduct("rudivirod.coins.1", "PLAYSTORE");
    if (!pack) return false;
    shop.Purchase(pack, PaymentZone::COINS_STORE, OnPurchaseCompleteDelegate::Free([](PurchaseResult, ReceiptPtr) {}));
    return true;
}

/// After the word about the last purchase has been read.
bool BuysMoreCoins(Game& game, double patience) {
    for (const char* const button : {"Confirm", "ButtonAccept", "Accept", "Close"}) game.Press(button, 0.3);
    return BuysCoins(game, patience);
}

bool OpensCup(Game& game) {
    return game.Watch(20, [] { return Tournaments::TournamentManager::Get().HasNext(); }) &&
           Doors::Current().Open("cup");
}

bool SitsDown(Game& game, double) {
    game.SitDown();
    return true;
}

/// Wins a match, since everybody else leaves.
bool ComesToResults(Game& game) {
    if (game.IsIn("LobbyScene")) {
        game.SitDown();
        const auto plays = [&] { return game.IsIn("GameScene") && game.server.FindMatch(game.Account()); };
        if (!game.Watch(20, plays)) return false;
        game.Watch(5);
        game.server.FindMatch(game.Account())->LetBotLeave();
    }
    const bool isAsked = game.Press("Double", 40);
    game.Watch(2);
    return isAsked;
}

/// The boxes of older screens turn before they tell.
void WishForPrivateGame() {
    auto* const popup = Node::FindPopup<PopupCreateGame>();
    CheckBox* const box =
        popup ? popup->GetChildCheckBox("CheckBox", popup->GetChildSceneObject("ImagePrivateGame")) : nullptr;
    if (!box || box->IsChecked()) return;
    box->ToggleChecked();
    box->OnTouched(*box);
}
bool OpensNewGame(Game& game) {
    if (!Node::FindPopup<PopupCreateGame>()) IPopups::Current().Open({.popup = "PopupCreateGame", .unique = true});
    game.Watch(3);
    return Node::FindPopup<PopupCreateGame>() != nullptr;
}
bool OpensPrivateGame(Game& game) {
    const bool isOpen = OpensNewGame(game);
    WishForPrivateGame();
    return isOpen;
}
/// Whoever has the option already, while nobody can say so.
bool OpensPrivateGameUnknown(Game& game) {
    const auto usual = std::exchange(game.server.Network().faults.delay, [](const auto&, const std::string& answer) {
        return answer == "store.inventory" ? std::nullopt : std::optional(std::chrono::milliseconds(0));
    });
    const bool isOpen = OpensPrivateGame(game);
    game.Watch(15);
    game.server.Network().faults.delay = usual;
    WishForPrivateGame();
    return isOpen;
}

bool OpensNames(Game& game) {
    if (Node::FindPopup<PopupChangeNick>()) return true;
    const auto init = [](PopupChangeNick& popup) { popup.Init(PopupChangeNick::Unknown); };
    Node::OpenPopup<PopupChangeNick>(engine::Delegate<void(PopupChangeNick&)>::Free(init));
    game.Watch(3);
    return Node::FindPopup<PopupChangeNick>() != nullptr;
}
bool TypesName(Game& game) {
    if (!OpensNames(game)) return false;
    Node::FindPopup<PopupChangeNick>()->GetChildWidget<InputField>("TextField")->SetText("Zelda77");
    game.Watch(5);
    return true;
}
bool BuysName(Game& game, double patience) {
    return game.Press("ButtonBuyCoins", patience) && game.Press("ButtonAccept", 3);
}

/// It is all that the older lobby has to tell.
void OfferLottery(Game& game) {
    using engine::GameServerArray, engine::GameServerObject;
    game.ChooseOlderLobby();
    game.ChangeServerProperties(R"("use_v2": )", "false", 4);
    game.server.Add("campaign.list", [](auto&, const auto&) -> std::optional<GameServerObject> {
        const GameServerObject action{{"id", std::int32_t(7)}, {"gr", true},
                                      {"tit", "NULL"},         {"m", "Look at this"},
                                      {"g", "campaigns/pawn"}, {"d", std::uint8_t(255)}};
        return GameServerObject{
            {"c", GameServerArray::Of(GameServerObject{
                      {"a", action}, {"onlyShow", true}, {"extraInfo", "campaign.christmasLottery"}})}};
    });
}

bool ComesToOlderTable(Game& game) {
    if (game.IsIn("OlderLobbyScene")) game.SitDown();
    return game.Watch(20, [&] { return game.IsIn("OlderGameScene") && !Traveler::IsTraveling(); });
}

const engine::SceneObject* FindReRoll(Game& game) {
    const auto* const panel = game.app->Scenes().FindObject("Front/Players/ReRoll/Panel");
    return panel && panel->IsActiveInHierarchy() ? panel : nullptr;
}
bool ComesToReRoll(Game& game) {
    if (game.IsIn("LobbyScene")) game.SitDown();
    if (!game.Watch(20, [&] { return game.IsIn("GameScene") && !Traveler::IsTraveling(); })) return false;
    return game.Watch(60, [&] {
        if (FindReRoll(game)) return true;
        game.TapSeen("Front/Safe/Hint/Plate") || game.TapSeen("Plate");
        return false;
    });
}
bool ReRolls(Game& game, double patience) {
    return game.Watch(patience, [&] {
        const auto* const panel = FindReRoll(game);
        return panel && panel->GetAllInTree<engine::TapButton>().front()->Tap();
    });
}

}  // namespace

std::vector<Deed> DeedsThatCost() {
    return {
        {.name = "shop", .call = "POST /payment/", .open = IsThere, .touch = BuysCoins, .isAnew = true},
        {.name = "shop-again", .call = "POST /payment/", .open = IsThere, .touch = BuysMoreCoins, .isAnew = true},
        {.name = "slots",
         .call = "POST /minislots/play",
         .open = Opening("slots"),
         .touch = Pressing("ButtonSpinStop"),
         .isAnew = true},
        {.name = "quiz",
         .call = "POST /quiz/answer",
         .open = Opening("quiz"),
         .touch = Pressing("Answer0"),
         .isAnew = true},
        {.name = "season-unlock",
         .call = "POST /path/unlock",
         .open = Opening("season"),
         .touch = Pressing("Unlock"),
         .isAnew = true},
        {.name = "pet-raise",
         .call = "POST /level-up",
         .open = [](Game& game) { return game.Press("Pets"); },
         .touch = Pressing("Raise"),
         .isAnew = true},
        {.name = "cup", .call = "tournament.join", .open = OpensCup, .touch = Pressing("Register")},
        {.name = "table", .call = "room.play", .open = IsThere, .touch = SitsDown, .isAnew = true},
        {.name = "own-table",
         .call = "room.new",
         .open = OpensNewGame,
         .touch = Pressing("ButtonCreate"),
         .isAnew = true},
        {.name = "double-or-nothing",
         .call = "doubleOrNothing.execute",
         .open = ComesToResults,
         .touch = Pressing("ButtonPlay")},
        {.name = "re-roll",
         .call = "tandrelRudivirod.acceptDice",
         .open = ComesToReRoll,
         .touch = ReRolls,
         .prepare =
             [](Game& game) {
                 game.server.Options().tables["TWO"].rerollPrices = {10, 20, 30};
             },
         .isAnew = true},
        {.name = "own-game", .call = "store.buy", .open = OpensPrivateGame, .touch = Pressing("ButtonCreate")},
        {.name = "own-game-owned",
         .call = "store.buy",
         .open = OpensPrivateGameUnknown,
         .touch = Pressing("ButtonCreate"),
         .give = [](Game& game) { game.Account().options = {2}; },
         .isAnew = true},
        {.name = "name-item",
         .call = "store.buy",
         .open = OpensNames,
         .touch = BuysName,
         .give = [](Game& game) { game.Account().nickname = "Somebody"; }},
        {.name = "name",
         .call = "lobby.changeNickname",
         .open = TypesName,
         .touch = Pressing("ButtonConfirm"),
         .give = [](Game& game) { game.Account().nameChanges = 1; }},  // and the first one is free
        {.name = "lottery",
         .call = "lobby.deleteCurrency",
         .open = IsThere,
         .touch = Pressing("ButtonAccept"),
         .prepare = OfferLottery},
        {.name = "tip",
         .call = "lobby.deleteCurrency",
         .open = ComesToOlderTable,
         .touch = Pressing("ButtonTips"),
         .prepare =
             [](Game& game) {
                 game.ChooseOlderLobby();
                 game.ChooseOlderTable();
                 game.server.Options().tables["TWO"].bet = 0;  // the match may end meanwhile
             },
         .isAnew = true},
    };
}

}  // namespace lost_answers
