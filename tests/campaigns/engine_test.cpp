#include <gmock/gmock.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "engine/base/random.h"
#include "tests/campaigns/pretend_world.h"

namespace {

using test_support::ActionDecisionType;
using testing::ElementsAre;
using testing::IsEmpty;

/// Page 1, and what follows it: after a yes a command, after anything else page 3.
constexpr const char* TwoPages = R"({
    "tree": {"idCampaign": 7, "id": 1, "idAction": 10, "url": "/offer",
             "ACCEPT": {"id": 2, "idAction": 11}, "ALL": {"id": 3, "idAction": 12, "url": "/last"}},
    "actions": [{"id": 10, "type": 1, "actionCommand": {"name": "first"}}, {"id": 11, "type": 2, "actionCommand": {"name": "present"}},
                {"id": 12, "type": 1}]})";
constexpr const char* CommandAlone = R"({"tree": {"id": 1, "idAction": 1},
    "actions": [{"id": 1, "type": 2, "actionCommand": {"name": "toast"}}]})";
constexpr const char* Question = R"({"tree": {"id": 1, "idAction": 1, "REJECT": {"id": 2, "idAction": 2}},
    "actions": [{"id": 1, "type": 0, "actionCommand": {"name": "refused"}},
                {"id": 2, "type": 2, "actionCommand": {"name": "consolation"}}]})";

class Campaigns : public testing::Test, public test_support::PretendWorld {
protected:
    Campaigns() {
        backend->campaign = [this](const std::string& name, const auto&) { return campaigns[name]; };
        for (const char* name : {"A", "B", "C"}) campaigns[name] = TwoPages;
    }
    void Answer(std::int32_t step, ActionDecisionType answer) {
        pages->OnDecisionMade.InvokeSafe(step, answer, {});
        app.Step(3);
    }

    std::map<std::string, std::optional<std::string>> campaigns;
};

