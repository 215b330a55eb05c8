#include "client/match/ui/match_hint.h"

#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {

void MatchHint::Describe(ClassBuilder<MatchHint>& type) {
    type.Base<Actor>()
        .Inject(&MatchHint::signals_)
        .Inject(&MatchHint::seats_)
        .Inject(&MatchHint::movements_)
        .Inject(&MatchHint::diceIndex_)
        .Inject(&MatchHint::reRoll_)
        .Inject(&MatchHint::pawns_)
        .Inject(&MatchHint::board_)
        .Inject(&MatchHint::rules_)
        .Field("plate", &MatchHint::plate_)
        .Field("text", &MatchHint::text_)
        .Field("button", &MatchHint::button_)
        .Field("dice", &MatchHint::dice_)
        .Field("act", &MatchHint::act_)
        .Field("wait", &MatchHint::wait_);
}

void MatchHint::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&MatchHint::OnStartedTurn>(this);
    signals_->Subscribe<&MatchHint::OnPrepareRollDice>(this);
    signals_->Subscribe<&MatchHint::OnDiceClicked>(this);
    signals_->Subscribe<&MatchHint::OnFinishedDiceAnimation>(this);
    signals_->Subscribe<&MatchHint::OnSelectablePawns>(this);
    signals_->Subscribe<&MatchHint::OnSelectedPawn>(this);
    signals_->Subscribe<&MatchHint::OnNoPawns>(this);
    signals_->Subscribe<&MatchHint::OnReRoll>(this);
    signals_->Subscribe<&MatchHint::OnMovement>(this);
    signals_->Subscribe<&MatchHint::OnAutoMove>(this);
    if (button_ && dice_)
        button_->OnTap(engine::Delegate<void()>::Of<&Dices::DiceRollManager::ClickRollDicesAsLocalPlayer>(dice_.Get()));
    Say("");
}

void MatchHint::OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal) {
    isLocalTurn_ = signal.IsLocalTurn;
    const auto* player = isLocalTurn_ ? nullptr : seats_->GetPlayerWithPosition(signal.PlayerTurnZone);
    if (player)
        Say("Match.TheirTurn", Look::Wait, {player->ShownName()});
    else
        Say("");
}

/// The offer of other dice stands between the roll and the movement that it forces.
void MatchHint::OnFinishedDiceAnimation(const Domain::Signals::Game::FinishedDiceAnimationSignal& signal) {
    if (!signal.IsLocal || signal.IsAutoActive || !reRoll_->ActiveReRollTimer) return;
    const auto roll = movements_->GetMovementsFromDiceIndex(diceIndex_->DiceIndex);
    const auto pawns = roll ? roll->GetSelectablePawns() : std::vector<Domain::Models::Pawn>();
    if (!pawns.empty() && roll->HasMandatoryMovement()) SayWhatIsForced(pawns.front().PawnId);
}

void MatchHint::OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal) {
    if (signal.SelectablePawns.empty()) return SayThatNoPawnMoves();  // there may still be other dice to buy
    Say("Match.ChoosePawn", Look::Choose);
}

void MatchHint::OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal) {
    if (signal.Mandatory) return SayWhatIsForced(signal.PawnId);
    Say(signal.Selected ? "Match.ChooseMove" : "Match.ChoosePawn", Look::Choose);
}

void MatchHint::SayThatNoPawnMoves() {
    if (!AreAllAtHome()) return Say("Match.NoMove");
    const bool isLudo = rules_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo;
    Say("Match.PawnLeavesWith", Look::Wait, {isLudo ? 6 : 5});
}

/// Those that aren't in the goal yet.
bool MatchHint::AreAllAtHome() const {
    const int zone = seats_->GetCurrentPlayerZone();
    const auto board = board_->Board();
    bool isAnyAtHome = false;
    for (const Domain::Models::Pawn& pawn : pawns_->GetAllPawns()) {
        const auto* const square = board ? board->Find(pawn.SquareId) : nullptr;
        if (pawn.PawnId.Zone != zone || (square && square->Type == Domain::Models::SquareType::END)) continue;
        if (pawn.SquareId.ZonePosition != 0) return false;
        isAnyAtHome = true;
    }
    return isAnyAtHome;
}

void MatchHint::SayWhatIsForced(const Domain::Models::PawnId& pawn) {
    Say(pawns_->IsPawnInSquare(pawn, {pawn.Zone, 0}) ? "Match.PawnComesOut" : "Match.OnlyMove");
    isForced_ = true;
}

void MatchHint::OnMovement(const Domain::Signals::Game::EnteredMovementSignal&) {
    // Whose turn it is, and why this pawn moves, can be read until the next thing happens.
    if (isLocalTurn_ && !isForced_) Say("");
}

void MatchHint::OnPrepareRollDice(const Domain::Signals::Game::PrepareRollDiceSignal&) {
    if (diceIndex_->UpdateDice) return;  // what was paid for rolls without a tap
    Say("Match.RollDice", Look::Button);
    if (button_) button_->SetInteractable(true);
}

void MatchHint::Say(const std::string& textKey, Look look, const engine::ValueList& arguments) {
    isForced_ = false;
    if (!plate_ || !text_) return;
    if (button_) button_->SetInteractable(false);
    auto& text = *text_->Get<engine::TextRenderer>();
    const std::string before = text.Text();
    plate_->Object().SetActive(!textKey.empty());
    text.Style().richText = false;  // a name may be in it
    static const engine::Color Colors[] = {engine::Color::White(), engine::Color::Hex(0xFFC94A),
                                           engine::Color::Hex(0x2B2140)};
    text.SetColor(Colors[std::size_t(look)]);
    plate_->SetSprite(look == Look::Button ? act_ : wait_);
    if (textKey.empty()) return text_->SetPlainText("");
    text_->SetLabelText(textKey, arguments);
    if (text.Text() == before) return;
    engine::KillTweensOf(plate_->Transform());
    plate_->Transform().SetLocalScale({0.9f, 0.9f, 1});
    engine::ScaleTo(plate_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

}  // namespace TandrelRudivirod::Presentation
