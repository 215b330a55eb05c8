#pragma once

#include <vector>

#include "client/features/missions/quests/quest.h"

namespace KestrowLib::Quests {

/// The player's way through one quest: the atoms that matter to it, the oldest first. Those outlive the program; what
/// the quest expects is told anew by the backend, and until then the quest waits.
struct QuestProgression : Record<QuestProgression> {
    Quests::Quest Quest;
    std::vector<QAtom> Progression;
    QuestResult LastEvaluationResult;

    /// Takes those that matter. A finished quest keeps them for its next round, one that failed for good takes none.
    /// True while some wait for the next Eval.
    bool AddAtoms(const std::vector<QAtom>& atoms);
    /// Unless it is forced, one without news or at its end says again what it said last.
    const QuestResult& Eval(bool forceEval);
    /// Another version of the same quest. Its atoms are played through it with the next Eval.
    void UpdateQuest(const Quests::Quest& quest);

    /// The round counts: the quest begins anew, with the atoms that came after its end.
    void StartNextRound();
    /// As if nothing had ever happened.
    void Reset();

    void FromHash(const engine::Table& hash, bool dataOnly = false) override;
    static void Describe(ClassBuilder<QuestProgression>& type);

private:
    bool pendingAtoms_ = false;
};

}  // namespace KestrowLib::Quests
