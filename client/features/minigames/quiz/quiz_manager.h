#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/events/app_events.h"
#include "client/base/core/neighbours/i_quiz.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

struct QuizResponse {
    std::int32_t Position = 0;  ///< as the server counts them
    std::string Text;
};

/// The next question, and what it takes to get it.
struct NextQuizInfo : ServerObjectWrapper<NextQuizInfo> {
    std::int64_t TimeToAnswer = 0;  ///< milliseconds
    std::int64_t Cost = 0;
    std::string CostCurrency;
    std::string Text;
    std::vector<QuizResponse> Responses;  ///< in another order each time

    void UpdateObject(const ServerObject& source);
    CurrencyType Currency() const;
};

/// Whether an answer was right, and what that brings.
struct QuizAnswer : ServerObjectWrapper<QuizAnswer> {
    bool Valid = false;
    std::string BenefitDescription;
    std::int32_t BenefitValue = 0;

    void UpdateObject(const ServerObject& source);
};

/// The backend's questions. Each answer brings the next one.
class QuizManager : public IQuiz {
public:
    static constexpr std::int32_t TimeOver = -1;

    static QuizManager& Current();
    /// With the program.
    void Start();

    void InitQuiz() override { AskForDoor(); }
    std::optional<std::pair<CurrencyType, std::int64_t>> NextCost() const override;
    const NextQuizInfo& Next() const { return next_; }
    /// The question has a price that may have changed since: the first one of each day costs nothing.
    bool IsPriceOld() const;

    /// False when there is no question to be had; the log has why.
    engine::Task<bool> RequestMiniGameQuiz();
    /// A response's position. Nothing when the server didn't say whether it was right.
    engine::Task<std::optional<QuizAnswer>> SendMiniGameAnswer(std::int32_t answer);

private:
    void OnLogin(const Events::AppLoginEvent&);
    void OnLogout(const Events::AppLogoutEvent&);
    engine::Task<> AskOnceThere();
    engine::Task<> AskForDoor();
    engine::Task<> AskNextHour();
    engine::Task<bool> Ask();
    void UpdateQuizInfo(NextQuizInfo info, int question);

    NextQuizInfo next_;
    std::int64_t updated_ = 0;  ///< in milliseconds since 1970
    int logins_ = 0;            ///< and logouts
    int questions_ = 0;         ///< to the backend
    int newest_ = 0;            ///< of them, whose answer is known
    AskAgain again_{{*this, [this] { AskForDoor(); }}};
};

}  // namespace KestrowLib
