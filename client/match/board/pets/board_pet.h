#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/tint/tint_data.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// A pet that came along to the match. Sits on the root of its template, in a basket of its player's colour, and takes
/// part: it rises when it is its player's turn, hops when a pawn comes home and ducks when one is struck.
class BoardPet : public Actor {
public:
    static void Describe(ClassBuilder<BoardPet>& type);

    void SetPlayerColor(int playerIndex);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    void OnTurn(const Domain::Signals::Game::StartedTurnSignal& signal);
    void OnDice(const Domain::Signals::Game::FinishedDiceAnimationSignal&) { MoveHead(0); }
    void OnArrived(const Domain::Signals::Game::FinishedMovementSignal& signal);
    void OnStruck(const Domain::Signals::Game::DiePawnSignal& signal);
    /// Above its place at rest.
    void MoveHead(float height);
    /// There, and back again.
    void Bounce(float height, float rest);

    ServiceBridge<ISignalBus> signals_;
    std::shared_ptr<const Domain::TintData::PlayersColorsDefinition> colors_;
    Ref<engine::SpriteRenderer> basket_;
    Ref<engine::Transform> head_;
    float headRest_ = 0;
    int zone_ = -1;
};

/// The template of a pet, by the pet's uid.
struct PetDefinition {
    static void Describe(ClassBuilder<PetDefinition>& type);

    std::string Uid;
    std::shared_ptr<const SceneObject> PetTemplate;
};

class BoardPetsDefinition : public engine::DataAsset {
public:
    static void Describe(ClassBuilder<BoardPetsDefinition>& type);

    std::vector<PetDefinition> Pets;
};

}  // namespace TandrelRudivirod::Presentation
