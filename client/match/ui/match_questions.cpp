#include "client/match/ui/match_questions.h"

#include <algorithm>

#include "client/shell/scenes/scene_mutexes.h"
#include "engine/app/application.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {
namespace {

const MatchQuestions* FindMatch() { return engine::Application::Current().Scenes().FindFirst<MatchQuestions>(); }

}  // namespace

void MatchQuestions::Describe(ClassBuilder<MatchQuestions>& type) {
    type.Base<Actor>()
        .Inject(&MatchQuestions::signals_)
        .Field("questions", &MatchQuestions::questions_)
        .Field("answers", &MatchQuestions::answers_);
}

std::vector<engine::Lift> MatchQuestions::LiftAnswers(const std::string& sortingLayer, std::int32_t sortingOrder) {
    std::vector<engine::Lift> lifted;
    const MatchQuestions* const match = FindMatch();
    if (!match) return lifted;
    for (const Ref<SceneObject>& answer : match->answers_)
        if (answer) lifted.emplace_back(*answer, sortingLayer, sortingOrder);
    return lifted;
}

engine::Vec2 MatchQuestions::MiddleBesideAnswers(const engine::Rect& seen) {
    const MatchQuestions* const match = FindMatch();
    if (!match || seen.Size().x < seen.Size().y) return seen.Center();
    float left = seen.Min().x;
    for (const Ref<SceneObject>& answer : match->answers_)
        if (const auto* place = answer ? answer->Transform().AsRect() : nullptr)
            left = std::max(left, place->TransformPoint(place->LocalRect().Max()).x);
    return {(left + seen.Max().x) / 2, seen.Center().y};
}

void MatchQuestions::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&MatchQuestions::OnStartedTurn>(this);
    signals_->Subscribe<&MatchQuestions::OnEndedTurn>(this);
}

void MatchQuestions::Frame() {
    Hold(isLocalTurn_ || std::any_of(questions_.begin(), questions_.end(), [](const Ref<SceneObject>& question) {
             return question && question->IsActiveInHierarchy();
         }));
}

void MatchQuestions::OnDie() {
    Hold(false);
    Actor::OnDie();
}

void MatchQuestions::Hold(bool holds) {
    if (std::exchange(holds_, holds) == holds) return;
    auto& question = KestrowLib::SceneMutexes::Current().Question;
    holds ? question.Acquire() : question.Release();
}

}  // namespace TandrelRudivirod::Presentation
