/*
 * Answers a movement's side effect with the matching row of a table. Play starts the sound and the
 * stars without awaiting them and returns the task of the figure's motion, so whoever awaits it
 * waits for the motion alone. An effect without a row, or a component without a figure, gives a
 * finished task and shows nothing.
 */
#include "client/match/board/pawns/side_effects_feedback.h"

#include <algorithm>

#include "client/screens/fx/sound/audio_manager.h"
#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::Models::MovementSideEffect;

struct Feedback {
    MovementSideEffect effect;
    const char* sound;
    bool isRefusal;  ///< the figure shakes, else it swells with pleasure
    int stars;
};

// An empty sound or 0 stars means that this part is left out. Play takes the first row that fits,
// so a second row for the same effect would change nothing.
constexpr Feedback Feedbacks[] = {
    {MovementSideEffect::BLOCKED_HOME, "refused", true, 0},
    {MovementSideEffect::BLOCKED_END, "refused", true, 0},
    {MovementSideEffect::BLOCKED_SQUARE, "refused", true, 0},
    {MovementSideEffect::ARRIVED_TO_END, "", false, 16},  // the goal has a sound for each side
    {MovementSideEffect::HALL, "pawn_leave_home", false, 0},
    {MovementSideEffect::BRIDGE, "bridge_made", false, 0},
    {MovementSideEffect::ENTER_CORRIDOR, "corridor", false, 6},
    {MovementSideEffect::MOVE_TO_SAFE, "safe_square", false, 0},
};

}  // namespace

void SideEffectsFeedback::Describe(engine::ClassBuilder<SideEffectsFeedback>& type) {
    type.Base<engine::Component>()
        .Field("figure", &SideEffectsFeedback::figure_)
        .Field("stars", &SideEffectsFeedback::stars_);
}

engine::Task<> SideEffectsFeedback::Play(MovementSideEffect effect) {
    const auto* feedback = std::find_if(std::begin(Feedbacks), std::end(Feedbacks),
                                        [=](const Feedback& known) { return known.effect == effect; });
    if (feedback == std::end(Feedbacks) || !figure_) return engine::Task<>::Done();

    auto* const audio = KestrowLib::AudioManager::Instance();
    if (audio && *feedback->sound) audio->PlaySound(feedback->sound, false);
    if (stars_ && feedback->stars > 0) stars_->Emit(feedback->stars);
    engine::Transform& figure = figure_->Transform();
    // A motion cut short can leave the figure shifted or scaled, so position and scale are both
    // put back before the next motion starts from them.
    engine::KillTweensOf(figure);  // it may still be in the midst of another one
    figure.SetLocalPosition({});
    figure.SetLocalScale({1, 1, 1});
    if (feedback->isRefusal) return engine::ShakePosition(figure, {.seconds = 0.4f, .strength = 6}).Done();
    return engine::PunchScale(figure, {0.16f, 0.16f, 0}, 0.5f, 6).Done();
}

}  // namespace TandrelRudivirod::Presentation
