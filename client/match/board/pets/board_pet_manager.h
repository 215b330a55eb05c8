#pragma once

#include <array>
#include <optional>

#include "client/base/core/game_names.h"
#include "client/base/core/react/event.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/match/model/composition/game_mode_controller.h"

namespace TandrelRudivirod::Presentation {

/// Asks for the pets of all players at once, when every seat is filled.
class BoardPetManager : public Actor {
public:
    using Pets = std::vector<Domain::Pets::PetUserSummary>;

    static void Describe(ClassBuilder<BoardPetManager>& type);

    /// The player of a zone has come. Without a pet nobody has to be asked for one yet.
    void OnPetEnters(int zone, std::int64_t player, bool withPet);
    /// The seat is free again, and the pets are asked for anew when it is taken.
    void OnPlayerLeaves(int zone);
    /// The account of each zone, in decimal; empty while nobody sits there.
    const std::array<std::string, 4>& CurrentPlayers() const { return players_; }
    /// None until all players are there.
    const Pets& CurrentPets() const { return pets_; }

    Kestrow::SDK::React::Event<const Pets&> OnGetPets;

private:
    engine::Task<> AskForPets();

    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> dataBase_;
    std::array<std::string, 4> players_;
    std::array<std::string, 4> askedPlayers_;  ///< whose pets the last request was for
    Pets pets_;
    std::optional<engine::Task<>> request_;
};

}  // namespace TandrelRudivirod::Presentation
