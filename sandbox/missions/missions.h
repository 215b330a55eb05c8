#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "sandbox/backend/player_records.h"

namespace sandbox {

class BackendServices;
class GameServer;
class Payouts;

/// What players are set to do (sandbox/data/missions.json), by families with periods of their own. The servers keep
/// what a player has done: clients hear of it, and prove by it what they have finished. Each reward is paid once.
class Missions {
public:
    Missions(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts,
             std::string dataFile);

    /// Something that counts has happened: "gameplayed", "gamewon", "pawnkilled".
    void Count(const Account& account, const std::string& what);

private:
    using Object = engine::Table;
    struct Told {
        std::int64_t account, time;
        Object event;
    };

    Object Data() const;
    std::int64_t Now() const;
    /// What is kept of the player's missions of this family, in its present period.
    Object& StateOf(PlayerRecord& player, const std::string& family);
    void Fill(Object& state, const Object& family);
    /// What the player has done before the period ended counts for it, whoever told it or didn't.
    void Finish(PlayerRecord& player, Object& mission, const Object& definition, std::int64_t end);
    void CountRound(Object& mission, const Object& definition);
    /// None when the player has no such mission.
    Object* Find(PlayerRecord& player, std::int64_t mission, std::string* family = nullptr);
    Object DefinitionOf(const std::string& family, const Object& mission) const;

    /// Some are for new players only, or for those who were told to begin anew.
    bool IsFor(PlayerRecord& player, const Object& family);
    Object DescribeFamily(PlayerRecord& player, const std::string& family, const std::string& language);
    bool IsWorthShowing(PlayerRecord& player, const std::string& family, const Object& mission) const;
    Object Describe(const std::string& family, const Object& mission, const std::string& language) const;
    /// False while the player isn't here.
    bool Tell(const Account& account, const Object& event);
    void TellMissed(const Account& account);
    /// What may have reached nobody is told again when the player comes back.
    void OnGone(const Account& account);
    bool IsSurelyHeard(const Told& told) const;
    bool HasProvenBy(PlayerRecord& player, const engine::Value& uuid) const;
    /// Uses up what the client has sent as its proof. False when it isn't enough.
    bool IsProven(PlayerRecord& player, Object& mission, const Object& definition, const Object& proof);
    bool IsKnown(PlayerRecord& player, const Object& atom, const Object& definition);

    GameServer& game_;
    PlayerRecords& players_;
    Payouts& payouts_;
    std::string dataFile_;
    std::vector<Told> lastTold_;
};

}  // namespace sandbox
