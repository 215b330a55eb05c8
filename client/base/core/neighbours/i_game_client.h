#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace engine {
struct GameServerUser;
}  // namespace engine

namespace KestrowLib {

class IGameMode;
class UserVariables;
enum class CurrencyType : int;

/// The logged-in player and the server's clock, as the game client knows them.
class IGameClient : public Neighbour<IGameClient> {
public:
    /// This device's clock less the server's, in milliseconds.
    virtual std::int64_t TimeOffset() const { return 0; }
    virtual bool IsPlayerAdmin() const { return false; }
    virtual std::string GetPlayerName() const { return {}; }
    virtual std::int64_t GetPlayerKestrowId() const { return 0; }
    /// The player's profile, or none.
    virtual UserVariables* PlayerVariables() const { return nullptr; }
    virtual bool IsSquareDevice() const { return false; }
    virtual std::string GameVersionLabel() const { return {}; }
    virtual std::int32_t IdVideoGame() const { return 0; }
    /// The store's reviewers play: they see all that the game can do.
    virtual bool IsInReviewMode() const { return false; }
    /// Playing costs lives.
    virtual bool LiveBased() const { return false; }

    // Of users of the game server, by their ids there.
    virtual std::string GetNickname(std::int32_t /*playerId*/) const { return {}; }
    /// The account; 0 when it isn't known.
    virtual std::int64_t GetKestrowId(std::int32_t /*playerId*/) const { return 0; }
    virtual std::shared_ptr<engine::GameServerUser> GetUserById(std::int32_t /*playerId*/) const { return nullptr; }
    /// Has the game server tell the profile of an account anew.
    virtual void RequestUserVariables(std::int64_t /*kestrowId*/) {}
    /// Opens the profile of an account when the server has told it.
    virtual void RequestUserProfile(std::int64_t /*kestrowId*/) {}
    /// This client's own user.
    virtual std::shared_ptr<engine::GameServerUser> MySelf() const { return nullptr; }

    /// The line to the game server is believed to be up.
    virtual bool IsTheoreticallyConnected() const { return false; }
    /// When the lobby was asked last for a sign of life, in milliseconds since 1970, UTC.
    virtual std::int64_t LastPingSendedTime() const { return 0; }
    /// The account of a user who was met before, 0 for others.
    virtual std::int64_t GetCachedKestrowId(std::int32_t /*playerId*/) const { return 0; }
    /// From here on only who is met from now on is known.
    virtual void ClearKestrowIdCache() {}
    /// None for a number that no mode has.
    virtual std::shared_ptr<IGameMode> GetGameMode(std::int32_t /*id*/) const { return nullptr; }
    /// Where the mode that was chosen last is played; empty: where all matches are.
    virtual std::string GameSceneName() const { return {}; }
    /// The popup that waits are shown in; a mode may have its own.
    virtual std::string GetLoadingPopupPath() const { return "PopupLoading"; }
    /// At the backend. Calls back when that has ended, well or not.
    virtual void SaveUserSettings(engine::Delegate<void()> onFinished = {}) { onFinished(); }

    /// Has the game server read the player anew; during a travel once that has ended, and the traveller says so.
    virtual void Reconnect() {}
    virtual void ProcessPendingReconnect() {}

    // What the start of the game tells.

    /// The game is ready for a room: the server answers with the one that the player is in.
    virtual void RequestClientReady() {}
    /// The content that the game starts with is on the device, under this name.
    virtual void OnInitialBundleDownloaded(const std::string& /*masterBundle*/) {}
    /// Everything that the game needs from the servers is there.
    virtual void OnInitialSetupFinished() {}
    /// Nothing of the player who was logged in before.
    virtual void ClearPlayerCache() {}

    // What the player is told about gains, as popups and animations.

    virtual bool NotifyVariablesUpdated() const { return true; }
    virtual void DisableNotifications() {}
    /// What came meanwhile is told now if it is forced, with or without its animations and particles.
    virtual void EnableNotifications(bool /*force*/, bool /*animate*/, bool /*particles*/) {}
    /// A burst for so much more of a currency, in the scene that is on.
    virtual void OpenPopupCurrencyAdded(CurrencyType /*currency*/, std::int64_t /*amount*/) {}
};

}  // namespace KestrowLib
