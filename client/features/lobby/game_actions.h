#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "engine/input/button.h"
#include "engine/render/sprite_renderer.h"

// Small things that the buttons of several screens do.

namespace TandrelRudivirod::Presentation {

/// The switch of the vibration: says in words and with a picture how it is.
class VibrationHandler : public Actor {
public:
    static constexpr const char* VIBRATION_ON = "Game.VibrationOn";
    static constexpr const char* VIBRATION_OFF = "Game.VibrationOff";

    static void Describe(ClassBuilder<VibrationHandler>& type);
    void Toggle();

protected:
    void OnStart() override;

private:
    void SetCorrectValues();

    Ref<KestrowLib::LocalizedLabel> vibrationMode_;
    Ref<engine::SpriteRenderer> onIcon_, offIcon_;
    Ref<engine::TapButton> button_;
};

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
