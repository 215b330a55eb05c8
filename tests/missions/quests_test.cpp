/*
 * Checks how far a quest gets when it is fed atoms, and how many empty places a group of missions
 * reports. Quests are written as JSON: Way builds one transition, Begin hangs the transitions
 * under a root state and loads them, and Atoms turns letters into what has happened. A test then
 * adds atoms, calls Eval and reads the status, the state reached and the counted events. Some
 * tests go on with the same progression, so there the order of the calls matters.
 */
#include <gtest/gtest.h>

#include <limits>

#include "client/features/missions/progress/mission_progression.h"
#include "client/features/missions/progress/user_missions.h"
#include "engine/data/json.h"

namespace {

using namespace KestrowLib::Quests;

/// "W{mode: M}" is of the kind W; letters alone have no metas.
std::vector<QAtom> Atoms(const std::string& text) {
    std::vector<QAtom> atoms;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == ' ') continue;
        QAtom atom;
        atom.Uid = text[i];
        // "W W:N" gives two atoms, a W without metas and a W with the mode N. A colon must have
        // its letter behind it.
        if (i + 1 < text.size() && text[i + 1] == ':') {
            atom.Metas["mode"] = text[i + 2];
            i += 2;
        }
        atoms.push_back(atom);
    }
    return atoms;
}

engine::Table Json(const std::string& text) { return engine::ParseJsonTable(text).value(); }

/// A way out of a state: so many atoms of one kind, and a state behind.
std::string Way(const std::string& type, const std::string& kind, int amount, const std::string& more = "",
                const std::string& destination = R"({"uid": "end"})") {
    // more is spliced in behind the evaluators, so it has to begin with a comma; destination has
    // to be a whole JSON object.
    return R"({"evaluators": [{"atoms": [{"uid": ")" + kind + R"("}], "type": ")" + type + R"(", "amount": )" +
           std::to_string(amount) + "}]" + more + R"(, "destination": )" + destination + "}";
}
QuestProgression Begin(const std::string& ways, const std::string& more = "") {
    QuestProgression progression;
    progression.Quest.FromHash(
        Json(R"({"uid": "quest")" + more + R"(, "root": {"uid": "root", "transitions": [)" + ways + "]}}"), true);
    return progression;
}

TEST(Quests, ComeAsFarAsTheirAtomsLead) {
    // Forbids the very L that the way counts: a single L then has to reject the quest instead of
    // bringing it forward.
    const std::string blacklist = R"(, "blacklist": [{"uid": "L"}])";
    const std::string onceMore = R"({"uid": "middle", "transitions": [)" + Way("OK", "P", 2) + "]}";
    const std::string wrongMode = R"({"evaluators": [{"atoms": [{"uid": "W", "metas": {"mode": "M"}}], "amount": 1}]})";
    const struct {
        std::string ways, atoms;
        QuestStatus status;
        std::string state;
        // Both numbers run over the whole path: after W and one P, the way through the middle
        // state has 1 + 1 events of 1 + 2.
        int events, of;
    } cases[] = {
        {Way("OK", "W", 3), "WW", QuestStatus::InProgress, "root", 2, 3},
        {Way("OK", "W", 3), "WWW", QuestStatus::Accepted, "end", 3, 3},
        {Way("IGNORE_OTHERS", "W", 2) + "," + Way("OK", "L", 9), "", QuestStatus::InProgress, "root", 0, 9},
        {Way("", "W", 3, R"(, "blacklist": [{"uid": "X"}])"), "WWW", QuestStatus::Accepted, "end", 3, 3},
        {Way("KO", "L", 2, R"(, "blacklist": [{"uid": "W"}])"), "L", QuestStatus::Rejected, "root", 0, 2},
        {Way("IGNORE_OTHERS", "L", 2, blacklist), "L", QuestStatus::Rejected, "root", 0, 2},
        {Way("OK", "W", 1, "", onceMore), "WP", QuestStatus::InProgress, "middle", 2, 3},
        {Way("OK", "W", 1, "", onceMore), "WPP", QuestStatus::Accepted, "end", 3, 3},
        // One way waits for more, the next one fails: that decides.
        {Way("OK", "W", 1, "", onceMore) + "," + Way("OK", "P", 1), "W", QuestStatus::Rejected, "root", 0, 1},
        {Way("OK", "W", 0), "", QuestStatus::Accepted, "end", 0, 0},
        {"", "", QuestStatus::Accepted, "root", 0, 0},
        {wrongMode, "W W:N", QuestStatus::InProgress, "root", 0, 1},
        {wrongMode, "W:M", QuestStatus::Accepted, "", 1, 1},
    };
    for (const auto& [ways, atoms, status, state, events, of] : cases) {
        SCOPED_TRACE(ways + " <- " + atoms);
        // A quest that repeats forgets its failure, as the next test shows; with this switched off
        // the rejection can still be read.
        QuestProgression progression = Begin(ways, R"(, "repeatOnReject": false)");
        progression.AddAtoms(Atoms(atoms));
        const QuestResult& result = progression.Eval(true);
        EXPECT_EQ(result.Status, status);
        EXPECT_EQ(result.StateResult.LastState, state);
        EXPECT_EQ(result.StateResult.NumEvents, events);
        EXPECT_EQ(result.StateResult.MaxEvents, of);
    }
}

