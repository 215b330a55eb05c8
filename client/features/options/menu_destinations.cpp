#include "client/features/options/menu_destinations.h"

#include "client/features/game_client/game_client.h"
#include "client/features/options/more_games.h"

namespace KestrowLib {

void MenuDestinations::Start() {
    static MenuDestinations destinations;
    SetCurrent(&destinations);
}

void MenuDestinations::Open(const std::string& name) {
    GameClient* const client = GameClient::Get();
    if (client && name == "invite_friends") client->ShareGame();
}

void MenuDestinations::OpenMoreGames(const engine::ValueList& games) {
    Node::OpenPopupUnique<PopupMoreGames>(
        Node::PopupLoaded<PopupMoreGames>::Free([games](PopupMoreGames& popup) { popup.Init(games); }));
}

bool MenuDestinations::IsChatOn() const {
    const GameClient* const client = GameClient::Get();
    return !client || client->IsChatEnabled();
}

void MenuDestinations::SetChatOn(bool isOn) {
    if (GameClient* const client = GameClient::Get()) client->SetIsChatEnabled(isOn);
}

}  // namespace KestrowLib
