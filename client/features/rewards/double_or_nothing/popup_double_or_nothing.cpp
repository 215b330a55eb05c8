#include "client/features/rewards/double_or_nothing/popup_double_or_nothing.h"

#include <cmath>
#include <limits>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/rewards/double_or_nothing/flipper_widget.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

/// Degrees a second: waiting, turned, and when it looks for the right field.
constexpr float IdleSpeed = 20, PlaySpeed = 380, SlowSpeed = 15, CreepingSpeed = 8;
constexpr float Drag = 0.9f;
constexpr double FieldDegrees = 30, EdgeDegrees = 5;
/// The player sees first where the wheel stands.
constexpr float SecondsToSee = 1.7f, SecondsToCome = 1, SecondsToGo = 0.4f;
constexpr float SecondsOfJoy = 1.5f, SecondsOfGrief = 2;

double Now() { return engine::Application::Current().Clock().PreciseTime(); }

/// Results stay on the screen in a long pause, after which the server has closed the room.
bool IsTableGone() {
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    return room && !room->isGame;
}

}  // namespace

void PopupDoubleOrNothing::Describe(engine::ClassBuilder<PopupDoubleOrNothing>& type) {
    type.Base<Popup>()
        .Field("wheel", &PopupDoubleOrNothing::wheel_)
        .Field("won", &PopupDoubleOrNothing::won_)
        .Field("lost", &PopupDoubleOrNothing::lost_);
}

void PopupDoubleOrNothing::OnAwake() {
    Popup::OnAwake();
    muted_.emplace();  // not before: a template is never shown
    const auto onTouch = [this](const char* name, std::function<void()> action) {
        GetChildButton(name)->OnTouched += Button::Callback(*this, [action = std::move(action)](Button&) { action(); });
    };
    onTouch("ButtonPlay", [this] { Play(); });
    onTouch("ButtonClose", [this] {
        GameRequests::RequestDoubleOrNothingExecute(false, 1);
        Close();
    });
    onTouch("ButtonExit", [this] { Close(); });
    if (auto* const flipper = GetChildWidget<FlipperWidget>("Flipper")) flipper->Follow(*wheel_);
    Init(0, 0);
}

void PopupDoubleOrNothing::OnStart() {
    Popup::OnStart();
    IShouter::Current().EnableMusic(true);
    IShouter::Current().ShoutMusic(CommonShouterKeys::BackgroundDoubleOrNothing);
    deadline_ = Now() + SECONDS_TO_DECIDE;
    if (nextPrize_ == 0 && IsTableGone()) return SayNothingIsLeft();
    if (nextPrize_ == 0) GameRequests::RequestDoubleOrNothingStatus();
    CloseInTime();
}

void PopupDoubleOrNothing::OnDie() {
    Popup::OnDie();
    auto* const scene = CurrentScene::Get();
    if (scene && !Traveler::IsTraveling()) scene->BaseScene().RefreshBackgroundMusic();
}

void PopupDoubleOrNothing::RegisterServerCommands() {
    Popup::RegisterServerCommands();
    const auto handler = ServerExtensionHandler::Of<&PopupDoubleOrNothing::OnServer>(this);
    SubscribeToServerExtension("doubleOrNothing.status", handler);
    SubscribeToServerExtension("doubleOrNothing.execute", handler);
}

/// Without data the server is asked.
void PopupDoubleOrNothing::ShowData(const engine::Table& data) {
    if (!data.IsEmpty()) Take(data);
}

void PopupDoubleOrNothing::Take(const ServerObject& offer) {
    const std::int64_t next = offer.GetLong("nextWinl", 0), prize = offer.GetLong("winl", next);
    if (offer.ContainsKey("result")) return HandleResult(offer.GetBool("result", false), prize, next);
    if (isTurning_) return;  // the outcome brings the next one
    next > 0 ? Init(prize, next) : SayNothingIsLeft();
}

void PopupDoubleOrNothing::SayNothingIsLeft() {
    IToasts::Current().FireInfoToast("", ILocales::Current().Get("PopupDoubleOrNothing.Nothing"));
    Close();
}

