#include "client/features/older_table/end_game_base.h"
#include "client/shell/scenes/current_scene.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/shell/neighbours/i_cup.h"
#include "client/shell/neighbours/i_lobby_client.h"

namespace KestrowLib {

void PopupEndGameBase::Describe(engine::ClassBuilder<PopupEndGameBase>& type) { type.Base<Popup>(); }

void PopupEndGameBase::OnAwake() {
    Popup::OnAwake();
    Closable = false;
    IsStackable = false;
}

void PopupEndGameBase::OnStart() {
    Popup::OnStart();
    if (Settings::BaseGameSettings::Current().GameFeaturesDoubleOrNothing)
        ILobbyClient::Current().RequestDoubleOrNothingStatus();
}

void PopupEndGameBase::RegisterServerCommands() {
    Popup::RegisterServerCommands();
    SubscribeToServerEvent("roomJoin", ServerCommandHandler::Of<&PopupEndGameBase::OnRoomJoin>(this));
}

void PopupEndGameBase::DismissManualAbsent() { GameScene::CloseManualAbsentPopup(); }

void PopupEndGameBase::InitCommon(bool imWinner) {
    if (auto* const audio = AudioManager::Instance()) audio->PlaySound(imWinner ? "endgame-win" : "endgame-lose", true);
    ShowEndgamePopups(imWinner);
    ICampaigns::Current().KnockGameEndDecisionPoint(imWinner);
    ICup::Current().SayIfMatchWaits();
}

void PopupEndGameBase::ExitGame(Button&) { ILobbyClient::Current().RequestExitRoom(false); }
void PopupEndGameBase::RepeatGame(Button& button) {
    if (ICup::Current().IsPlaying()) {  // who has played for the cup goes on there
        ICup::Current().ShowInLobby();
        return ExitGame(button);
    }
    if (auto* const table = dynamic_cast<BaseGameScene*>(CurrentScene::Get())) table->RequestedRepeat = true;
    ILobbyClient::Current().RequestRepeat();
}

bool PopupEndGameBase::IsCreditsPaidGame() {
    const RoomInfo room = RoomInfo::Current();
    return room.Fast || room.Pairs || room.Rounds > 1 || room.Private;
}

int PopupEndGameBase::GetNumPlayers(const PlayerBoxList& playerBoxes) {
    return int(
        std::count_if(playerBoxes.begin(), playerBoxes.end(), [](const auto& box) { return box && box->IsActive(); }));
}

std::int64_t PopupEndGameBase::GetPoints(bool imWinner, std::int64_t points, std::int64_t bet, int numPlayers) {
    return imWinner ? points : std::max(bet * numPlayers / 100, ILobbyClient::Current().MinCoinsGame() / 10);
}

std::vector<PlayerPair> PopupEndGameBase::GetOrderedPairPlayerList(const std::vector<PlayerPoints>& players,
                                                                   bool inverseSort) {
    if (players.size() < 4) return {};
    std::vector<PlayerPair> pairs{{players[0], players[2]}, {players[1], players[3]}};
    const std::int64_t lead = SumOf(pairs[0]) - SumOf(pairs[1]);
    if (inverseSort ? lead < 0 : lead > 0) std::swap(pairs[0], pairs[1]);
    return pairs;
}

void PopupExitGame::Describe(engine::ClassBuilder<PopupExitGame>& type) { type.Base<Popup>(); }

void PopupExitGame::Init(bool gameStopped) {
    if (Button* const no = GetChildButton("ButtonNo")) no->OnTouched += {*this, [this](Button&) { Close(); }};
    Button* const yes = GetChildButton("ButtonYes");
    if (!yes) return;
    yes->OnTouched += Button::Callback::Free([gameStopped](Button&) {
        ICampaigns::Current().SetLastGameResult("GAME_LEAVE");
        ILobbyClient::Current().RequestExitRoom(gameStopped);
    });
}

void PopupExitGame::ShowData(const engine::Table& data) { Init(Extensions::MiscExt::GetBool(data, "notStarted")); }

}  // namespace KestrowLib
