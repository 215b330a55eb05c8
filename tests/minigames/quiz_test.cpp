#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/features/minigames/quiz/popup_quizz.h"
#include "client/screens/legacy_ui/node/children.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/files/preferences.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "tests/minigames/minigame_run.h"
#include "tests/support/files.h"

namespace KestrowLib {
namespace {

class QuizRun : public test_support::MinigameRun {
protected:
    PopupQuizz* Quiz() {
        const auto popups = app->Scenes().FindAll<PopupQuizz>();
        return popups.empty() ? nullptr : popups.front();
    }
    bool Shows(PopupQuizz::Panels panel, double seconds = 10) {
        return Until([&] { return Quiz() && Quiz()->Panel() == panel; }, seconds);
    }
    /// The shown one that the server takes for right, or another one.
    std::string Answer(bool isRight) {
        const auto* const player = backend.Players().FindByAccount(Account().id);
        const engine::ValueList order =
            *player->more["quiz"].If<engine::Table>()->Find("order")->If<engine::ValueList>();
        for (auto* const answer : Quiz()->Object().GetAllInTree<WidgetQuizzAnswer>())
            if ((order[std::size_t(answer->Position())].ToInt64() == 0) == isRight) return answer->Object().Name();
        return "";
    }
    static std::int32_t Streak() {
        return engine::Application::Current().Get<engine::Preferences>().GetInt(PopupQuizz::STREAK_KEY);
    }
};

TEST_F(QuizRun, TenQuestionsInARow) {
    const std::int64_t before = Account().coins;
    EXPECT_TRUE(Until([] { return Doors::Current().Badge("quiz") == 1; })) << "the first one is free";
    ASSERT_TRUE(Doors::Current().Open("quiz"));
    for (int i = 0; i < 10; ++i) {
        ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
        EXPECT_FALSE(Quiz()->Closable);
        ASSERT_TRUE(Touch(Answer(i != 7)));
        ASSERT_TRUE(Shows(i != 7 ? PopupQuizz::Panels::Right : PopupQuizz::Panels::Wrong));
        EXPECT_EQ(Streak(), i < 7 ? i + 1 : i - 7);
        EXPECT_TRUE(Agree()) << i;
        if (i < 9) ASSERT_TRUE(Touch("ButtonContinue"));
    }
    EXPECT_EQ(Account().coins, before + 9 * 60 - 9 * 20);
    EXPECT_EQ(Doors::Current().Badge("quiz"), 0);
}

/// Else the quiz would be worth more than all matches.
TEST_F(QuizRun, EachRightAnswerBringsItsCoinsOnceADay) {
    constexpr int Questions = 12;
    const std::int64_t before = Account().coins;
    const auto isOver = [this] { return !Find("ButtonContinue"); };
    for (int day = 1; day <= 2; ++day) {
        ASSERT_TRUE(Doors::Current().Open("quiz"));
        for (int i = 1; i <= Questions; ++i) {
            ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
            ASSERT_TRUE(Touch(Answer(true)));
            ASSERT_TRUE(Shows(PopupQuizz::Panels::Right));
            if (i < Questions) ASSERT_TRUE(Touch("ButtonContinue"));
        }
        EXPECT_TRUE(Until(isOver));
        EXPECT_TRUE(Agree());
        EXPECT_EQ(Account().coins, before + day * (Questions * 60 - (Questions - 1) * 20));
        EXPECT_EQ(Doors::Current().Badge("quiz"), 0);
        ASSERT_TRUE(Touch("ButtonClose"));
        ASSERT_TRUE(Until([this] { return !Quiz(); }));
        ServeAll();
        app.wallClock->now += 86'400'000;
        server.Options().clockStart += 86'400'000;
        EXPECT_TRUE(Until([] { return Doors::Current().Badge("quiz") == 1; })) << "nobody had to ask";
    }
}

TEST_F(QuizRun, OneAnswerForEachQuestionAndNoneIsAnAnswerToo) {
    const std::int64_t before = Account().coins;
    Doors::Current().Open("quiz");
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    const std::string right = Answer(true), wrong = Answer(false);
    ASSERT_TRUE(Touch(right));
    Find(wrong)->OnTouched(*Find(wrong));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Right));
    EXPECT_TRUE(Until([&] { return Player().Coins == before + 60; }));
    ASSERT_TRUE(Touch("ButtonContinue"));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Wrong, 30)) << "the time is over";
    EXPECT_EQ(Account().coins, before + 40);
    EXPECT_TRUE(Agree());
}

