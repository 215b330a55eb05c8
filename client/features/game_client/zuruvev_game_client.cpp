#include "client/features/game_client/zuruvev_game_client.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_missions.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"
#include "engine/tasks/patience.h"

namespace TandrelRudivirod::Application {
namespace {

using KestrowLib::IMissions;

/// In seconds. Without its lobby the game is no game.
constexpr double LongestWaitForMissions = 10;

}  // namespace

void ZuruvevGameClient::Describe(engine::ClassBuilder<ZuruvevGameClient>& type) {
    type.Base<GameClient>().Inject(&ZuruvevGameClient::userPetDataProvider_);
}

void ZuruvevGameClient::OnAwake() {
    GameClient::OnAwake();
    if (!KestrowLib::ProjectSettings::HasGameMissionSystem()) areMissionsAsked_.Complete();
    KestrowLib::ConnectionEvents::OnPostMerge.AddListener<&ZuruvevGameClient::RequestMissions>(this);
}

void ZuruvevGameClient::UserSettingsCompleteSync() {
    GameClient::UserSettingsCompleteSync();
    if (KestrowLib::ProjectSettings::HasGameMissionSystem()) RequestMissions();
}

void ZuruvevGameClient::RequestMissions() {
    missions_ = IMissions::Current().RequestAllUserMissions();
    areMissionsAsked_.Complete();
}

engine::Task<> ZuruvevGameClient::AwaitMissions() {
    co_await areMissionsAsked_.Task();
    const auto missions = missions_;  // they may be asked for again meanwhile
    if (missions) co_await *missions;
}

void ZuruvevGameClient::RequestClientReady() {
    login_ = {};
    SendWhenReady(login_.Token());
}

engine::Task<> ZuruvevGameClient::SendWhenReady(engine::CancellationToken login) {
    co_await engine::EndsWithin(LongestWaitForMissions, AwaitMissions());
    if (!login.IsCancelled()) GameClient::RequestClientReady();
}

void ZuruvevGameClient::OnCurrencyUpdated() {
    if (std::exchange(RequestTutorialMissionsOnCurrencyUpdate, false))
        IMissions::Current().RequestUserMissionTutorial();
}

/// What the game client says itself counts more.
engine::Table ZuruvevGameClient::GameDefaultClientData() const {
    engine::Table data = GameClient::GameDefaultClientData();
    if (const auto& pet = userPetDataProvider_->GetCachedUserPetData())
        for (const auto& [key, value] : *pet) data.Add(key, value);
    return data;
}

bool ZuruvevGameClient::IsNewbiePlayer() const {
    return PlayerVariables()->GamesPlayed <= Domain::TandrelRudivirodGameSettings::Current().NewbieGamesPlayed;
}

}  // namespace TandrelRudivirod::Application
