/*
 * Keeps a text object over each pawn view, filled according to three preferences of the device.
 * MakeReady creates one persistent object for the work, whose LateFrame rewrites the texts about
 * ten times a second. Once all preferences are off or the player is no administrator, a last pass
 * empties the texts and the object destroys itself, so MakeReady has to be called again to bring
 * them back.
 */
#include "client/features/admin/pawn_labels.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/pawn_view.h"
#include "engine/app/application.h"
#include "engine/files/preferences.h"

namespace TandrelRudivirod::Presentation::Helpers {
namespace {

constexpr const char* LabelName = "TesterLabel";
constexpr double SecondsBetweenLabels = 0.1;
constexpr float TextSize = 18, AboveFeet = 86;
constexpr int InFront = 2000;

bool IsOn(const char* label) { return engine::Application::Current().Get<engine::Preferences>().GetInt(label) == 1; }

std::string StateOf(const Domain::StateMachines::Pawns::PawnStatesController& pawn) {
    using States = Domain::StateMachines::Pawns::PawnStatesProvider;
    // Tried from top to bottom. If a pawn is in several of these states, the first in the list
    // gives the text.
    static constexpr std::pair<const char*, States::State States::*> Known[] = {
        {"Idle", &States::Idle},
        {"Barrier", &States::Barrier},
        {"CorridorReached", &States::CorridorReached},
        {"GoalReached", &States::GoalReached},
        {"KillEnemy", &States::KillEnemy},
        {"Move", &States::Move},
        {"SaveBoxReached", &States::SaveBoxReached},
        {"Selected", &States::Selected},
        {"SelectionReady", &States::SelectionReady},
        {"StayAtHome", &States::StayAtHome}};
    for (const auto& [name, state] : Known)
        if (pawn.IsIn(pawn.States().*state)) return name;
    // Also the answer for any state that the list lacks.
    return "Die";
}

}  // namespace

void PawnLabels::Describe(engine::ClassBuilder<PawnLabels>& type) { type.Base<Actor>(); }

bool PawnLabels::AreOn() { return IsOn(PawnId) || IsOn(PawnState) || IsOn(PawnLayer); }

void PawnLabels::MakeReady() {
    // Found by its name, so the name here and in Create have to stay the same, or each call would
    // make another one.
    if (!AreOn() || engine::Application::Current().Scenes().FindObject("PawnLabels")) return;
    engine::SceneObject& object = engine::SceneObject::Create("PawnLabels");
    object.MakePersistent();
    object.Add<PawnLabels>();
}

/// Also takes them away again, from whoever is no administrator too.
void PawnLabels::LateFrame() {
    const double now = engine::RealSeconds();
    if (now < nextTexts_) return;
    nextTexts_ = now + SecondsBetweenLabels;
    const bool isShown = AreOn() && KestrowLib::IGameClient::Current().IsPlayerAdmin();
    // The pass also runs when nothing is to be shown, because the labels belong to the pawns and
    // would outlast this object with their old text.
    for (const PawnView* const pawn : engine::Application::Current().Scenes().FindAll<PawnView>())
        Write(*pawn, isShown ? TextOf(*pawn) : std::string());
    if (!isShown) Object().Destroy();
}

std::string PawnLabels::TextOf(const PawnView& pawn) {
    const auto& controller = pawn.StatesController();
    std::string text;
    // The break comes before each line but the first, so nothing trails at the end.
    const auto add = [&text](const std::string& line) { text += (text.empty() ? "" : "\n") + line; };
    if (IsOn(PawnId)) add(controller.Pawn().PawnId.ToString());
    if (IsOn(PawnState)) add(StateOf(controller));
    if (const auto& figure = controller.Figure().SkeletonAnimation; figure && IsOn(PawnLayer))
        add(figure->SortingLayer() + " " + std::to_string(figure->SortingOrder()));
    return text;
}

void PawnLabels::Write(const PawnView& pawn, const std::string& text) {
    engine::SceneObject* label = pawn.Object().FindChild(LabelName);
    // A pawn without a label gets none just to hold an empty text. An existing label goes on to
    // SetText and is emptied.
    if (!label && text.empty()) return;
    if (!label) {
        label = &engine::SceneObject::Create(LabelName, pawn.Object());
        label->Transform().SetLocalPosition({0, AboveFeet, 0});
        auto& shown = label->Add<engine::TextRenderer>();
        shown.Style().size = TextSize;
        shown.Style().outlineWidth = TextSize / 12;
        shown.SetSortingLayer("FrontFX");
        shown.SetSortingOrder(InFront);
    }
    label->Get<engine::TextRenderer>()->SetText(text);
}

}  // namespace TandrelRudivirod::Presentation::Helpers
