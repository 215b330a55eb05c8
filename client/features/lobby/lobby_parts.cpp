#include "client/features/lobby/lobby_parts.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/game_client/game_client.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {

void RulesChoice::Describe(ClassBuilder<RulesChoice>& type) {
    type.Base<Actor>().Inject(&RulesChoice::rules_).Field("row", &RulesChoice::row_);
}

void RulesChoice::OnAwake() {
    Actor::OnAwake();
    if (!row_) return;
    if (IsLudoWanted()) row_->Choose(1);  // the row itself knows what the player has chosen since
    row_->OnChosen.AddListener<&RulesChoice::OnChosen>(this);
}

/// By the server, for players who haven't chosen yet.
bool RulesChoice::IsLudoWanted() {
    using namespace Domain::GameFramework;
    const auto* const client = KestrowLib::GameClient::Get();
    const auto wanted = client ? client->Modes().GetGameMode(client->Modes().GetDefaultGameMode(-1)) : nullptr;
    return wanted && wanted->Name == GameModeHelper::GetModeExtensionRequest(GameMode::Ludo);
}

void RulesChoice::OnStart() {
    Actor::OnStart();
    if (row_) OnChosen(row_->Chosen());
}

void RulesChoice::OnChosen(int index) {
    using Domain::GameFramework::GameMode;
    const GameMode mode = index == 0 ? GameMode::Rudivirod : GameMode::Ludo;
    rules_->SetSelectedGameMode(mode);
    const auto* const client = KestrowLib::GameClient::Get();
    if (!client) return;
    const std::string name = Domain::GameFramework::GameModeHelper::GetModeExtensionRequest(mode);
    if (const auto offered = client->Modes().GetGameMode(name)) client->Modes().SetCurrentGameModeId(offered->Id);
}

void LineNotice::Describe(ClassBuilder<LineNotice>& type) {
    type.Base<Actor>().Field("tables", &LineNotice::tables_).Field("notice", &LineNotice::notice_);
}

void LineNotice::OnAwake() {
    Actor::OnAwake();
    using KestrowLib::ConnectionEvents;
    ConnectionEvents::OnLoginComplete.AddListener<&LineNotice::OnConnected>(this);
    ConnectionEvents::OnReloginComplete.AddListener<&LineNotice::OnConnected>(this);
    ConnectionEvents::OnRecoveredConnection.AddListener<&LineNotice::OnConnected>(this);
    ConnectionEvents::OnLostConnection.AddListener<&LineNotice::OnLost>(this);
}

void LineNotice::OnStart() {
    Actor::OnStart();
    Open(KestrowLib::IGameClient::Current().IsTheoreticallyConnected());
}

void LineNotice::Open(bool isConnected) {
    constexpr float Dimmed = 0.4f;
    if (notice_) notice_->SetActive(!isConnected);
    if (!tables_) return;
    tables_->SetInteractable(isConnected);
    engine::KillTweensOf(*tables_);
    engine::FadeTo(*tables_, isConnected ? 1 : Dimmed, 0.18f);
}

}  // namespace TandrelRudivirod::Presentation
