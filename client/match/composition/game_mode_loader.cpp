#include "client/match/composition/game_mode_loader.h"

#include "client/core/neighbours/i_engine_preferences.h"

namespace TandrelRudivirod::Domain::GameFramework {

GameModeLoader::GameModeLoader()
    : selected_(KestrowLib::IEnginePreferences::Current().GetInt("LudoModeActive", 0) == 1 ? GameMode::Ludo
                                                                                           : GameMode::Rudivirod) {}

Kestrow::SDK::Gameplay::IGameModeProvider& GameModeLoader::GetGameModeProvider() {
    return selected_ == GameMode::Ludo ? ludo_ : rudivirod_;
}

}  // namespace TandrelRudivirod::Domain::GameFramework
