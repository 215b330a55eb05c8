/*
 * Links one home to the shared pet manager. OnStart finds the HomePiece on its own object and the
 * manager there or on a parent, and subscribes only when it has both. Players who come and go are
 * passed on to the manager, and its list of pets comes back through OnPets, which puts the
 * player's active pet into the home.
 */
#include "client/match/board/pets/board_pet_receiver.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/ui/boxes/player_box.h"

namespace TandrelRudivirod::Presentation {

void BoardPetReceiver::Describe(ClassBuilder<BoardPetReceiver>& type) {
    type.Base<Actor>()
        .Inject(&BoardPetReceiver::signals_)
        .Inject(&BoardPetReceiver::features_)
        .Inject(&BoardPetReceiver::sounds_);
}

void BoardPetReceiver::OnStart() {
    Actor::OnStart();
    home_ = Get<HomePiece>();
    if (!home_) return;
    RudivirodLogger::Rudivirod().Info()("[PETS {0}] OnStart", home_->Zone());
    for (SceneObject* object = &Object(); object && !manager_; object = object->Parent())
        manager_ = object->Get<BoardPetManager>();
    if (!manager_) return;
    signals_->Subscribe<&BoardPetReceiver::OnPlayer>(this);
    signals_->Subscribe<&BoardPetReceiver::OnPlayerLeft>(this);
    manager_->OnGetPets.AddListener<&BoardPetReceiver::OnPets>(this);
    // Pets fetched before this listener was added are not announced to it again, so the present
    // list is taken once by hand; an empty one does nothing.
    OnPets(manager_->CurrentPets());  // the board may have been drawn anew
}

void BoardPetReceiver::OnPlayer(const PlayerBoxCreatedSignal& signal) {
    // Players of other zones are passed on as well, but with false: they fill their seats in the
    // manager without starting a request from here.
    const bool isWanted = signal.PlayerZone == home_->Zone() && features_->IsEnabled("pets.enabled");
    if (manager_) manager_->OnPetEnters(signal.PlayerZone, signal.PlayerId, isWanted);
}

void BoardPetReceiver::OnPlayerLeft(const PlayerBoxClearedSignal& signal) {
    if (signal.PlayerZone != home_->Zone()) return;
    manager_->OnPlayerLeaves(signal.PlayerZone);
    home_->RemovePet();
}

void BoardPetReceiver::OnPets(const BoardPetManager::Pets& pets) {
    // Needs a zone from 0 to 3. An empty seat matches no pet, since an account in decimal is never
    // an empty text.
    const std::string& player = manager_->CurrentPlayers()[std::size_t(home_->Zone())];
    const auto own = std::ranges::find_if(
        pets, [&](const auto& pet) { return pet.Active.Value() && std::to_string(pet.IdUser) == player; });
    if (own == pets.end()) return;
    home_->SetPet(own->Pet.Uid);
    home_->ActivatePet();
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::PetSpawn);
}

}  // namespace TandrelRudivirod::Presentation
