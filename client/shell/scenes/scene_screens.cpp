// What scenes of both families open when somebody asks for it.

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/scenes/scene.h"

namespace KestrowLib::Core::ScenesLogic {

bool IScene::OpenNamed(const std::string& popup, const engine::GameServerObject& data, bool unique) {
    return IPopups::Current().Open({.popup = popup, .data = ServerObjectHelpers::ToHash(data), .unique = unique});
}

void IScene::OpenUserProfile(const engine::GameServerObject& profile) {
    if (!RoomInfo::Current().HidesButtons()) OpenNamed("PopupUserProfile", profile, true);
}

void IScene::OpenPlayerProfile(std::int64_t senderId) { IGameClient::Current().RequestUserProfile(senderId); }

void IScene::OpenInbox() {
    if (!IsLobby() && !IsGame()) return;
    IPopups::Current().Close("PopupInbox");
    OpenNamed("PopupInbox");
}

void IScene::OpenStoreWithCurrency(CurrencyType currency) { IStore::Current().OpenWithCurrency(currency); }

void IScene::ShowMissions() { OpenNamed("DailyMissionsPopup", {}, true); }

void IScene::ShowCollection(const std::string& uid) { OpenNamed("PopupCollections", {{"uid", uid}}, true); }

bool IScene::ShowTournament(const engine::GameServerObject& params) {
    return OpenNamed("PopupTournamentInfo", params, true);
}

void Scene::OpenPopupLevelUp(const engine::GameServerObject& params) {
    if (Settings::SceneSettings::Current().HasLevelBar()) return;
    IPopups::Current().Open({.popup = "PopupLevelUp",
                             .data = ServerObjectHelpers::ToHash(params),
                             .moment = ScreenMoment::InLobby,
                             .delay = LevelUpSeconds});
}

}  // namespace KestrowLib::Core::ScenesLogic
