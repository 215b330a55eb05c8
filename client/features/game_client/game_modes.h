#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/events/global_listeners.h"
#include "client/base/core/ioc/service.h"
#include "client/features/game_client/game_mode.h"

namespace KestrowLib {

struct SyncCompleteEvent;

/// The modes that the server's settings offer, and the one that the player chose last:
///   GameClient& client = *GameClient::Get();
///   if (const auto mode = client.Modes().LastGameMode()) client.Rooms().RequestPlayNow(*mode);
/// There are none until the settings have come from the server for the first time. Modes are told apart by their ids;
/// those in the list are replaced whenever the settings arrive anew, so ask again rather than keep one.
class GameModes : public IOC::IPostInjectionHook, private Events::GlobalListeners {
public:
    using Mode = std::shared_ptr<GameMode>;

    static void Describe(engine::ClassBuilder<GameModes>& type);
    void PostInjection() override;

    /// By their ids, from the lowest.
    const std::vector<Mode>& All() const { return modes_; }
    /// By the exact name, or by the id; none for an unknown one.
    Mode GetGameMode(std::string_view name) const;
    Mode GetGameMode(std::int32_t id) const;
    /// For arrows that go through all of them: the one so many places after that of this id, round and round. An
    /// unknown id counts as the first one's. Never none.
    Mode GetNeighbour(std::int32_t id, int step) const;

    /// Kept from run to run. Until the player has chosen, it is the default.
    std::int32_t CurrentGameModeId() const;
    void SetCurrentGameModeId(std::int32_t id);
    /// The current one, or the default when the current one isn't offered any more; none when neither is.
    Mode LastGameMode();

    /// What the server wants players of this language to begin with, or the group of a test that the player is in.
    std::int32_t GetDefaultGameMode(std::int32_t defaultId = 0) const;
    /// The popup that waits are shown in: each mode may have its own.
    std::string GetLoadingPopupPath();

private:
    void OnSettingsSynced(const SyncCompleteEvent& event);
    void InitGameModes();

    std::vector<Mode> modes_;
};

}  // namespace KestrowLib
