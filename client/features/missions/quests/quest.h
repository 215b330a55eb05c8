#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "client/features/missions/quests/atom.h"

namespace KestrowLib::Quests {

/// How far a quest, or a part of one, has come.
enum class QuestStatus { Accepted, Rejected, InProgress };
std::vector<engine::EnumValue> EnumNames(QuestStatus*);

struct QState;

/// Expects one of its atoms, so many times in a row.
struct QAtomEvaluator {
    enum class QEvaluationType {
        OK,            ///< nothing else may come meanwhile
        KO,            ///< anything else counts, these end it
        IGNORE_OTHERS  ///< whatever else comes doesn't matter
    };
    enum class QEvaluationResult { Accepted, Rejected, Ignored };

    std::vector<QAtom> Atoms;
    QEvaluationType Type = QEvaluationType::IGNORE_OTHERS;
    std::int32_t Amount = 0;

    QEvaluationResult Eval(const QAtom& atom) const;
};

/// The way from one state to the next: its evaluators in order. An atom of the blacklist ends it, whatever they say.
struct QTransition {
    std::vector<QAtom> Blacklist;
    std::vector<QAtomEvaluator> Evaluators;
    std::shared_ptr<const QState> Destination;

    /// How many events it expects.
    std::int32_t GetMaxEvents() const;

    struct Result {
        QuestStatus Status;
        std::size_t Index;       ///< just after the last atom that it took
        std::int32_t NumEvents;  ///< seen of those that it expects
    };
    Result Eval(const std::vector<QAtom>& atoms, std::size_t from) const;
};

/// How far a quest has come, from the state that was asked on.
struct QStateResult {
    QuestStatus Status = QuestStatus::InProgress;
    std::string LastState;                      ///< the uid of the one that was reached
    std::int32_t MaxEvents = 0, NumEvents = 0;  ///< expected and seen, along the way and on the next step
    std::size_t TopIndex = 0;                   ///< just after the last atom that counted
};

/// A place in a quest. Without ways out of it the quest ends there.
struct QState {
    std::string Uid;
    std::vector<QTransition> Transitions;
    std::vector<QAtom> AcceptedAtoms;  ///< the patterns of all atoms that matter from here on

    bool IsFinalState() const { return Transitions.empty(); }
    QStateResult Eval(const std::vector<QAtom>& atoms, std::size_t from = 0) const;

    /// None for one that is nested too deep or too large, which the log tells.
    static std::shared_ptr<const QState> Read(const engine::Table& hash);
};

struct QuestResult {
    QuestStatus Status = QuestStatus::InProgress;
    std::string QuestUid;  ///< none before the first evaluation
    QStateResult StateResult;
};

/// Tells from a series of atoms how far the player has come. What it expects comes from the backend and never changes;
/// whoever keeps a quest for later keeps its name only.
struct Quest : Record<Quest> {
    std::string Uid;
    std::int64_t Timestamp = 0;
    bool RepeatOnReject = true;          ///< who fails begins anew with the next atom
    std::shared_ptr<const QState> Root;  ///< none while nobody has told what it expects

    /// Forgets the atoms of failed attempts.
    QuestResult Eval(std::vector<QAtom>& atoms) const;
    /// Whether an atom can matter to it at all.
    bool Accepts(const QAtom& atom) const { return Root && atom.IsContainedIn(Root->AcceptedAtoms); }

    void FromHash(const engine::Table& hash, bool dataOnly = false) override;
    static void Describe(ClassBuilder<Quest>& type);
};

}  // namespace KestrowLib::Quests
