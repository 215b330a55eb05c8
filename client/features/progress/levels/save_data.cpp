#include "client/features/progress/levels/save_data.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/settings/project/scene_settings.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::Levels {
namespace {

/// In seconds.
constexpr double LongestWait = 10;

}  // namespace

void SaveData::Describe(engine::ClassBuilder<SaveData>& type) { type.Inject(&SaveData::lobby_); }

void SaveData::PostInjection() {
    lobby_->LevelUpReceived.AddListener<&SaveData::OnAnnounced>(this);
    KestrowLib::ConnectionEvents::OnLoginComplete.AddListener<&SaveData::OnLogin>(this);
}

void SaveData::OnAnnounced(const engine::GameServerObject& levelUp) {
    Announced& next = announced_.emplace_back();
    next.Level = KestrowLib::ServerObject(levelUp).GetInt("l", 0);
    next.Brings.Refresh(levelUp);
    if (KestrowLib::Settings::SceneSettings::Current().HasLevelBar()) Queue();
    OnLevelUp.InvokeSafe();
}

std::optional<ISaveData::LevelUp> SaveData::TakeLevelUps(std::int64_t level) {
    std::optional<LevelUp> all;
    for (const Announced& one : announced_) {
        if (one.Level > level) continue;
        if (!all) all.emplace();
        all->Benefits.insert(all->Benefits.end(), one.Brings.Benefits.begin(), one.Brings.Benefits.end());
    }
    std::erase_if(announced_, [level](const Announced& one) { return one.Level <= level; });
    return all;
}

// Its turn

void SaveData::Queue() {
    isWanted_ = true;
    if (turn_ != Turn::None) return;
    turn_ = Turn::Waits;
    Kestrow::SDK::Views::ScreenQueue::Current().AddFirst(
        *this, [this] { return HoldTurn(); }, KestrowLib::ScreenMoment::InLobby);
}

/// Others don't wait for a level whose points don't come.
engine::Task<> SaveData::HoldTurn() {
    const auto now = [] { return engine::Application::Current().Clock().PreciseTime(); };
    const double latest = now() + LongestWait;
    turn_ = Turn::IsHere;
    co_await engine::Until([=, this] { return !isWanted_ || (!isTaken_ && now() >= latest); });
    turn_ = Turn::None;
    const bool isEnded = !isWanted_;
    if (isEnded && !announced_.empty()) Queue();  // the next level came meanwhile
}

engine::Task<> SaveData::TakeTurn() {
    isTaken_ = true;
    Queue();
    co_await engine::Until([this] { return turn_ == Turn::IsHere; });
}

/// Whoever has lost the line logs in anew, and has still to be told.
void SaveData::OnLogin() {
    const std::int64_t account = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    const std::int64_t former = std::exchange(account_, account);
    if (former == account || former == 0) return;
    shown_.reset();
    announced_.clear();
    if (turn_ == Turn::Waits) turn_ = Turn::None;  // the queue forgets what waited for another account
}

}  // namespace TandrelRudivirod::Domain::Levels
