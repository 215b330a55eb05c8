#pragma once

#include "client/match/board/pets/board_pet_manager.h"
#include "client/match/board/pets/home_piece.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/servers/settings/server/feature_service.h"

namespace TandrelRudivirod::Presentation {

struct PlayerBoxCreatedSignal;
struct PlayerBoxClearedSignal;

/// Sits beside a HomePiece and brings its player's pet there: it tells the manager of each player who comes, and takes
/// the right one of the pets that the manager gets.
class BoardPetReceiver : public Actor {
public:
    static void Describe(ClassBuilder<BoardPetReceiver>& type);

protected:
    void OnStart() override;

private:
    void OnPlayer(const PlayerBoxCreatedSignal& signal);
    void OnPlayerLeft(const PlayerBoxClearedSignal& signal);
    void OnPets(const BoardPetManager::Pets& pets);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    Ref<HomePiece> home_;
    Ref<BoardPetManager> manager_;
};

}  // namespace TandrelRudivirod::Presentation
