#pragma once

#include <optional>
#include <vector>

#include "client/features/minigames/play/placed_bet.h"
#include "client/features/minigames/quiz/quiz_manager.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// An answer to choose: "LabelAnswer" behind its letter in "LabelTitle", and "Mark" once it is known whether it was
/// right.
class WidgetQuizzAnswer : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetQuizzAnswer>& type);

    /// The `place`-th of all that are shown.
    void Init(const QuizResponse& response, int place);
    std::int32_t Position() const { return position_; }
    /// The one that was chosen; the others fade.
    void Judge(bool isValid);
    void StepBack();

private:
    void Show(const char* button, std::uint32_t letterColor, std::uint32_t textColor);

    std::int32_t position_ = 0;
};

/// Questions with several answers and a clock. The first one of the day may be free; before one that costs something
/// the player is asked.
class PopupQuizz : public Popup {
public:
    static constexpr const char* STREAK_KEY = "popup.quizz.streak";  ///< right answers in a row
    /// What the card shows.
    enum class Panels { Ready, Question, Right, EndRight, Wrong };

    static void Describe(engine::ClassBuilder<PopupQuizz>& type) {
        type.Base<Popup>().Field("answerTemplate", &PopupQuizz::answerTemplate_);
    }

    Panels Panel() const { return panel_; }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    engine::Task<> Begin();
    engine::Task<bool> Renew();
    engine::Task<> RenewAndPlay(std::int64_t seenCost);
    void Offer();
    void PlayAgain();
    void UpdateQuestion();
    void AddAnswer();
    engine::Task<> Answer(WidgetQuizzAnswer* chosen);
    engine::Task<> LetOutInTime();
    void ShowResult(const QuizAnswer& answer, WidgetQuizzAnswer* chosen);
    engine::Task<> ShowEndQuizzRight();
    void ShowPanel(Panels panel);
    void ShowStreak(std::int32_t streak);
    void ShowClock();

    std::shared_ptr<const engine::SceneObject> answerTemplate_;
    Panels panel_ = Panels::Ready;
    std::vector<engine::Ref<WidgetQuizzAnswer>> answers_;
    engine::Ref<engine::TextRenderer> labelTimer_, labelQuestion_, labelTitle_, labelReward_, labelStreak_;
    engine::Ref<engine::SpriteRenderer> ring_, spriteReward_;
    engine::Ref<Button> buttonContinue_;
    float time_ = 0, timeToAnswer_ = 0;  ///< milliseconds left, and those there were
    int questions_ = 0;                  ///< asked so far
    bool isAnswered_ = false;            ///< the server has to say whether it was right
    bool isOutdated_ = false;            ///< the server may ask something else by now
    std::optional<Minigames::PlacedBet> cost_;
};

}  // namespace KestrowLib