void PopupDoubleOrNothing::Init(std::int64_t prize, std::int64_t nextPrize) {
    prize_ = prize;
    nextPrize_ = nextPrize;
    Turn(IdleSpeed, 0);
    GetChildLabel("LabelPrize")->SetText(Extensions::MiscExt::ToStringLocale(prize));
    GetChildLabel("LabelDouble")->SetText("+" + Extensions::MiscExt::ToStringLocale(nextPrize));
    won_->SetActive(false);
    lost_->SetActive(false);
    ShowButtons(nextPrize > 0);
}

void PopupDoubleOrNothing::Turn(float speed, float drag) {
    wheel_->SetSpeed(speed);
    wheel_->SetDrag(drag);
}

void PopupDoubleOrNothing::ShowButtons(bool canPlay) {
    GetChildButton("ButtonPlay")->Object().SetActive(canPlay && !isTurning_);
    GetChildButton("ButtonClose")->Object().SetActive(canPlay && !isTurning_);
    GetChildButton("ButtonExit")->Object().SetActive(!canPlay && !isTurning_);
}

void PopupDoubleOrNothing::Play() {
    if (isTurning_) return;
    isTurning_ = true;
    Turn(PlaySpeed, Drag);
    deadline_ = Now() + SECONDS_TO_ANSWER;
    GameRequests::RequestDoubleOrNothingExecute(true, attempts_++);
    ShowButtons(false);
}

/// The older table passes on what the popup hears itself: only the first one counts.
void PopupDoubleOrNothing::HandleResult(bool win, std::int64_t prize, std::int64_t nextPrize) {
    if (!isTurning_ || hasResult_) return;
    hasResult_ = true;
    win_ = win;
    prize_ = prize;
    nextPrize_ = nextPrize;
}

/// Every second field wins, and the first one begins half a field before the pointer.
bool PopupDoubleOrNothing::IsOnField(bool win) const {
    const double angle = std::fmod(wheel_->Angle(), 360);
    const double turned = std::fmod(angle + FieldDegrees / 2, 2 * FieldDegrees);
    const double within = std::fmod(turned, FieldDegrees);
    return (turned < FieldDegrees) == win && within > EdgeDegrees && within < FieldDegrees - EdgeDegrees;
}

void PopupDoubleOrNothing::OnUpdate() {
    Popup::OnUpdate();
    if (!isTurning_ || wheel_->Speed() == 0 || wheel_->Speed() >= SlowSpeed) return;
    Turn(CreepingSpeed, 0);
    if (!hasResult_ || !IsOnField(win_)) return;
    Turn(0, 0);
    ShowOutcome();
}

engine::Task<> PopupDoubleOrNothing::ShowOutcome() {
    co_await engine::Delay(SecondsToSee);
    engine::SceneObject& card = win_ ? *won_ : *lost_;
    card.Transform().SetLocalScale({});
    card.SetActive(true);
    engine::ScaleTo(card.Transform(), {1, 1, 1}, SecondsToCome).SetEase(engine::Ease::OutElastic);
    const float secondsToRead = SecondsToCome + (win_ ? SecondsOfJoy : SecondsOfGrief);
    co_await engine::Delay(secondsToRead);
    engine::ScaleTo(card.Transform(), {}, SecondsToGo).SetEase(engine::Ease::InElastic);
    co_await engine::Delay(SecondsToGo);
    isTurning_ = hasResult_ = false;
    deadline_ = std::numeric_limits<double>::infinity();  // whoever plays may think about it
    Init(prize_, win_ ? nextPrize_ : 0);
}

/// The offer lapses; a server that doesn't answer keeps nobody here. What became of the coins only the counter knows.
engine::Task<> PopupDoubleOrNothing::CloseInTime() {
    const std::function<bool()> isOver = [this] { return !hasResult_ && Now() >= deadline_; };
    co_await engine::Until(isOver);
    if (isTurning_) IToasts::Current().SayWhatBecameOfIt({});
    Close();
}

}  // namespace KestrowLib
