#include "client/features/missions/quests/quest_progression.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib::Quests {

void QuestProgression::Describe(ClassBuilder<QuestProgression>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("quest", &QuestProgression::Quest)
        .Field("progression", &QuestProgression::Progression);
}

void QuestProgression::FromHash(const engine::Table& hash, bool dataOnly) {
    Record::FromHash(hash, dataOnly);
    Quest.Root = nullptr;
    LastEvaluationResult = {};
}

bool QuestProgression::AddAtoms(const std::vector<QAtom>& atoms) {
    if (LastEvaluationResult.Status == QuestStatus::Rejected) return false;
    const std::size_t before = Progression.size();
    const auto isNews = [&](const QAtom& atom) {
        const auto known = Progression.begin();
        return std::none_of(known, known + std::ptrdiff_t(before),
                            [&](const QAtom& each) { return each.IsSame(atom); });
    };
    std::ranges::copy_if(atoms, std::back_inserter(Progression),
                         [&](const QAtom& atom) { return Quest.Accepts(atom) && isNews(atom); });
    if (Progression.size() > before) {
        pendingAtoms_ = true;
        KWLog::L(CommonLogCategories::Missions)("Quest: {0}, Progression: {1}", Quest.Uid, Progression.size());
    }
    return pendingAtoms_;
}

const QuestResult& QuestProgression::Eval(bool forceEval) {
    const bool hasNews = pendingAtoms_ && LastEvaluationResult.Status == QuestStatus::InProgress;
    if (!forceEval && !hasNews) return LastEvaluationResult;
    pendingAtoms_ = false;
    return LastEvaluationResult = Quest.Eval(Progression);
}

void QuestProgression::UpdateQuest(const Quests::Quest& quest) {
    if (quest.Uid != Quest.Uid) return;
    Quest = quest;
    pendingAtoms_ = true;
}

void QuestProgression::StartNextRound() {
    if (Eval(true).Status == QuestStatus::Accepted)
        Progression.erase(Progression.begin(),
                          Progression.begin() + std::ptrdiff_t(LastEvaluationResult.StateResult.TopIndex));
    LastEvaluationResult = {};
    pendingAtoms_ = true;
}

void QuestProgression::Reset() {
    Progression.clear();
    LastEvaluationResult = {};
    pendingAtoms_ = false;
}

}  // namespace KestrowLib::Quests