TEST_F(QuizRun, AfterAnAnswerThatNobodyHeardTheServersNextQuestionIsShown) {
    Doors::Current().Open("quiz");
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    const auto shown = [this] {
        return Quiz()->Object().FindDescendant("LabelQuestion")->Get<engine::TextRenderer>()->Text();
    };
    const std::string first = shown();
    backend.Faults().Set("*/quiz/answer", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    ASSERT_TRUE(Touch(Answer(true)));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Ready));
    ASSERT_TRUE(Touch("ButtonContinue"));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    EXPECT_NE(shown(), first);
    ASSERT_TRUE(Touch(Answer(true)));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Right));
    EXPECT_TRUE(Agree());
}

TEST_F(QuizRun, TheFirstQuestionOfANewDayIsFreeAlsoWhereTheQuizWasLeftOpen) {
    Doors::Current().Open("quiz");
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    ASSERT_TRUE(Touch(Answer(false)));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Wrong));
    ASSERT_TRUE(Agree());
    ServeAll();
    app.wallClock->now += 86'400'000;
    server.Options().clockStart += 86'400'000;
    const std::int64_t before = Player().Coins;
    ASSERT_TRUE(Touch("ButtonContinue"));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    EXPECT_EQ(Player().Coins, before);
}

/// The answer would be taken for one to another question.
TEST_F(QuizRun, AsksForNoOtherQuestionOverMidnightAndTakesNothingForTheAnswer) {
    const auto asked = [this] {
        return std::ranges::count_if(backend.Calls(),
                                     [](const auto& call) { return call.path.ends_with("/quiz/question"); });
    };
    Doors::Current().Open("quiz");
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    ASSERT_TRUE(Touch(Answer(false)));
    ASSERT_TRUE(Touch("ButtonContinue"));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    const auto before = asked();
    ServeAll();
    app.wallClock->now += 86'400'000;
    server.Options().clockStart += 86'400'000;
    StartedGame::Run(3);
    ASSERT_TRUE(Touch(Answer(false)));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Wrong));
    EXPECT_TRUE(Agree());

    ASSERT_TRUE(Touch("ButtonContinue"));
    ConnectionEvents::OnLoginComplete.InvokeSafe();  // the line was lost
    StartedGame::Run(3);
    EXPECT_EQ(asked(), before);
}

/// The door asks by itself. Nobody pays for an answer to what the server doesn't ask any more.
TEST_F(QuizRun, GoesOnWithTheNextQuestionThoughAnOlderOneComesLate) {
    ASSERT_TRUE(Until([] { return Doors::Current().Badge("quiz") == 1; }));
    backend.Faults().Set("*/quiz/question", {.delay = std::chrono::seconds(8)}, 1);
    QuizManager::Current().InitQuiz();
    StartedGame::Run(0.5);
    ASSERT_TRUE(Doors::Current().Open("quiz"));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    const std::string first = QuizManager::Current().Next().Text;
    ASSERT_TRUE(Touch(Answer(true)));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Right));
    StartedGame::Run(8);
    EXPECT_NE(QuizManager::Current().Next().Text, first);
    EXPECT_EQ(QuizManager::Current().Next().Cost, 20);
}

TEST_F(QuizRun, ALostAnswerCostsNothingAndAnotherQuestionCanBeAsked) {
    Doors::Current().Open("quiz");
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    ASSERT_TRUE(Touch(Answer(false)));
    ASSERT_TRUE(Touch("ButtonContinue"));
    const std::int64_t before = Account().coins;
    FailPlays(true);
    ASSERT_TRUE(Touch(Answer(true)));
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Ready));
    EXPECT_TRUE(Until([&] { return Player().Coins == before; }));
    FailPlays(false);
    ASSERT_TRUE(Touch("ButtonContinue"));
    ASSERT_TRUE(Touch(Answer(true)));
    EXPECT_TRUE(Shows(PopupQuizz::Panels::Right));
    EXPECT_TRUE(Agree());
    ASSERT_TRUE(Touch("ButtonClose"));
    EXPECT_TRUE(Until([this] { return !Quiz(); }));
}

