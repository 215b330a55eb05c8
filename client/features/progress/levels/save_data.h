#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/game_client/level_up.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Levels {

/// What the level bar has shown last, and the new levels that it hasn't celebrated yet. The bar comes and goes with the
/// lobby; this stays for the whole run, and hears what the server announces during a match. It belongs to one account.
class ISaveData : public KestrowLib::IOC::IService {
public:
    /// As the player has seen it. Points count within the level, but for UserPointsCache, which are all of them, and
    /// LevelPointsMaxCache, with which the next level begins.
    struct Shown {
        std::int64_t Level = 0, UserPointsCache = 0, LevelPointsMaxCache = 0;
        std::int64_t ParsedPointsCache = 0, ParsedMaxPointsCache = 0;
        std::int64_t MaxEnergy = 0;  ///< of the pets; 0 until it is known
    };
    using LevelUp = Models::Lobby::LevelUp;
    /// A new level, and what it brings. Its number is 0 when the server hasn't said it.
    struct Announced {
        std::int64_t Level = 0;
        LevelUp Brings;
    };

    /// Nothing before the first one, and for another account.
    virtual std::optional<Shown> Data() const = 0;
    virtual void Save(const Shown& shown) = 0;

    /// What the server has announced and the player hasn't been told of yet.
    virtual const std::vector<Announced>& PendingLevelUps() const = 0;
    /// What all of them up to this level bring, for whoever tells the player now; nothing when there are none.
    virtual std::optional<LevelUp> TakeLevelUps(std::int64_t level) = 0;
    Kestrow::SDK::React::Event<> OnLevelUp;

    /// A new level has its place among all that comes to the player unasked, from the announcement on. Ends when it is
    /// its turn; nothing else comes before EndTurn.
    virtual engine::Task<> TakeTurn() = 0;
    virtual void EndTurn() = 0;
};

class SaveData : public ISaveData, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<SaveData>& type);
    void PostInjection() override;

    std::optional<Shown> Data() const override { return shown_; }
    void Save(const Shown& shown) override { shown_ = shown; }
    const std::vector<Announced>& PendingLevelUps() const override { return announced_; }
    std::optional<LevelUp> TakeLevelUps(std::int64_t level) override;
    engine::Task<> TakeTurn() override;
    void EndTurn() override { isTaken_ = isWanted_ = false; }

private:
    enum class Turn { None, Waits, IsHere };

    void Queue();
    engine::Task<> HoldTurn();
    void OnAnnounced(const engine::GameServerObject& levelUp);
    void OnLogin();

    KestrowLib::IOC::ServiceBridge<ILobbyMode> lobby_;
    std::optional<Shown> shown_;
    std::vector<Announced> announced_;
    std::int64_t account_ = 0;  ///< whose levels they are
    Turn turn_ = Turn::None;
    bool isWanted_ = false, isTaken_ = false;
};

}  // namespace TandrelRudivirod::Domain::Levels
