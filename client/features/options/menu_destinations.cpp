#include "client/features/options/menu_destinations.h"

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/pages/minigame_carousel.h"
#include "client/features/options/more_games.h"
#include "client/shell/neighbours/i_friends.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

/// Those that slide in from the right.
void OpenOptions() {
    constexpr const char* Scene = "configuration";
    auto& scenes = engine::Application::Current().Scenes();
    if (!scenes.Find(Scene)) scenes.LoadAdditive(Scene);
}

}  // namespace

void MenuDestinations::Start() {
    static MenuDestinations destinations;
    SetCurrent(&destinations);
}

void MenuDestinations::Open(const std::string& name) {
    if (name == "friends" && HasFriends()) IFriends::Current().ShowList();
    if (name == "invite_friends") Doors::Current().Open("invite");
    if (name == "options") OpenOptions();
    if (name == "private_chat") Doors::Current().Open("messages");
    if (name == "ranking") Doors::Current().Open("ranking");
    if (name == "store_webview") IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true});
}

void MenuDestinations::OpenHelpDesk() { Doors::Current().Open("help"); }
void MenuDestinations::OpenMinigame(const std::string& id) {
    if (!id.empty()) WidgetMiniGameCarousel::MinigameUid() = id;
    WidgetMiniGameCarousel::OpenMinigame(WidgetMiniGameCarousel::MinigameUid());
}
void MenuDestinations::OpenTournament() { Doors::Current().Open("cup"); }
int MenuDestinations::FriendRequests() const { return HasFriends() ? Doors::Current().Badge("requests") : 0; }

void MenuDestinations::OpenMoreGames(const engine::ValueList& games) {
    Node::OpenPopupUnique<PopupMoreGames>(
        Node::PopupLoaded<PopupMoreGames>::Free([games](PopupMoreGames& popup) { popup.Init(games); }));
}

bool MenuDestinations::HasFriends() const {
    const GameClient* const client = GameClient::Get();
    return !client || client->FeaturesFriends();
}

bool MenuDestinations::IsChatOn() const {
    const GameClient* const client = GameClient::Get();
    return !client || client->IsChatEnabled();
}

void MenuDestinations::SetChatOn(bool isOn) {
    if (GameClient* const client = GameClient::Get()) client->SetIsChatEnabled(isOn);
}

}  // namespace KestrowLib
