#include "client/features/minigames/quiz/popup_quizz.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/accounts/social_actions.h"
#include "client/screens/fx/sound/common_sfx.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/files/preferences.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {

using engine::Task;
using Extensions::MiscExt::SetActive;

namespace {

std::string Text(const char* key, const engine::ValueList& arguments = {}) {
    return ILocales::Current().Get(std::string("PopupQuizz.") + key, arguments);
}

void Share() {
    const ILocales& texts = ILocales::Current();
    FacebookController::Current().PostFeed(Text("ShareTitle", {texts.Get("game.presentationName")}),
                                           texts.Get("PopupLevelUp.ShareDescription"), {});
}

/// The first one above, the last one below, the others evenly between them; many of them are lower.
void Spread(const engine::Ref<WidgetQuizzAnswer>& answer, int place, int count) {
    constexpr float Whole = 416, Usual = 94, Gap = 10;
    const float height = std::min(Usual, Whole / float(count) - Gap), highest = (Whole - Gap - height) / 2;
    const float distance = 2 * highest / float(std::max(1, count - 1));
    auto& rect = answer->Object().MakeTransform<engine::RectTransform>();
    rect.SetSizeDelta({rect.SizeDelta().x, height});
    rect.SetAnchoredPosition({0, highest - distance * float(place)});
}

engine::Preferences& Stored() { return engine::Application::Current().Get<engine::Preferences>(); }

}  // namespace

// Answers

void WidgetQuizzAnswer::Describe(engine::ClassBuilder<WidgetQuizzAnswer>& type) { type.Base<Button>(); }

void WidgetQuizzAnswer::Init(const QuizResponse& response, int place) {
    position_ = response.Position;
    SetChildText("LabelTitle", std::string(1, char('A' + place)) + ")");
    SetChildText("LabelAnswer", response.Text);
    SetActive(GetChildSceneObject("Mark"), false);
    SetOpacity(1);
    Enable();
    Show("button_plain", 0x6B4BB5, 0x2B2140);
}

void WidgetQuizzAnswer::Show(const char* button, std::uint32_t letterColor, std::uint32_t textColor) {
    SetSprite(button);
    if (auto* const letter = GetChildLabel("LabelTitle")) letter->SetColor(engine::Color::Hex(letterColor));
    if (auto* const label = GetChildLabel("LabelAnswer")) label->SetColor(engine::Color::Hex(textColor));
}

void WidgetQuizzAnswer::Judge(bool isValid) {
    Show(isValid ? "button_green" : "button_danger", 0xFFFFFF, 0xFFFFFF);
    SetActive(GetChildSceneObject("Mark"), true);
    ShowSprite(GetChildSprite("Mark"), isValid ? "icon_check" : "icon_close");
}

void WidgetQuizzAnswer::StepBack() { SetOpacity(0.35f); }

// The popup

