#include "client/match/ui/match_hint.h"

#include "client/screens/fx/sound/audio_manager.h"
#include "engine/anim/tween.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {
namespace {

constexpr engine::Color OnButton = engine::Color::Hex(0x2B2140);
/// Of the text, by look.
constexpr engine::Color Colors[] = {engine::Color::White(), engine::Color::Hex(0xFFC94A), OnButton, OnButton};
constexpr float Margins = 60, RoomForTick = 36;

}  // namespace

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
        .Inject(&MatchHint::status_)
        .Inject(&MatchHint::doubles_)
        .Field("plate", &MatchHint::plate_)
        .Field("text", &MatchHint::text_)
        .Field("button", &MatchHint::button_)
        .Field("dice", &MatchHint::dice_)
        .Field("tick", &MatchHint::tick_)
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
    signals_->Subscribe<&MatchHint::OnBridgeHasToOpen>(this);
    signals_->Subscribe<&MatchHint::OnReRoll>(this);
    signals_->Subscribe<&MatchHint::OnReRollDecision>(this);
    signals_->Subscribe<&MatchHint::OnInterrupted>(this);
    signals_->Subscribe<&MatchHint::OnMovement>(this);
    signals_->Subscribe<&MatchHint::OnAutoMove>(this);
    if (button_) button_->OnTap(engine::Delegate<void()>::Of<&MatchHint::OnTap>(this));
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

void MatchHint::OnTap() {
    if (!dice_) return;
    look_ == Look::Keep ? dice_->KeepRolledDice() : dice_->ClickRollDicesAsLocalPlayer();
}

/// The offer of other dice stands between the roll and what it leads to.
void MatchHint::OnFinishedDiceAnimation(const Domain::Signals::Game::FinishedDiceAnimationSignal& signal) {
    if (!signal.IsLocal || signal.IsAutoActive || !reRoll_->ActiveReRollTimer) return;
    const auto roll = movements_->GetMovementsFromDiceIndex(diceIndex_->DiceIndex);
    const auto pawns = roll ? roll->GetSelectablePawns() : std::vector<Domain::Models::Pawn>();
    if (pawns.empty()) return SayThatNoPawnMoves();
    if (roll->HasMandatoryMovement()) SayWhatIsForced(pawns.front().PawnId);
}

void MatchHint::EndOffer() {
    if (look_ == Look::Keep) Wear(Look::Wait);
}

void MatchHint::OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal) {
    if (signal.SelectablePawns.empty()) return SayThatNoPawnMoves();  // there may still be other dice to buy
    Say(signal.HasToOpenBridge ? "Match.OpenBridge" : "Match.ChoosePawn", Look::Choose);
}

void MatchHint::OnBridgeHasToOpen(const Domain::Signals::Game::BridgeHasToOpenSignal&) {
    Say("Match.OpenBridge", Look::Choose);
    Bounce();
}

void MatchHint::OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal) {
    if (signal.Mandatory) return SayWhatIsForced(signal.PawnId);
    Say(signal.Selected ? "Match.ChooseMove" : "Match.ChoosePawn", Look::Choose);
}

void MatchHint::SayThatNoPawnMoves() {
    const bool isLudo = rules_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo;
    const bool isNews = DoDoublesEndTurn() ? SayOutcome(isLudo ? "Match.ThirdSix" : "Match.ThirdDoubles")
                        : AreAllAtHome()   ? SayOutcome("Match.PawnLeavesWith", {isLudo ? 6 : 5})
                                           : SayOutcome("Match.NoMove");
    auto* const audio = KestrowLib::AudioManager::Instance();
    if (audio && isNews) audio->PlaySound("pass-turn", true);
}

bool MatchHint::DoDoublesEndTurn() const {
    const auto status = status_->Status();
    if (!status) return false;
    if (status->CurrentState == Domain::Models::GameStateType::END_TURN)
        return status->EndTurnReason == Domain::Models::EndTurnReason::MAX_DICES_RULE;
    const Domain::Models::Player* const player = status->GetCurrentPlayerPlaying();
    const auto roll = movements_->GetMovementsFromDiceIndex(diceIndex_->DiceIndex);
    return player && roll && doubles_->EndsTurn(player->DiceContainer, roll->DiceRoll);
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
    SayOutcome(pawns_->IsPawnInSquare(pawn, {pawn.Zone, 0}) ? "Match.PawnComesOut" : "Match.OnlyMove");
    isForced_ = true;
}

void MatchHint::OnMovement(const Domain::Signals::Game::EnteredMovementSignal&) {
    // Whose turn it is, and why this pawn moves, can be read until the next thing happens.
    if (isLocalTurn_ && !isForced_) Say("");
}

void MatchHint::OnPrepareRollDice(const Domain::Signals::Game::PrepareRollDiceSignal&) {
    if (diceIndex_->UpdateDice) return;  // what was paid for rolls without a tap
    Say("Match.RollDice", Look::Button);
}

bool MatchHint::SayOutcome(const std::string& textKey, const engine::ValueList& arguments) {
    return Say(textKey, reRoll_->ActiveReRollTimer ? Look::Keep : Look::Wait, arguments);
}

bool MatchHint::Say(const std::string& textKey, Look look, const engine::ValueList& arguments) {
    isForced_ = false;
    if (!plate_ || !text_) return false;
    auto& text = *text_->Get<engine::TextRenderer>();
    const std::string before = text.Text();
    plate_->Object().SetActive(!textKey.empty());
    text.Style().richText = false;  // a name may be in it
    Wear(look);
    if (textKey.empty()) {
        text_->SetPlainText("");
        return false;
    }
    text_->SetLabelText(textKey, arguments);
    const bool isNews = text.Text() != before;
    if (isNews) Bounce();
    return isNews;
}

void MatchHint::Wear(Look look) {
    look_ = look;
    const bool isButton = look == Look::Button || look == Look::Keep;
    text_->Get<engine::TextRenderer>()->SetColor(Colors[std::size_t(look)]);
    plate_->SetSprite(isButton ? act_ : wait_);
    if (button_) button_->SetInteractable(isButton);
    if (!tick_) return;
    tick_->SetActive(look == Look::Keep);
    const float room = look == Look::Keep ? RoomForTick : 0;
    auto& place = *text_->Transform().AsRect();
    place.SetAnchoredPosition({-room / 2, place.AnchoredPosition().y});
    place.SetSizeDelta({-Margins - room, place.SizeDelta().y});
}

void MatchHint::Bounce() {
    engine::KillTweensOf(plate_->Transform());
    plate_->Transform().SetLocalScale({0.9f, 0.9f, 1});
    engine::ScaleTo(plate_->Transform(), {1, 1, 1}, 0.18f).SetEase(engine::Ease::OutBack);
}

}  // namespace TandrelRudivirod::Presentation
