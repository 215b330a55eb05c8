#include "client/features/minigames/quiz/quiz_manager.h"

#include <algorithm>
#include <functional>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/way_in.h"
#include "engine/app/application.h"
#include "engine/data/json.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using engine::Table;
using engine::Task;

namespace {

constexpr char QuizName[] = "gh";
constexpr std::int64_t LongestPrice = 60'000;  ///< milliseconds that it is believed

std::string PathOf(const char* operation) {
    const std::string game = std::to_string(ProjectSettings::GetGameId());
    return RESTClient::MakePath("/game/{0}/minigame/quiz/{1}", {game, operation});
}

/// Players are asked in their own language, not in that of the quiz's makers.
Table QueryOf() { return {{"name", QuizName}, {"locale", ILocales::Current().LocaleCode()}}; }

void TellAnswer(const char* text, const Table& answer) {
    KWLog::L(CommonLogCategories::Minigames)("{0}{1}", text, [&] { return engine::WriteJson(answer).value_or(""); });
}

/// Not when the program ends.
void Complain(const char* text, const std::exception& error) {
    const bool isCanceled = dynamic_cast<const engine::OperationCanceledException*>(&error);
    KWLog::W(CommonLogCategories::Minigames, !isCanceled)(text, error.what());
}

}  // namespace

// Records

void NextQuizInfo::UpdateObject(const ServerObject& source) {
    const ServerObject config = source.GetObject("quiz").GetObject("config"), question = source.GetObject("question");
    TimeToAnswer = config.GetLong("timeToAnswer", 0);
    Cost = std::max<std::int64_t>(0, config.GetLong("cost", 0));
    CostCurrency = config.GetString("costCurrency", "coin");
    Text = question.GetString("text");
    Responses.clear();
    const Table table = source.GetHash("question");
    const auto* const responses = table["responses"].If<engine::ValueList>();
    for (std::size_t i = 0; responses && i < responses->size(); ++i)
        if (const auto* const text = (*responses)[i].If<std::string>()) Responses.push_back({std::int32_t(i), *text});
    auto& random = engine::Application::Current().Random();
    for (std::size_t i = 0; i < Responses.size(); ++i)
        std::swap(Responses[i], Responses[i + std::size_t(random.Below(int(Responses.size() - i)))]);
}

CurrencyType NextQuizInfo::Currency() const {
    return CostCurrency == "lobby.coins" ? CurrencyType::Coins : CurrencyType::Credits;
}

void QuizAnswer::UpdateObject(const ServerObject& source) {
    const ServerObject benefit = source.GetObject("benefit");
    Valid = source.GetBool("valid", false);
    BenefitDescription = benefit.GetString("description");
    BenefitValue = benefit.GetInt("value", 0);
}

// The backend

QuizManager& QuizManager::Current() { return engine::Application::Current().Get<QuizManager>(); }

void QuizManager::Start() {
    SetCurrent(this);
    Events::GlobalEventManager::AddListener<&QuizManager::OnLogin>(this);
    Events::GlobalEventManager::AddListener<&QuizManager::OnLogout>(this);
}

void QuizManager::OnLogin(const Events::AppLoginEvent&) {
    const GameClient* const client = GameClient::Get();
    Doors::Current().SetClosed("quiz", client && !client->FeaturesMiniGameQuiz());
    if (!again_.IsMissing()) AskOnceThere();  // else it is asked for by itself
}

Task<> QuizManager::AskOnceThere() {
    const int login = ++logins_;
    co_await AfterTheWayIn();
    GameClient* const client = GameClient::Get();
    if (client && login == logins_) client->RequestMiniGameQuiz();
}

void QuizManager::OnLogout(const Events::AppLogoutEvent&) {
    ++logins_;
    again_.Settle();
    UpdateQuizInfo({}, ++questions_);
}

std::optional<std::pair<CurrencyType, std::int64_t>> QuizManager::NextCost() const {
    return next_.Text.empty() ? std::nullopt : std::optional(std::pair(next_.Currency(), next_.Cost));
}

bool QuizManager::IsPriceOld() const {
    return next_.Cost > 0 && TimeUtils::CurrentTimeMillis() - updated_ > LongestPrice;
}

/// A question for nothing is worth a badge.
void QuizManager::UpdateQuizInfo(NextQuizInfo info, int question) {
    newest_ = question;
    next_ = std::move(info);
    updated_ = TimeUtils::CurrentTimeMillis();
    Doors::Current().SetBadge("quiz", !next_.Text.empty() && next_.Cost == 0);
    if (auto* const scene = CurrentScene::Get()) scene->OnQuizzUpdated();
    if (next_.Cost > 0) AskNextHour();
}

/// A new day has its question for nothing, also for whoever stays in the lobby over midnight.
Task<> QuizManager::AskNextHour() {
    const int question = newest_;
    const std::function<bool()> isOver = [this, question, end = TimeUtils::NextServerHour()] {
        return question != newest_ || TimeUtils::CurrentAdjustedServerTimeMillis() >= end;
    };
    co_await engine::Until(isOver);
    if (question == newest_) AskForDoor();
}

/// Its badge says whether the next question costs nothing. While the quiz is open it asks by itself: an answer may be
/// taken for one to the newest question.
Task<> QuizManager::AskForDoor() {
    const int login = logins_;
    const std::function<bool()> isClosed = [] { return !IPopups::Current().IsOpen("PopupQuizz"); };
    co_await engine::Until(isClosed);
    if (login != logins_) co_return;
    const bool isAnswered = co_await Ask();
    if (!isAnswered && login == logins_) again_.Later();
}

Task<bool> QuizManager::RequestMiniGameQuiz() {
    const bool isAnswered = co_await Ask();
    co_return isAnswered && !next_.Responses.empty();
}

/// An answer that comes late may have a question that the player has answered since.
Task<bool> QuizManager::Ask() {
    const int question = ++questions_;
    try {
        const Table reply = co_await Backend::Get<Table>(PathOf("question"), QueryOf());
        TellAnswer(":QuizManager: Parsing received quiz question.", reply);
        if (question > newest_) UpdateQuizInfo(NextQuizInfo::CreateOrEmpty(reply), question);
    } catch (const std::exception& error) {
        Complain(":QuizManager: Get Quiz Question didn't success: {0}", error);
        co_return false;
    }
    again_.Settle();
    co_return true;
}

Task<std::optional<QuizAnswer>> QuizManager::SendMiniGameAnswer(std::int32_t answer) {
    Table query = QueryOf();
    query.Set("answerIdx", std::to_string(answer));
    try {
        const Table reply = co_await Backend::Post<Table>(PathOf("answer"), query);
        TellAnswer(":QuizManager: Parsing received quiz answer. ", reply);
        UpdateQuizInfo(NextQuizInfo::CreateOrEmpty(reply), ++questions_);
        co_return QuizAnswer::CreateOrEmpty(reply);
    } catch (const std::exception& error) {
        Complain(":QuizManager: Post Quiz Answer didn't success: {0}", error);
    }
    co_return std::nullopt;
}

}  // namespace KestrowLib
