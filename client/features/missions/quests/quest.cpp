#include "client/features/missions/quests/quest.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib::Quests {
namespace {

using engine::Table;
using engine::ValueList;

/// No quest of a game needs more.
constexpr int DeepestState = 64, MostParts = 1000;

struct TooLarge : engine::EngineException {
    TooLarge() : EngineException("more than " + std::to_string(DeepestState) + " states deep, or too many parts") {}
};

const ValueList& ListIn(const Table& hash, std::string_view key) {
    static const ValueList none;
    const auto* list = hash[key].If<ValueList>();
    return list ? *list : none;
}

/// Reads the states of one quest, and counts what they are made of.
class QuestReader {
public:
    std::shared_ptr<const QState> ReadState(const Table& hash, int depth = 1) {
        if (depth > DeepestState) throw TooLarge();
        Count(1);
        const auto state = std::make_shared<QState>();
        if (const auto* uid = hash["uid"].If<std::string>()) state->Uid = *uid;
        for (const Table& transition : TablesIn(hash, "transitions")) {
            state->Transitions.push_back(ReadTransition(transition, depth));
            Add(state->AcceptedAtoms, state->Transitions.back());
        }
        return state;
    }

private:
    void Count(std::size_t more) {
        parts_ += more;
        if (parts_ > MostParts) throw TooLarge();
    }

    std::vector<Table> TablesIn(const Table& hash, std::string_view key) {
        std::vector<Table> tables;
        for (const engine::Value& item : ListIn(hash, key))
            if (const auto* table = item.If<Table>()) tables.push_back(*table);
        Count(tables.size());
        return tables;
    }

    std::vector<QAtom> ReadAtoms(const Table& hash, std::string_view key) {
        std::vector<QAtom> atoms;
        for (const Table& atom : TablesIn(hash, key)) atoms.push_back(QAtom::CreateOrNull<QAtom>(atom, true));
        return atoms;
    }

    QTransition ReadTransition(const Table& hash, int depth) {
        QTransition transition;
        transition.Blacklist = ReadAtoms(hash, "blacklist");
        for (const Table& evaluator : TablesIn(hash, "evaluators"))
            transition.Evaluators.push_back(ReadEvaluator(evaluator));
        const auto* destination = hash["destination"].If<Table>();
        transition.Destination = ReadState(destination ? *destination : Table(), depth + 1);
        return transition;
    }

    QAtomEvaluator ReadEvaluator(const Table& hash) {
        using Type = QAtomEvaluator::QEvaluationType;
        const auto* type = hash["type"].If<std::string>();
        const std::int64_t amount = hash["amount"].ToInt64();
        return {.Atoms = ReadAtoms(hash, "atoms"),
                .Type = !type           ? Type::IGNORE_OTHERS
                        : *type == "OK" ? Type::OK
                        : *type == "KO" ? Type::KO
                                        : Type::IGNORE_OTHERS,
                .Amount = std::int32_t(std::clamp<std::int64_t>(amount, 0, std::numeric_limits<std::int32_t>::max()))};
    }

    static void Add(std::vector<QAtom>& known, const QTransition& transition) {
        const auto add = [&known](const std::vector<QAtom>& atoms) {
            for (const QAtom& atom : atoms)
                if (std::ranges::none_of(known, [&](const QAtom& other) { return other.Equals(atom); }))
                    known.push_back(atom);
        };
        for (const QAtomEvaluator& evaluator : transition.Evaluators)
            if (evaluator.Amount > 0) add(evaluator.Atoms);
        add(transition.Blacklist);
        add(transition.Destination->AcceptedAtoms);
    }

    std::size_t parts_ = 0;
};

}  // namespace

std::vector<engine::EnumValue> EnumNames(QuestStatus*) { return {{"Accepted", 0}, {"Rejected", 1}, {"InProgress", 2}}; }