TEST(Quests, BeginAnewAfterAFailure) {
    QuestProgression progression = Begin(Way("OK", "W", 2) + "," + Way("IGNORE_OTHERS", "L", 9));
    // The first W counts, the L breaks the OK way, and the last W belongs to the new attempt, so
    // one more W makes the two.
    progression.AddAtoms(Atoms("WLW"));
    EXPECT_EQ(progression.Eval(false).StateResult.LastState, "root");
    EXPECT_EQ(progression.Progression.size(), 1u) << "what led to the failure is forgotten";
    progression.AddAtoms(Atoms("W"));
    EXPECT_EQ(progression.Eval(false).Status, QuestStatus::Accepted);
}

TEST(Quests, KeepWhatComesAfterTheirEndForTheNextRound) {
    QuestProgression progression = Begin(Way("IGNORE_OTHERS", "W", 1));
    // Each round uses the atoms up to the W that ends it. Round 0 leaves X W W, and the late X
    // joins them; round 1 takes X W, round 2 takes W, and the X left over can't end a fourth.
    progression.AddAtoms(Atoms("WXWW"));
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(progression.Eval(true).Status, QuestStatus::Accepted) << round;
        if (round == 0) progression.AddAtoms(Atoms("X"));  // the backend hasn't answered yet
        progression.StartNextRound();
    }
    EXPECT_EQ(progression.Eval(true).Status, QuestStatus::InProgress);
}

TEST(Quests, ArentFinishedAfterARestartBeforeTheBackendHasToldThem) {
    QuestProgression progression = Begin(Way("OK", "W", 2));
    progression.AddAtoms(Atoms("W"));
    QuestProgression loaded = QuestProgression::CreateOrNull<QuestProgression>(progression.ToHash(true), true);
    // A quest without transitions is accepted at once, so a loaded progression must not count as
    // finished before UpdateQuest. The saved W has to count afterwards.
    EXPECT_EQ(loaded.Eval(true).Status, QuestStatus::InProgress);
    loaded.UpdateQuest(progression.Quest);
    EXPECT_EQ(loaded.Eval(false).StateResult.NumEvents, 1);
}

TEST(Quests, StayWhenAnAnswerDoesntSpeakOfThem) {
    UserMissionQuestProgression mission;
    mission.UpdateQuests({Begin(Way("OK", "W", 2)).Quest});
    mission.AddAtoms(Atoms("W"));
    mission.UpdateQuests({});
    const MissionResult result = mission.EvalQuests(true);
    EXPECT_EQ(result.Status, QuestStatus::InProgress);
    ASSERT_TRUE(result.OnlyState());
    EXPECT_EQ(result.OnlyState()->NumEvents, 1);
}

TEST(Quests, AreRefusedWhenTheyAreTooLarge) {
    std::string deep = R"({"uid": "end"})";
    // 65 wraps around the end state make 66 states. Json unwraps its result, so the parser has to
    // take this depth and the refusal has to come from QState::Read.
    for (int i = 0; i < 65; ++i) deep = R"({"transitions": [{"destination": )" + deep + "}]}";
    EXPECT_FALSE(QState::Read(Json(deep)));
    QuestProgression huge = Begin(Way("IGNORE_OTHERS", "W", 2'000'000'000) + "," + Way("OK", "W", 2'000'000'000));
    huge.AddAtoms(Atoms("W"));
    EXPECT_EQ(huge.Eval(false).StateResult.NumEvents, 1) << "they are counted, not copied";
}

/// The backend's numbers may be wrong; each place is a row of the list.
TEST(Missions, LeaveNoMorePlacesEmptyThanCanBeShown) {
    UserMissionsGroup group;
    const auto places = [&](std::int32_t ofPeriod, std::int32_t atOnce) {
        group.DecisionPoint.AmountOfActivationsPerPeriod = ofPeriod;
        group.DecisionPoint.MaxActiveNormalMissions = atOnce;
        return group.GetNumEmptyMissions();
    };
    // The smaller limit counts: 3 of (5, 3), then 2 of (2, 3). A negative limit has to give 0
    // rows, not a negative number.
    EXPECT_EQ(places(5, 3), 3);
    EXPECT_EQ(places(2, 3), 2);
    EXPECT_LE(places(2'000'000'000, 2'000'000'000), 100);
    EXPECT_EQ(places(std::numeric_limits<std::int32_t>::min(), 3), 0);
}

}  // namespace
