#pragma once

#include "client/match/model/composition/game_mode_provider.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// Starts with the rules that the device's preference "LudoModeActive" asks for. From then on an administrator may
/// switch them, and the server decides by the rooms that it lets the player join.
class GameModeLoader : public IGameModeLoader {
public:
    GameModeLoader();

    GameMode SelectedGameMode() const override { return selected_; }
    void SetSelectedGameMode(GameMode mode) override { selected_ = mode; }
    Kestrow::SDK::Gameplay::IGameModeProvider& GetGameModeProvider() override;

private:
    GameMode selected_;
    GameModeProvider rudivirod_{GameMode::Rudivirod};
    GameModeProvider ludo_{GameMode::Ludo};
};

}  // namespace TandrelRudivirod::Domain::GameFramework