QAtomEvaluator::QEvaluationResult QAtomEvaluator::Eval(const QAtom& atom) const {
    const bool isExpected = atom.IsContainedIn(Atoms) != (Type == QEvaluationType::KO);
    if (isExpected) return QEvaluationResult::Accepted;
    return Type == QEvaluationType::IGNORE_OTHERS ? QEvaluationResult::Ignored : QEvaluationResult::Rejected;
}

std::int32_t QTransition::GetMaxEvents() const {
    std::int64_t events = 0;
    for (const QAtomEvaluator& evaluator : Evaluators) events += evaluator.Amount;
    return std::int32_t(std::min<std::int64_t>(events, std::numeric_limits<std::int32_t>::max()));
}

QTransition::Result QTransition::Eval(const std::vector<QAtom>& atoms, std::size_t from) const {
    using Outcome = QAtomEvaluator::QEvaluationResult;
    std::size_t index = from;
    std::int32_t events = 0;
    for (const QAtomEvaluator& evaluator : Evaluators) {
        for (std::int32_t seen = 0; seen < evaluator.Amount;) {
            if (index >= atoms.size()) return {QuestStatus::InProgress, index, events};
            const QAtom& atom = atoms[index++];
            const Outcome outcome = atom.IsContainedIn(Blacklist) ? Outcome::Rejected : evaluator.Eval(atom);
            if (outcome == Outcome::Rejected) return {QuestStatus::Rejected, index, 0};
            if (outcome == Outcome::Accepted) ++seen, ++events;
        }
    }
    return {QuestStatus::Accepted, index, events};
}

std::shared_ptr<const QState> QState::Read(const Table& hash) {
    try {
        return QuestReader().ReadState(hash);
    } catch (const TooLarge& problem) {
        KWLog::E(CommonLogCategories::Missions)("A quest is refused: {0}", problem.what());
        return nullptr;
    }
}

/// All ways are tried from the same atom on. The first that fails, or leads to an end, decides.
QStateResult QState::Eval(const std::vector<QAtom>& atoms, std::size_t from) const {
    QStateResult result{.LastState = Uid, .TopIndex = from};
    if (IsFinalState()) {
        result.Status = QuestStatus::Accepted;
        return result;
    }
    std::optional<QStateResult> further;
    for (const QTransition& transition : Transitions) {
        const QTransition::Result way = transition.Eval(atoms, from);
        const std::int32_t expected = transition.GetMaxEvents();
        if (way.Status != QuestStatus::Accepted) {
            result.Status = way.Status;
            result.MaxEvents = expected;
            result.NumEvents = way.NumEvents;
            result.TopIndex = way.Index;
            if (way.Status == QuestStatus::Rejected) return result;
            continue;
        }
        QStateResult next = transition.Destination->Eval(atoms, way.Index);
        next.MaxEvents += expected;
        next.NumEvents += way.NumEvents;
        if (next.Status != QuestStatus::InProgress) return next;
        further = std::move(next);
    }
    return further.value_or(result);
}

void Quest::Describe(ClassBuilder<Quest>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("uid", &Quest::Uid)
        .Field("timestamp", &Quest::Timestamp)
        .Field("repeatOnReject", &Quest::RepeatOnReject);
}

/// The states are read beside the other members, and never written.
void Quest::FromHash(const Table& hash, bool dataOnly) {
    Record::FromHash(hash, dataOnly);
    const auto* root = hash["root"].If<Table>();
    Root = QState::Read(root ? *root : Table());
}

QuestResult Quest::Eval(std::vector<QAtom>& atoms) const {
    QuestResult result{.QuestUid = Uid};
    if (!Root) return result;
    result.StateResult = Root->Eval(atoms);
    while (result.StateResult.Status == QuestStatus::Rejected && RepeatOnReject) {
        atoms.erase(atoms.begin(), atoms.begin() + std::ptrdiff_t(result.StateResult.TopIndex));
        result.StateResult = Root->Eval(atoms);
    }
    result.Status = result.StateResult.Status;
    return result;
}

}  // namespace KestrowLib::Quests