TEST_F(QuizRun, KeepsNobodyWhoWaitsForASilentServer) {
    Doors::Current().Open("quiz");
    ASSERT_TRUE(Shows(PopupQuizz::Panels::Question));
    backend.Faults().Set("*/quiz/answer", {.kind = sandbox::CallMishap::Kind::Stalled}, 1);
    ASSERT_TRUE(Touch(Answer(true)));
    EXPECT_FALSE(Find("ButtonClose"));
    ASSERT_TRUE(Touch("ButtonClose", 12));
    EXPECT_TRUE(Until([this] { return !Quiz(); }));
    EXPECT_TRUE(Agree());
}

/// With these questions.
class OwnQuiz : public testing::Test {
protected:
    void Open(const char* quiz) {
        std::filesystem::copy("sandbox/data", data.Path(), std::filesystem::copy_options::recursive);
        test_support::WriteFile(data / "quiz.json", quiz);
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        ASSERT_TRUE(Doors::Current().Open("quiz"));
    }
    const test_support::TemporaryFolder data;
    test_support::StartedGame game{true, {.data = data.Path().string()}};
};

TEST_F(OwnQuiz, LetsThePlayerChooseAmongAllAnswersHoweverManyThereAre) {
    Open(R"({"timeToAnswer": 20000, "questions": [
        {"es": ["Which is a day of ours?", "Monday", "Tonday", "Wonday", "Ronday", "Fonday", "Sonday", "Londay"]}]})");
    const auto answers = [&] { return game.app->Scenes().FindAll<WidgetQuizzAnswer>(); };
    ASSERT_TRUE(game.Until([&] { return answers().size() == 7; }));
    std::string letters;
    float below = std::numeric_limits<float>::infinity();
    for (const auto* const answer : answers()) {
        letters += answer->GetChildLabel("LabelTitle")->Text();
        const float height = dynamic_cast<const engine::RectTransform&>(answer->Transform()).Size().y;
        const float middle = answer->Transform().LocalPosition().y;
        EXPECT_LT(middle + height / 2, below) << "they lie over each other";
        below = middle - height / 2;
    }
    EXPECT_EQ(letters, "A)B)C)D)E)F)G)");
    ASSERT_TRUE(game.Tap("Answer6"));
    const auto* const quiz = game.app->Scenes().FindFirst<PopupQuizz>();
    EXPECT_TRUE(game.Until([&] { return quiz->Panel() != PopupQuizz::Panels::Question; }));
}

TEST_F(OwnQuiz, OffersNoFurtherQuestionWhereThereIsNone) {
    Open(R"({"timeToAnswer": 20000, "questions": [{"es": ["Which is a day of ours?", "Monday", "Tonday"]}]})");
    const auto isSeen = [this](const char* name) {
        const engine::SceneObject* const object = game.app->Scenes().FindObject(name);
        return object && object->IsActiveInHierarchy();
    };
    ASSERT_TRUE(game.Until([&] { return isSeen("Answer1"); }));
    test_support::WriteFile(data / "quiz.json", R"({"questions": []})");
    ASSERT_TRUE(game.Tap("Answer1"));
    ASSERT_TRUE(game.Until([&] { return isSeen("ButtonClose"); }));
    EXPECT_FALSE(isSeen("ButtonContinue"));
}

TEST_F(OwnQuiz, EndsByItsClockWhereThereIsNothingToChoose) {
    Open(R"({"timeToAnswer": 1500, "questions": [{"es": ["Which is a day of ours?", "Monday"]}]})");
    const auto isAt = [this](PopupQuizz::Panels panel) {
        const auto* const quiz = game.app->Scenes().FindFirst<PopupQuizz>();
        return quiz && quiz->Panel() == panel;
    };
    ASSERT_TRUE(game.Until([&] { return isAt(PopupQuizz::Panels::Question); }));
    EXPECT_THAT(game.app->Scenes().FindAll<WidgetQuizzAnswer>(), testing::IsEmpty());
    std::string seconds;
    const auto isOver = [&] {
        const std::string& shown = game.app->Scenes().FindFirst<PopupQuizz>()->GetChildLabel("LabelTimer")->Text();
        if (!seconds.ends_with(shown)) seconds += shown;
        return isAt(PopupQuizz::Panels::Wrong);
    };
    EXPECT_TRUE(game.Until(isOver));
    EXPECT_EQ(seconds.substr(0, 2), "21");
}

}  // namespace
}  // namespace KestrowLib
