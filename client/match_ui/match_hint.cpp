#include "client/match_ui/match_hint.h"

#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

const engine::Color DarkText = engine::Color::Hex(0x2B2140);

}  // namespace

void MatchHint::Describe(ClassBuilder<MatchHint>& type) {
    type.Base<Actor>()
        .Inject(&MatchHint::signals_)
        .Inject(&MatchHint::seats_)
        .Field("plate", &MatchHint::plate_)
        .Field("text", &MatchHint::text_)
        .Field("button", &MatchHint::button_)
        .Field("act", &MatchHint::act_)
        .Field("choose", &MatchHint::choose_)
        .Field("wait", &MatchHint::wait_);
}

void MatchHint::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&MatchHint::OnStartedTurn>(this);
    signals_->Subscribe<&MatchHint::OnPrepareRollDice>(this);
    signals_->Subscribe<&MatchHint::OnSelectablePawns>(this);
    signals_->Subscribe<&MatchHint::OnSelectedPawn>(this);
    signals_->Subscribe<&MatchHint::OnNoPawns>(this);
    signals_->Subscribe<&MatchHint::OnDiceClicked>(this);
    signals_->Subscribe<&MatchHint::OnReRoll>(this);
    signals_->Subscribe<&MatchHint::OnMovement>(this);
    Say("");
}

void MatchHint::OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal) {
    if (signal.IsLocalTurn) return AskToRoll();
    const auto* player = seats_->GetPlayerWithPosition(signal.PlayerTurnZone);
    if (player)
        Say("Match.TheirTurn", Look::Wait, {player->ShownName()});
    else
        Say("");
}

void MatchHint::OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal) {
    if (signal.SelectablePawns.empty()) return SayThatNoPawnMoves();  // there may still be other dice to buy
    Say("Match.ChoosePawn", Look::Choose);
}

void MatchHint::OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal) {
    if (!signal.Mandatory) Say(signal.Selected ? "Match.ChooseMove" : "Match.ChoosePawn", Look::Choose);
}

void MatchHint::AskToRoll() {
    Say("Match.RollDice", Look::Button);
    if (button_) button_->SetInteractable(true);
}

void MatchHint::Say(const std::string& textKey, Look look, const engine::ValueList& arguments) {
    if (!plate_ || !text_) return;
    if (button_) button_->SetInteractable(false);
    auto& text = *text_->Get<engine::TextRenderer>();
    const std::string before = text.Text();
    plate_->Object().SetActive(!textKey.empty());
    text.Style().richText = false;  // a name may be in it
    text.SetColor(look == Look::Wait ? engine::Color::White() : DarkText);
    plate_->SetSprite(look == Look::Button ? act_ : look == Look::Choose ? choose_ : wait_);
    if (textKey.empty()) return text_->SetPlainText("");
    text_->SetLabelText(textKey, arguments);
    if (text.Text() == before) return;
    engine::KillTweensOf(plate_->Transform());
    plate_->Transform().SetLocalScale({0.9f, 0.9f, 1});
    engine::ScaleTo(plate_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

}  // namespace TandrelRudivirod::Presentation
