/*
 * Keeps one provider for each set of rules and hands out the one that is selected. Selecting only
 * changes which provider the next call returns; a match already begun by the other one isn't ended
 * by it.
 */
#include "client/match/model/composition/game_mode_loader.h"

#include <stdexcept>

#include "client/match/model/neighbours/admin_qa_menu_events.h"
#include "engine/app/application.h"
#include "engine/files/preferences.h"

namespace TandrelRudivirod::Domain::GameFramework {

GameModeLoader::GameModeLoader() {
    const auto& preferences = engine::Application::Current().Get<engine::Preferences>();
    // Only the value 1 selects Ludo; any other number falls back to Rudivirod.
    selected_ = preferences.GetInt("LudoModeActive") == 1 ? GameMode::Ludo : GameMode::Rudivirod;
    AdminQaMenuEvents::OnLudoGameModeChanged.AddListener<&GameModeLoader::SetSelectedGameMode>(this);
}

Kestrow::SDK::Gameplay::IGameModeProvider& GameModeLoader::GetGameModeProvider() {
    switch (selected_) {
        case GameMode::Rudivirod:
            return rudivirod_;
        case GameMode::Ludo:
            return ludo_;
    }
    // Reached only by a value that neither case names, such as a number cast to GameMode.
    throw std::out_of_range("There is no game mode " + std::to_string(int(selected_)));
}

}  // namespace TandrelRudivirod::Domain::GameFramework
