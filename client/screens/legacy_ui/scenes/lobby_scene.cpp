#include "client/screens/legacy_ui/scenes/lobby_scene.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/share_controller.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/travel/traveler.h"

namespace KestrowLib {
namespace {

using namespace KestrowLib::Extensions;
using namespace Kestrow::SDK::Extensions;

engine::Vec3 OffsetIn(const engine::Table& entry) {
    return {MiscExt::GetFloat(entry, "offsetX", 0), MiscExt::GetFloat(entry, "offsetY", 0), 0};
}

engine::Vec3 Flat(engine::Vec3 position) { return {position.x, position.y, 0}; }

}  // namespace

void LobbyScene::Describe(engine::ClassBuilder<LobbyScene>& type) {
    type.Base<BaseLobbyScene>()
        .Field("gameNeedsMinimumLevelToCreateGame", &LobbyScene::gameNeedsMinimumLevelToCreateGame_)
        .Field("gameHasRoundsMode", &LobbyScene::gameHasRoundsMode_)
        .Field("gameHasFastMode", &LobbyScene::gameHasFastMode_)
        .Field("gameHasPairsMode", &LobbyScene::gameHasPairsMode_)
        .Field("gameHasPrivateMode", &LobbyScene::gameHasPrivateMode_)
        .Field("genericLobbyButtonTemplate", &LobbyScene::genericLobbyButtonTemplate_);
}

void LobbyScene::OnAwake() {
    BaseLobbyScene::OnAwake();
    const auto& levels = ILobbyClient::Current().LevelRanges;
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    lockCreateButton_ =
        gameNeedsMinimumLevelToCreateGame_ && player && levels.size() > 1 && player->Level() < levels[1];
}

void LobbyScene::OnStart() {
    BaseLobbyScene::OnStart();
    auto& server = IGameServerClient::Current();
    for (const char* item : {"lobby.private.game", "lobby.pair.game", "lobby.fast.game"})
        server.SendRequest("store.itemsByEquipmentType", {{"et", item}, {"zone", ""}});
    server.SendRequest("lobby.haveRewardAction", {{"d", "social.dailyGift"}, {"u", 0}});
    if (auto* const widget = Node::GetChildWidget<ILobbyWidget>("NewLobbyWidget"))
        widget->Configure({{"lockCreateButton", lockCreateButton_}}, nullptr);
    if (auto* const column = Node::GetChildWidget<ILobbyWidget>("LobbyButtonsManager"))
        column->Configure({{"newbie", ILobbyClient::Current().IsNewbiePlayer()}}, nullptr);
    if (Button* const share = GetChildButton("ShareButton")) {
        share->OnTouched = Button::Callback{*this, [this](Button&) { ShareLink(); }};
        share->Object().SetActive(Settings::DefaultGameServerSettings::Current().Options.ShareButtonEnabled);
    }
    server.SendRequest("lobby.profile", {{"id", server.GetPlayerKestrowId()}, {"zone", "cacheInfo"}});
}

void LobbyScene::NotifyTravelOutroCompleted(const Events::AppLifeCycleTravelOutroCompletedEvent& event) {
    try {
        BaseLobbyScene::NotifyTravelOutroCompleted(event);
    } catch (const std::exception&) {
        KWLog::F(CommonLogCategories::Scene, std::current_exception())(
            "Failed to process scene outro event traveleing to: {0}", Traveler::LastScene());
    }
}

// Laid out by the server

void LobbyScene::ConfigureLobbyButtons(const engine::Table& content) {
    PlaceButtons(MiscExt::GetList(content, "lobbyButtons"));
    if (engine::SceneObject* const games = GetChildSceneObject("WidgetMiniGameCarousel")) {
        const engine::Table entry = HashtableExtensions::GetHash(content, "miniGameCarousel");
        games->SetActive(MiscExt::GetBool(entry, "enabled", false));
        if (games->IsActive()) games->Transform().SetPosition(Flat(games->Transform().Position() + OffsetIn(entry)));
    }
    for (const engine::Value& extra : MiscExt::GetList(content, "extraButtons"))
        if (const auto* const entry = extra.If<engine::Table>()) AddExtraButton(*entry);
}

/// Positions are those from before any of them moved, so that two can change places.
void LobbyScene::PlaceButtons(const engine::ValueList& buttons) {
    struct Place {
        engine::SceneObject* object = nullptr;
        engine::Vec3 position;
        engine::Table entry;
    };
    std::vector<Place> places;
    for (const engine::Value& button : buttons) {
        Place place;
        if (const auto* const entry = button.If<engine::Table>()) place.entry = *entry;
        place.object = GetChildSceneObject(MiscExt::GetString(place.entry, "name", ""));
        if (place.object) place.position = place.object->Transform().Position();
        places.push_back(std::move(place));
    }
    for (const Place& place : places) {
        if (!place.object) continue;
        const int to = MiscExt::GetInt(place.entry, "position", -1);
        if (MiscExt::InRange(places, to))
            place.object->Transform().SetPosition(Flat(places[std::size_t(to)].position + OffsetIn(place.entry)));
        if (!MiscExt::GetBool(place.entry, "enabled", true)) place.object->SetActive(false);
    }
}

void LobbyScene::AddExtraButton(const engine::Table& entry) {
    engine::SceneObject* const below = GetChildSceneObject(MiscExt::GetString(entry, "buttonToOverlap", ""));
    if (!MiscExt::GetBool(entry, "enabled", false) || !below || !genericLobbyButtonTemplate_) return;
    engine::SceneObject& made = InstantiateObject(*genericLobbyButtonTemplate_, &Object());
    made.SetName(MiscExt::GetString(entry, "nameDelta", "CHANGE_MY_NAME"));
    if (auto* const button = made.Get<ILobbyWidget>()) button->Configure(entry, below);
}

void LobbyScene::ConfigureSpecialOffer(const engine::Table& content) {
    engine::SceneObject* const offer = GetChildSceneObject("WidgetSpecialOffer");
    if (!offer) return;
    const engine::Table entry = HashtableExtensions::GetHash(content, "specialOffer");
    auto* const widget = offer->Get<ILobbyWidget>();
    if (!MiscExt::GetBool(entry, "enabled", false)) {
        if (widget) widget->Configure({}, nullptr);
        return offer->Destroy();
    }
    engine::SceneObject* const below = GetChildSceneObject(MiscExt::GetString(entry, "buttonToOverlap", ""));
    if (!below || !widget) return;
    engine::Table complete{{"offsetX", 0},
                           {"offsetY", 0},
                           {"scale", 100},
                           {"coinsColor", "#FFFFFFFF"},
                           {"priceColor", "#FFFFFFFF"},
                           {"titleColor", "#FFFFFFFF"},
                           {"graphicResource", "graphicsResources/mobile/{0}/widgets/special_offer_bg"},
                           {"packToRequest", "PACK-ITEMPACK-GENERIC-LABEL"}};
    for (const auto& [name, value] : entry) complete[name] = value;
    widget->Configure(complete, below);
}

void LobbyScene::CollectDailyBonus() {
    if (auto* const widget = Node::GetChildWidget<ILobbyWidget>("NewLobbyWidget"))
        widget->Configure({{"collectDailyGift", true}}, nullptr);
}

// What can be reached from here

void LobbyScene::OpenPopupCreateGame(std::int64_t friendId, const std::string& nickname, bool isFriend) {
    OpenNamed("PopupCreateGame",
              {{"rounds", gameHasRoundsMode_},
               {"pairs", gameHasPairsMode_},
               {"fast", gameHasFastMode_},
               {"private", gameHasPrivateMode_},
               {"friendId", friendId},
               {"nickname", nickname},
               {"isFriend", isFriend}},
              true);
}

void LobbyScene::ShareLink() {
    KestrowPlugin::ShareController::ShareGameLink(ProjectSettings::GetGameHost(), ProjectSettings::GetGameName());
}

void LobbyScene::OnReceivedCurrencyPack(const engine::GameServerArray& packs) {
    const auto* const first = packs.Find<engine::GameServerObject>(0);
    if (!first || !Settings::DefaultGameServerSettings::Current().Options.ShowPopupNoAds) return;
    const auto open = [this, pack = *first] { OpenNamed("PopupNoAds", pack, true); };
    IPurchases::Current().RegisterProducts(engine::GameServerArray::Of(*first), {*this, open});
}

void BaseLobbyScene::Describe(engine::ClassBuilder<BaseLobbyScene>& type) { type.Base<SpriteScene>(); }

}  // namespace KestrowLib
