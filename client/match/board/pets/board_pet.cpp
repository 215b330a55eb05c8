/*
 * Moves a pet's head in answer to the signals of the match and dresses the pet in its player's
 * colours. The handlers compare the zone in a signal with zone_, which SetPlayerColor sets, and
 * then call MoveHead for a lasting height or Bounce for a passing one. Both measure from
 * headRest_, which OnAwake reads, and both stop the head's running tweens first, so the latest
 * signal wins.
 */
#include "client/match/board/pets/board_pet.h"

#include "client/match/board/tint/skeleton_tintable_object.h"
#include "client/match/ui/seat_look.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {
namespace {

namespace Game = Domain::Signals::Game;

// Offsets from headRest_: with a rest height of 40 the head rises to 46 on a turn, hops to 54 and
// ducks to 26.
constexpr float RiseOnTurn = 6, Hop = 14, Duck = -14;
constexpr float SecondsOfMove = 0.18f, SecondsOfDuck = 1;

}  // namespace

void BoardPet::Describe(ClassBuilder<BoardPet>& type) {
    type.Base<Actor>()
        .Inject(&BoardPet::signals_)
        .Field("playersColorsDefinition", &BoardPet::colors_)
        .Field("basket", &BoardPet::basket_)
        .Field("head", &BoardPet::head_);
}

void BoardPet::OnAwake() {
    Actor::OnAwake();
    // Has to be read before any tween moves the head, since later heights are added to it. Only y
    // is kept: the moves set x and z to 0.
    if (head_) headRest_ = head_->LocalPosition().y;
    signals_->Subscribe<&BoardPet::OnTurn>(this);
    signals_->Subscribe<&BoardPet::OnDice>(this);
    signals_->Subscribe<&BoardPet::OnArrived>(this);
    signals_->Subscribe<&BoardPet::OnStruck>(this);
}

void BoardPet::SetPlayerColor(int playerIndex) {
    zone_ = playerIndex;
    if (basket_)
        basket_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(
            "pet_basket_" + SeatLook::Of(playerIndex).name));
    if (!colors_) return;
    for (auto* figure : Object().GetAllInTree<Kestrow::Tintable::SkeletonTintableObject>(true))
        figure->SetPlayerColor(playerIndex, colors_->tintColors);
}

/// It comes out of the basket.
void BoardPet::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    // Down, a pause and up again take 0.18 seconds each, 0.54 in all.
    if (active) Bounce(Duck, SecondsOfMove);
}

void BoardPet::OnTurn(const Game::StartedTurnSignal& signal) {
    // A turn of another zone sends the head back to rest, which also lowers it after the pet's own
    // turn.
    MoveHead(signal.PlayerTurnZone == zone_ ? RiseOnTurn : 0);
}

void BoardPet::OnArrived(const Game::FinishedMovementSignal& signal) {
    const bool isOwn = signal.Pawn.PawnId.Zone == zone_;
    if (isOwn && signal.Movement && signal.Movement->HasSideEffect(Domain::Models::MovementSideEffect::ARRIVED_TO_END))
        Bounce(Hop, 0);
}

void BoardPet::OnStruck(const Game::DiePawnSignal& signal) {
    if (signal.Pawn.Zone == zone_) Bounce(Duck, SecondsOfDuck);
}

void BoardPet::MoveHead(float height) {
    if (!head_ || !IsActive()) return;
    engine::KillTweensOf(*head_);
    engine::MoveLocalTo(*head_, {0, headRest_ + height, 0}, SecondsOfMove).SetEase(engine::Ease::OutBack);
}

void BoardPet::Bounce(float height, float rest) {
    if (!head_) return;
    engine::KillTweensOf(*head_);
    const auto move = [this](float to) { return engine::MoveLocalTo(*head_, {0, headRest_ + to, 0}, SecondsOfMove); };
    // The last step goes to the rest height, also when the head was raised for a turn before.
    engine::TweenSequence().Append(move(height)).AppendPause(rest).Append(move(0)).Start();
}

void PetDefinition::Describe(ClassBuilder<PetDefinition>& type) {
    type.Field("uid", &PetDefinition::Uid).Field("petTemplate", &PetDefinition::PetTemplate);
}

void BoardPetsDefinition::Describe(ClassBuilder<BoardPetsDefinition>& type) {
    type.Base<DataAsset>().Field("pets", &BoardPetsDefinition::Pets);
}

}  // namespace TandrelRudivirod::Presentation