void PopupQuizz::OnAwake() {
    Popup::OnAwake();
    labelTimer_ = GetChildLabel("LabelTimer");
    labelQuestion_ = GetChildLabel("LabelQuestion");
    labelTitle_ = GetChildLabel("LabelResult");
    labelReward_ = GetChildLabel("LabelReward");
    labelStreak_ = GetChildLabel("LabelStreak");
    ring_ = GetChildSprite("Countdown");
    spriteReward_ = GetChildSprite("SpriteReward");
    buttonContinue_ = OnChildTouched("ButtonContinue", [this] { PlayAgain(); });
    if (auto* const label = GetChildLabel("Label", buttonContinue_)) label->SetText(Text("Next"));
    OnChildTouched("ButtonShare", [] { Share(); });
    OnChildTouched("ButtonClose", [this] { Close(); });
    ShowStreak(Stored().GetInt(STREAK_KEY));
    ShowPanel(Panels::Ready);
    if (labelTitle_) labelTitle_->SetText("");
    SetActive(buttonContinue_, false);
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void PopupQuizz::OnStart() {
    Popup::OnStart();
    Begin();
}

Task<> PopupQuizz::Begin() {
    const bool isThere = co_await QuizManager::Current().RequestMiniGameQuiz();
    SetActive(GetChildSceneObject("Spinner"), false);
    if (isThere) co_return Offer();
    IToasts::Current().FireErrorToast("", Text("NoQuestion"));
    Close();
}

/// Nobody pays for a question without having asked for it.
void PopupQuizz::Offer() {
    if (QuizManager::Current().Next().Cost == 0) return PlayAgain();
    if (labelTitle_) labelTitle_->SetText(Text("Ready"));
    ShowPanel(Panels::Ready);
}

void PopupQuizz::PlayAgain() {
    const NextQuizInfo& next = QuizManager::Current().Next();
    if (panel_ == Panels::Question) return;
    if (isOutdated_ || QuizManager::Current().IsPriceOld()) {
        RenewAndPlay(next.Cost);
        return;
    }
    if (next.Responses.empty()) return;
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (next.Cost > 0 && player && !player->HasEnoughCurrency(next.Currency(), next.Cost))
        return IStore::Current().OpenWithCurrency(next.Currency());
    if (next.Cost > 0) cost_.emplace(next.Currency(), next.Cost);
    UpdateQuestion();
    ShowPanel(Panels::Question);
}

void PopupQuizz::UpdateQuestion() {
    const NextQuizInfo& next = QuizManager::Current().Next();
    if (labelQuestion_) labelQuestion_->SetText(next.Text);
    const std::size_t count = next.Responses.size() > 1 ? next.Responses.size() : 0;  // one is no choice
    while (answers_.size() < count) AddAnswer();
    for (std::size_t i = 0; i < answers_.size(); ++i) {
        SetActive(answers_[i], i < count);
        if (i >= count) continue;
        answers_[i]->Init(next.Responses[i], int(i));
        Spread(answers_[i], int(i), int(count));
    }
    time_ = timeToAnswer_ = float(next.TimeToAnswer);
    isAnswered_ = false;
    ++questions_;
    ShowClock();
}

void PopupQuizz::AddAnswer() {
    auto& object = IOC::ActiveContainer::Instantiate(answerTemplate_, GetChildSceneObject("Answers"), engine::Vec3());
    object.SetName("Answer" + std::to_string(answers_.size()));
    Ground::Adopt(object);
    auto* const answer = object.Get<WidgetQuizzAnswer>();
    answer->OnTouched += Button::Callback(*this, [this, answer](Button&) { Answer(answer); });
    answers_.emplace_back(answer);
}

void PopupQuizz::OnUpdate() {
    Popup::OnUpdate();
    if (panel_ != Panels::Question || isAnswered_) return;
    time_ -= engine::Application::Current().Clock().Delta() * 1000;
    ShowClock();
    if (time_ <= 0) Answer(nullptr);
}

void PopupQuizz::ShowClock() {
    constexpr float Hurry = 5000;
    if (labelTimer_) labelTimer_->SetText(std::to_string(std::max(0, int(std::ceil(time_ / 1000)))));
    if (!ring_) return;
    ring_->SetFillAmount(timeToAnswer_ > 0 ? std::clamp(time_ / timeToAnswer_, 0.f, 1.f) : 0);
    ring_->SetColor(engine::Color::Hex(time_ <= Hurry ? 0xD6336C : 0x6B4BB5));
}

/// One for each question. None: the time is over.
Task<> PopupQuizz::Answer(WidgetQuizzAnswer* chosen) {
    if (panel_ != Panels::Question || isAnswered_) co_return;
    isAnswered_ = true;
    LetOutInTime();
    const std::int32_t position = chosen ? chosen->Position() : QuizManager::TimeOver;
    const auto answer = co_await QuizManager::Current().SendMiniGameAnswer(position);
    if (answer) {
        if (cost_) cost_->Settle();
        ShowResult(*answer, chosen);
        cost_.reset();
        co_return;
    }
    const std::string asked = QuizManager::Current().Next().Text;
    if (labelTitle_) labelTitle_->SetText(Text("Ready"));
    ShowPanel(Panels::Ready);
    const bool isKnown = co_await Renew();
    const bool isJudged = isKnown && QuizManager::Current().Next().Text != asked;
    if (cost_ && isJudged) cost_->Settle();
    cost_.reset();
    IToasts::Current().SayWhatBecameOfIt(isKnown ? std::optional(isJudged) : std::nullopt);
}

/// Nobody is kept by a server that doesn't say whether it was right.
Task<> PopupQuizz::LetOutInTime() {
    constexpr float Patience = 10;
    const int question = questions_;
    co_await engine::Delay(Patience);
    if (panel_ != Panels::Question || question != questions_) co_return;
    Closable = true;
    SetActive(GetChildSceneObject("ButtonClose"), true);
}

/// The server may have judged the answer that got lost: then it asks something else by now, for another price. False
/// when it can't be reached.
Task<bool> PopupQuizz::Renew() {
    isOutdated_ = true;
    if (buttonContinue_) buttonContinue_->Disable();
    const bool isThere = co_await QuizManager::Current().RequestMiniGameQuiz();
    if (buttonContinue_) buttonContinue_->Enable();
    isOutdated_ = !isThere;
    if (isThere) ShowPanel(Panels::Ready);
    co_return isThere;
}

/// Nobody pays more than the price that they have seen. A new day's first question may cost less.
Task<> PopupQuizz::RenewAndPlay(std::int64_t seenCost) {
    const bool isThere = co_await Renew();
    if (!isThere)
        IToasts::Current().FireErrorToast("", Text("NoQuestion"));
    else if (QuizManager::Current().Next().Cost <= seenCost)
        PlayAgain();
}

void PopupQuizz::ShowResult(const QuizAnswer& answer, WidgetQuizzAnswer* chosen) {
    const std::int32_t streak = answer.Valid ? Stored().GetInt(STREAK_KEY) + 1 : 0;
    Stored().Set(STREAK_KEY, streak);
    (void)Stored().Save();  // the next change writes it, too
    ShowStreak(streak);
    for (const auto& other : answers_) {
        other->Disable();
        if (other.Get() != chosen) other->StepBack();
    }
    if (chosen) chosen->Judge(answer.Valid);
    if (labelTitle_) labelTitle_->SetText(Text(answer.Valid ? "Right" : chosen ? "Wrong" : "TimeOver"));
    if (labelReward_) labelReward_->SetText("+" + Extensions::MiscExt::ToStringLocale(answer.BenefitValue));
    ShowSprite(spriteReward_.Get(), answer.BenefitDescription == "lobby.coins"     ? "Benefit_coin"
                                    : answer.BenefitDescription == "lobby.credits" ? "Benefit_credit"
                                                                                   : "Benefit_points");
    ShowPanel(answer.Valid ? Panels::Right : Panels::Wrong);
    if (answer.Valid) ShowEndQuizzRight();
}

/// Whoever has gone on to the next question isn't called back.
Task<> PopupQuizz::ShowEndQuizzRight() {
    constexpr float SecondsOfPrize = 3;
    const int question = questions_;
    co_await engine::Delay(SecondsOfPrize);
    if (panel_ == Panels::Right && question == questions_) ShowPanel(Panels::EndRight);
}

void PopupQuizz::ShowPanel(Panels panel) {
    panel_ = panel;
    if (panel == Panels::EndRight) CommonSFX::PlayQuizSuccess();
    if (panel == Panels::Wrong) CommonSFX::PlayQuizFailure();
    const bool asks = panel == Panels::Question;
    const bool isRight = panel == Panels::Right || panel == Panels::EndRight;
    Closable = !asks;
    SetActive(GetChildSceneObject("PanelQuestion"), asks);
    SetActive(GetChildSceneObject("PanelResult"), !asks);
    SetActive(GetChildSceneObject("PawnRight"), isRight);
    SetActive(GetChildSceneObject("PawnWrong"), panel == Panels::Wrong);
    SetActive(GetChildSceneObject("Reward"), isRight);
    SetActive(GetChildSceneObject("ButtonShare"), panel == Panels::EndRight);
    SetActive(GetChildSceneObject("Answers"), panel != Panels::Ready);
    SetActive(GetChildSceneObject("ButtonClose"), !asks);
    const NextQuizInfo& next = QuizManager::Current().Next();
    SetActive(buttonContinue_, !asks && !next.Responses.empty());
    if (buttonContinue_)
        buttonContinue_->SetPrice(next.Currency(), next.Cost > 0 ? std::optional(next.Cost) : std::nullopt);
}

void PopupQuizz::ShowStreak(std::int32_t streak) {
    if (labelStreak_) labelStreak_->SetText(Text("Streak", {streak}));
}

}  // namespace KestrowLib
