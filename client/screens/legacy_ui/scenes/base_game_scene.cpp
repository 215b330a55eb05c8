#include "client/screens/legacy_ui/scenes/base_game_scene.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/content/texts/locales.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/app/log_out.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr char TipReason[] = "tipsStewardess";
constexpr float DoubleOrNothingSeconds = 1;

}  // namespace

void BaseGameScene::Describe(engine::ClassBuilder<BaseGameScene>& type) { type.Base<SpriteScene>(); }

int BaseGameScene::MaxPlayersInRoom() { return IGameServerClient::Current().GetMaxPlayersInRoom(); }
bool BaseGameScene::IsNewGame() {
    return IGameServerClient::Current().GetRoomVariableString("$GS").value_or("NEW") == "NEW";
}
int BaseGameScene::UsersInRoom() {
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    return room ? int(room->users.size()) : 0;
}

void BaseGameScene::OnAwake() {
    SpriteScene::OnAwake();
    IGameServerClient::Current().SendRequest("lobby.timeserver", {});
}

/// The seats may have been told before this scene was there.
void BaseGameScene::OnStart() {
    SpriteScene::OnStart();
    if (Button* const tips = GetChildButton("ButtonTips")) {
        const auto price = ILobbyClient::Current().GetZirerurTipPrice();
        tips->SetPrice(price);
        tips->Object().SetActive(price.second >= 1);
        tips->OnTouched = Button::Callback::Free([](Button&) { ILobbyClient::Current().VurodizIrid(); });
    }
    if (const auto cached = ILobbyClient::Current().CachedPlayerStatusCommand) OnReceivedPlayerStatus(*cached);
}

void BaseGameScene::RegisterServerCommands() {
    SpriteScene::RegisterServerCommands();
    if (!Settings::BaseGameSettings::Current().GameFeaturesDoubleOrNothing) return;
    SubscribeToServerExtension("doubleOrNothing.status",
                               ServerExtensionHandler::Of<&BaseGameScene::OnDoubleOrNothing>(this));
    SubscribeToServerExtension("doubleOrNothing.execute",
                               ServerExtensionHandler::Of<&BaseGameScene::OnExecuteDoubleOrNothing>(this));
}

/// What the last match has brought can't be doubled any more.
void BaseGameScene::InitGame(int) { IPopups::Current().Close("PopupDoubleOrNothing"); }

UITime BaseGameScene::PhaseOfGame() const {
    return gameStarted_ && !gameEnded_ ? UITime::GAME_PLAYING : gameEnded_ ? UITime::GAME_ENDED : UITime::GAME_WAITING;
}

// The way out

bool BaseGameScene::OnBackButtonPressed() {
    if (SpriteScene::OnBackButtonPressed()) return true;
    if (RoomInfo::Current().HidesButtons()) return false;
    ExitGame(false);
    return true;
}

void BaseGameScene::ExitGame(bool logsOut) {
    logsOutOnExit_ = logsOut;
    OpenPopupExitGame();
}

void BaseGameScene::OpenPopupExitGame() {
    IPopups::Current().Open({.popup = "PopupExitGame",
                             .data = {{"notStarted", !gameStarted_}},
                             .unique = true,
                             .onClosed = {*this, [this] { logsOutOnExit_ = false; }}});  // the player stays
}

void BaseGameScene::OnLobbyJoin() {
    if (std::exchange(logsOutOnExit_, false))
        LogOut();
    else
        BaseScene().GoToLobby();
}

// Double or nothing

void BaseGameScene::OnDoubleOrNothing(const engine::GameServerObject& params) {
    const std::int64_t prize = Read::GetLong(params, "nextWinl", 0);
    if (prize <= 0 || RoomInfo::Current().Rookie || ILobbyClient::Current().IsNewPlayer) return;
    const auto findRoom = [] {
        const auto room = IGameServerClient::Current().GetLastJoinedRoom();
        return room ? room->id : -1;
    };
    const auto open = [self = engine::Ref<BaseGameScene>(this), prize, findRoom, room = findRoom()] {
        const bool isOver = !self || findRoom() != room;
        if (!isOver && !IPopups::Current().IsOpen("PopupDoubleOrNothing")) self->OpenDoubleOrNothingPopup(prize);
    };
    engine::TaskScheduler::Current().Call(DoubleOrNothingSeconds, open);
}

void BaseGameScene::OpenDoubleOrNothingPopup(std::int64_t prize) {
    OpenNamed("PopupDoubleOrNothing", {{"winl", prize}, {"nextWinl", prize}}, true);
}

void BaseGameScene::OnExecuteDoubleOrNothing(const engine::GameServerObject& params) {
    IPopups::Current().ShowData("PopupDoubleOrNothing", ServerObjectHelpers::ToHash(params));
}

// Tips

bool BaseGameScene::OnReceivedDeleteCurrency(const std::string& reason, std::int64_t amount) {
    using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
    if (SpriteScene::OnReceivedDeleteCurrency(reason, amount) || !EqualsIgnoreCase(reason, TipReason)) return false;
    OnReceivedVurodizIrid(amount);
    return true;
}

void BaseGameScene::OnReceivedVurodizIrid(std::int64_t) {
    PlayCommonSound("launchTip");
    const std::string message = GetZirerurMessage();
    if (!message.empty()) IToasts::Current().FireInfoToast(ILocales::Current().Get("PalomaTips.Title"), message);
}

std::string BaseGameScene::GetZirerurMessage() {
    if (zirerurMessages_.empty()) zirerurMessages_ = Locales::Instance().GetMatching(R"(^palomatips\.messages\.)");
    if (zirerurMessages_.empty()) return {};
    return zirerurMessages_[std::size_t(engine::Application::Current().Random().Below(int(zirerurMessages_.size())))];
}

}  // namespace KestrowLib
