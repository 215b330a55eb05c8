#include "client/features/progress/levels/save_data.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"

namespace TandrelRudivirod::Domain::Levels {

void SaveData::Describe(engine::ClassBuilder<SaveData>& type) { type.Inject(&SaveData::lobby_); }

void SaveData::PostInjection() {
    lobby_->LevelUpReceived.AddListener<&SaveData::OnAnnounced>(this);
    KestrowLib::ConnectionEvents::OnLoginComplete.AddListener<&SaveData::OnLogin>(this);
}

std::optional<ISaveData::Shown> SaveData::Data() const {
    const bool isOwn = account_ == KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    return isOwn ? shown_ : std::nullopt;
}

void SaveData::Save(const Shown& shown) {
    shown_ = shown;
    account_ = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
}

/// Two levels at once are celebrated as one, with what both bring.
void SaveData::OnAnnounced(const engine::GameServerObject& levelUp) {
    LevelUp next;
    next.Refresh(levelUp);
    if (levelUp_) next.Benefits.insert(next.Benefits.begin(), levelUp_->Benefits.begin(), levelUp_->Benefits.end());
    levelUp_ = std::move(next);
    level_ = KestrowLib::ServerObject(levelUp).GetInt("l", 0);
    OnLevelUp.InvokeSafe();
}

void SaveData::OnLogin() {
    if (account_ != KestrowLib::IGameClient::Current().GetPlayerKestrowId()) levelUp_.reset();
}

}  // namespace TandrelRudivirod::Domain::Levels
