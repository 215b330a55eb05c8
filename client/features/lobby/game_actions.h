#pragma once

#include "client/base/core/game_names.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/match/model/requests/i_game_room_requests.h"

namespace TandrelRudivirod::Presentation {

/// Ways between the screens, for buttons to call.
class GameActionsHelper : public Actor {
public:
    static void Describe(ClassBuilder<GameActionsHelper>& type);

    /// Leaves the room: `playing` when the match has begun.
    void Exit(bool playing);
    /// Only once the rooms have come in.
    void BackToGameModes();
    void OpenGameSettingsPopup();

protected:
    void OnStart() override;

private:
    void OnRoomsLoaded(const RoomsLoadedSignal&) { areRoomsLoaded_ = true; }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exitGame_;
    BackToModesSignal onBackToModes_;
    std::string settingsScene_ = "options";
    bool areRoomsLoaded_ = false;
};

}  // namespace TandrelRudivirod::Presentation