TEST_F(Campaigns, LeadThePlayerFromStepToStep) {
    Knock("A", {{"amount", 3}});
    app.Step(3);
    EXPECT_THAT(pages->shown, ElementsAre(1));
    EXPECT_THAT(pages->steps,
                testing::StartsWith(R"([{"id": 1, "url": "https://game.test/offer?kestrowToken=secret&)"));
    EXPECT_THAT(Take(answers), IsEmpty());
    Answer(1, ActionDecisionType::REJECT);
    EXPECT_THAT(pages->shown, ElementsAre(1, 3));
    Answer(1, ActionDecisionType::ACCEPT);  // only the first answer counts
    Answer(3, ActionDecisionType::ACCEPT);
    EXPECT_THAT(Take(answers), ElementsAre("A yes"));
    EXPECT_THAT(Take(backend->posts), ElementsAre("show/1", "action/1 1", "show/3", "action/3 0"));
    EXPECT_THAT(commands->ran, IsEmpty());
    EXPECT_FALSE(pages->isOpen);

    Knock("A");
    app.Step(3);
    Answer(1, ActionDecisionType::ACCEPT);
    EXPECT_THAT(Take(commands->ran), ElementsAre("first", "present"));

    campaigns["A"] = CommandAlone;
    campaigns["B"] = Question;
    Knock("A");
    Knock("B");
    app.Step(10);
    EXPECT_THAT(Take(commands->ran), ElementsAre("toast", "consolation"));
    EXPECT_EQ(visitsToTheStore, 0);
}

/// Neither the backend's answer nor the game's own is for the next player.
TEST_F(Campaigns, EndWithThePlayerWhoHasLoggedOut) {
    struct Login : KestrowLib::ILoginState {
        int PlayerNumber() const override { return number; }
        int number = 0;
    } login;
    KestrowLib::ILoginState::SetCurrent(&login);
    for (const int hasLoggedOut : {0, 1}) {
        KestrowLib::OnRESTRequestCompleted answer;
        backend->campaign = [&](const std::string&, const auto& completed) {
            answer = completed;
            return std::optional<std::string>();
        };
        Knock("NO_COINS");
        app.Step(3);
        login.number += hasLoggedOut;
        visitsToTheStore = 0;
        backend->Answer(answer, "{}");
        app.Step(3);
        EXPECT_EQ(visitsToTheStore, hasLoggedOut ? 0 : 1);
    }
    EXPECT_EQ(app.errors, std::vector<std::string>());
}

/// The page tells only later, or never, that it shows a step.
TEST_F(Campaigns, TakeAnAnswerAsSoonAsItIsGiven) {
    const engine::CompletionSource<> isSeen;
    pages->show = [&](std::int32_t) { return isSeen.Task(); };
    Knock("A");
    app.Step(3);
    Answer(1, ActionDecisionType::ACCEPT);
    app.Step(3);
    EXPECT_THAT(commands->ran, ElementsAre("first", "present"));
    EXPECT_THAT(answers, ElementsAre("A yes"));
}

TEST_F(Campaigns, ComeOneByOneEachSortOnce) {
    struct Listener : virtual engine::Tracked {
        void OnKnock(const Kestrow::SDK::Campaign::CampaignKnockValidateEvent& event) {
            names.push_back(event.Knock.DecisionPoint);
        }
        std::vector<std::string> names;
    } listener;
    KestrowLib::Events::GlobalEventManager::AddListener<&Listener::OnKnock>(&listener);
    for (const char* name : {"A", "B", "A", "C", "B"}) Knock(name);
    app.Step(3);
    EXPECT_THAT(Take(answers), ElementsAre("A yes", "B yes")) << "nothing has to come in place of the first ones";
    for (const char* answer : {"A yes", "B yes", "C yes"}) {
        EXPECT_TRUE(pages->isOpen);
        pages->OnClosed.InvokeSafe();
        app.Step(5);
        EXPECT_THAT(Take(answers), ElementsAre(answer));
    }
    EXPECT_FALSE(pages->isOpen);
    EXPECT_THAT(listener.names, ElementsAre("A", "B", "A", "C", "B")) << "what was knocked, not what came of it";
}

/// Whatever goes wrong, who lacks coins comes to where there are some.
TEST_F(Campaigns, AreReplacedByTheGamesOwnAnswer) {
    const auto failing = [] {
        engine::CompletionSource<> problem;
        problem.Fail(std::make_exception_ptr(engine::EngineException("broken")));
        return problem.Task();
    };
    const std::pair<const char*, std::optional<std::string>> answersOfTheBackend[] = {
        {"there is none", "{}"},
        {"it is refused", ""},
        {"it says nothing", std::nullopt},
        {"it isn't readable", "<html>"},
        {"it has no steps", R"({"tree": null})"},
        {"a step does nothing", R"({"tree": {"id": 1, "idAction": 5}, "actions": []})"},
        {"its page is somebody else's",
         R"({"tree": {"id": 1, "idAction": 1, "url": "@elsewhere.test/"}, "actions": [{"id": 1, "type": 1}]})"},
        {"its page doesn't come", TwoPages},
    };
    for (const auto& [name, answer] : answersOfTheBackend) {
        campaigns["NO_COINS"] = answer;
        pages->show = answer == std::optional<std::string>(TwoPages) ? [&](std::int32_t) { return failing(); }
                                                                     : decltype(pages->show)();
        Knock("NO_COINS");
        app.Step(7, 2);
        EXPECT_THAT(Take(answers), ElementsAre("NO_COINS no")) << name;
        EXPECT_EQ(std::exchange(visitsToTheStore, 0), 1) << name;
    }
    pages->show = {};
    campaigns["NO_COINS"] = TwoPages;
    Knock("NO_COINS");
    app.Step(3);
    pages->OnFailed.InvokeSafe();
    app.Step(3);
    EXPECT_EQ(visitsToTheStore, 0) << "the player has seen an offer, and left it";
}

/// What the backend has been asked for may be a reward.
TEST_F(Campaigns, LeaveBehindAllThatWaitsWhenThePlayerGoesElsewhere) {
    test_support::CampaignBackend::Completed late;
    backend->campaign = [&](const std::string&, const auto& completed) -> std::optional<std::string> {
        late = completed;
        return {};
    };
    for (const char* const answer : {"{}", CommandAlone}) {
        Knock("NO_COINS");
        Knock("B");
        manager->ResetCampaign();
        test_support::CampaignBackend::Answer(late, answer);
        app.Step(5);
        EXPECT_THAT(Take(answers), ElementsAre("B yes", "NO_COINS yes")) << "nobody has to say anything any more";
    }
    EXPECT_THAT(Take(commands->ran), ElementsAre("toast"));
    EXPECT_EQ(visitsToTheStore, 0);

    Knock("A", {{"amount", 3}});
    manager->ResetCampaign();
    test_support::CampaignBackend::Answer(late, TwoPages);
    app.Step(5);
    EXPECT_FALSE(pages->isOpen) << "not over a match";
    EXPECT_THAT(Take(answers), ElementsAre("A yes"));
    const auto forLobby = manager->TakeKnocksForLobby();
    ASSERT_EQ(forLobby.size(), 1u);
    EXPECT_EQ(forLobby.front()->DecisionPoint, "A");
    EXPECT_EQ(forLobby.front()->ClientData["amount"], engine::Value(3));

    // A command that leads elsewhere is the last that its campaign does.
    backend->campaign = [](const std::string&, const auto&) { return TwoPages; };
    commands->run = [this](const std::string&) { manager->ResetCampaign(); };
    Knock("A");
    app.Step(3);
    Answer(1, ActionDecisionType::ACCEPT);
    EXPECT_THAT(commands->ran, ElementsAre("first"));
    EXPECT_THAT(Take(answers), ElementsAre("A yes"));
}

TEST_F(Campaigns, EndWithWhoeverRunsThem) {
    Knock("A");
    Knock("B");
    app.Step(3);
    ASSERT_TRUE(pages->isOpen);
    manager.reset();
    app.Step(5);
    EXPECT_EQ(answers.size(), 2u) << "nobody stays locked";
    EXPECT_THAT(pages->shown, ElementsAre(1));
    EXPECT_TRUE(KestrowLib::SceneMutexes::Current().MiniGame.IsOpen());
}

/// All that can go wrong does, at any moment and in any order.
class Chaos {
public:
    Chaos(test_support::PretendWorld& world, std::uint64_t seed) : world_(world), random_(seed) {
        world_.backend->campaign = [this](const std::string&, const auto& completed) { return Answer(completed); };
        world_.pages->open = [this] { return Maybe(); };
        world_.pages->show = [this](std::int32_t id) {
            Later([this, id] { SaySomething(id); });
            return Maybe();
        };
        world_.commands->run = [this](const std::string&) {
            if (Once(10)) world_.manager->ResetCampaign();
            if (Once(10)) world_.Knock("AGAIN"), ++knocks;
        };
    }

    void Step() {
        constexpr std::string_view Points[] = {"NO_COINS", "NO_CREDITS", "HELP",       "LOBBY_PLAY", "LOBBY",
                                               "PUSH",     "NONE",       "GAME_EVENT", "LOGIN",      "NO_ENERGY"};
        world_.Knock(std::string(Points[std::size_t(random_.Below(int(std::size(Points))))]));
        ++knocks;
        if (Once(20)) world_.manager->ResetCampaign();
        if (Once(20)) world_.manager->EndCampaign();
        if (Once(20)) world_.manager->Initialize(Once(2) ? "" : "another");
        world_.app.Step(random_.Below(4), random_.Unit());
    }

    std::size_t knocks = 0;

private:
    bool Once(int in) { return random_.Below(in) == 0; }
    void Later(std::function<void()> what) { world_.app->Tasks().Call(float(random_.Unit() * 10), std::move(what)); }

    std::optional<std::string> Answer(const test_support::CampaignBackend::Completed& completed) {
        const char* const answers[] = {"{}",     "",       "<html>", R"({"tree": 5})", TwoPages,
                                       TwoPages, TwoPages, Question, CommandAlone};
        const std::string answer = answers[random_.Below(int(std::size(answers)))];
        if (!Once(3)) return answer;
        if (Once(2)) Later([completed, answer] { test_support::CampaignBackend::Answer(completed, answer); });
        return {};
    }
    /// Well, badly, late or never.
    engine::Task<> Maybe() {
        engine::CompletionSource<> end;
        const auto task = end.Task();
        auto finish = [end, isGood = !Once(4)]() mutable {
            isGood ? end.Complete() : end.Fail(std::make_exception_ptr(engine::EngineException("broken")));
        };
        if (Once(3))
            Later(finish);
        else if (!Once(10))
            finish();
        return task;
    }
    void SaySomething(std::int32_t id) {
        auto& pages = *world_.pages;
        if (Once(5)) return pages.OnClosed.InvokeSafe();
        if (Once(5)) return pages.OnFailed.InvokeSafe();
        const int answers = Once(5) ? 2 : 1;
        for (int i = 0; i < answers; ++i)
            pages.OnDecisionMade.InvokeSafe(Once(10) ? 99 : id, ActionDecisionType(random_.Below(4)), {});
    }

    test_support::PretendWorld& world_;
    engine::Random random_;
};

TEST_F(Campaigns, AnswerEveryKnockOnceWhateverHappens) {
    constexpr int Knocks = 5000;
    Chaos chaos(*this, 25);
    for (int i = 0; i < Knocks; ++i) chaos.Step();
    EXPECT_GT(commands->ran.size(), Knocks / 100u);
    EXPECT_GT(pages->shown.size(), Knocks / 100u);

    pages->OnClosed.InvokeSafe();
    app.Step(200, 1);
    manager->ResetCampaign();
    app.Step(20, 1);
    EXPECT_EQ(answers.size(), chaos.knocks);
    EXPECT_FALSE(pages->isOpen);
    EXPECT_TRUE(KestrowLib::SceneMutexes::Current().MiniGame.IsOpen());

    // And the player can go on.
    backend->campaign = [](const std::string&, const auto&) { return TwoPages; };
    pages->open = {};
    pages->show = {};
    commands->run = {};
    manager->Initialize("secret");
    answers.clear();
    Knock("A");
    app.Step(3);
    Answer(1, ActionDecisionType::ACCEPT);
    app.Step(3);
    EXPECT_THAT(answers, ElementsAre("A yes"));
}

}  // namespace
