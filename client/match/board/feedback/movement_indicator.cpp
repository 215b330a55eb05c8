#include "client/match/board/feedback/movement_indicator.h"

#include "client/base/core/extensions/ranges.h"
#include "client/match/board/feedback/ui_actor_clicked_event.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

constexpr float Near = 46;  ///< from the middle of the square to that of the sign
constexpr float Size = 56;
constexpr float TouchedSquare = 20;  ///< from its middle
constexpr float Scale = Size / 64;   ///< of the template
constexpr float Beat = 1.08f;        ///< it swells and shrinks while it waits

/// Degrees counter-clockwise from "above".
float DegreesOf(MovementIndicator::Direction direction) {
    return direction == MovementIndicator::Direction::None ? 0 : 90.f * float(int(direction) - 1);
}

}  // namespace

void MovementIndicator::Describe(ClassBuilder<MovementIndicator>& type) {
    type.Base<Actor>()
        .Inject(&MovementIndicator::signals_)
        .Inject(&MovementIndicator::commands_)
        .Field("tail", &MovementIndicator::tail_)
        .Field("number", &MovementIndicator::number_)
        .Field("deathIcon", &MovementIndicator::deathIcon_);
}

void MovementIndicator::OnAwake() {
    Actor::OnAwake();
    signals_->Subscribe<&MovementIndicator::OnSelectedDice>(this);
    signals_->Subscribe<&MovementIndicator::OnAutoMoveStarted>(this);
}

void MovementIndicator::SetValues(const std::vector<int>& diceValues, bool kills) {
    diceValues_ = diceValues;
    if (number_) number_->SetText(std::to_string(KestrowLib::Extensions::MiscExt::Sum(diceValues)));
    if (deathIcon_) deathIcon_->SetActive(kills);
}

void MovementIndicator::PlaceAt(engine::Vec3 square, Direction direction, float angle) {
    const auto turn = engine::Rotation::AroundZ(DegreesOf(direction) + angle);
    square_ = square;
    Transform().SetPosition(square + turn * engine::Vec3{0, Near});
    if (tail_) tail_->Transform().SetLocalRotation(turn);  // it points back at the square
}

engine::Rect MovementIndicator::GetBounds2D() const {
    return engine::Rect::FromCenter(Transform().Position().Xy(), {Size, Size});
}

std::vector<TouchSpot> MovementIndicator::Spots() const {
    return {{Transform().Position(), Size / 2}, {square_, TouchedSquare}};
}

void MovementIndicator::Show() {
    hidden_ = false;
    Object().SetActive(true);
    engine::KillTweensOf(Transform());
    Transform().SetLocalScale({0, 0, 1});
    engine::ScaleTo(Transform(), {Scale, Scale, 1}, 0.18f)
        .SetEase(engine::Ease::OutBack)
        .OnComplete([self = Ref(this)] {
            if (self)
                engine::ScaleTo(self->Transform(), {Scale * Beat, Scale * Beat, 1}, 0.5f)
                    .SetEase(engine::Ease::InOutSine)
                    .SetLoops(-1, engine::LoopKind::Yoyo);
        });
}

void MovementIndicator::Hide() {
    if (std::exchange(hidden_, true)) return;
    engine::KillTweensOf(Transform());
    engine::ScaleTo(Transform(), {0, 0, 1}, 0.12f);
}

void MovementIndicator::Select() {
    if (std::exchange(hidden_, true)) return;
    engine::KillTweensOf(Transform());
    engine::TweenSequence()
        .Append(engine::ScaleTo(Transform(), {Scale * 1.3f, Scale * 1.3f, 1}, 0.1f).SetEase(engine::Ease::OutQuad))
        .Append(engine::ScaleTo(Transform(), {0, 0, 1}, 0.12f));

    Domain::Signals::Game::SelectedDiceSignal chosen;
    chosen.DiceValues = diceValues_;
    signals_->Publish(chosen);
    Domain::Signals::TriggerAtomSignal step;
    step.Atom = Domain::Signals::AtomTypes::SelectMovement;
    signals_->Publish(step);
    commands_->Trigger(KestrowLib::Events::UiActorClickedEvent(Object()));
}

}  // namespace TandrelRudivirod::Presentation
