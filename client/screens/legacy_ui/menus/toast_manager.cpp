#include "client/screens/legacy_ui/menus/toast_manager.h"

#include <algorithm>

#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/neighbours/i_notice_place.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

/// After what lay in front: coins may still fly to their counter.
constexpr double BreathSeconds = 2;

bool CanWait(const ToastData& data) { return data.Moment != ScreenMoment::Now; }

std::shared_ptr<ToastData> ForTheLobby(std::shared_ptr<ToastData> data) {
    data->Moment = ScreenMoment::InLobby;
    return data;
}

}  // namespace

void ToastManager::Describe(engine::ClassBuilder<ToastManager>& type) {
    type.Base<Component>().Field("toastTemplate", &ToastManager::toastTemplate_);
}

void ToastManager::InitializeToastManager() {
    struct Initialized {
        bool isDone = false;
    };
    if (std::exchange(engine::Application::Current().Get<Initialized>().isDone, true)) return;
    constexpr const char* Path = "Prefabs/Widgets/ToastManager";
    const auto original =
        Redirector::GameExists(Path) ? Redirector::LoadResourceGame(Path) : Redirector::LoadResource(Path);
    if (original) engine::Application::Current().Scenes().Clone(*original);
}

void ToastManager::StartWithTheGame() {
    static struct : IToasts {
        void Start() override { InitializeToastManager(); }
    } starter;
    if (!IToasts::HasCurrent()) IToasts::SetCurrent(&starter);
}

void ToastManager::OnAwake() {
    PersistentSingleton::OnAwake();
    IToasts::SetCurrent(this);
    SceneTravel::OnTravelTransition.AddListener<&ToastManager::OnOldSceneGone>(this);
    using enum PoolBehaviorType;
    if (auto* pools = SceneObjectPool::Instance())
        toastsPool_ = pools->InitPool(toastTemplate_.get(), {3, 0, Persistent | AutoGrow});
    for (const char* name : {"ToastPosition0", "ToastPosition1", "ToastPosition2"})
        positions_.emplace_back(Children::Find(Object(), std::string("AnchorTopRight/") + name));
}

// What is to be shown

void ToastManager::FireToast(MessageType type, const std::string& title, const std::string& message, float delay,
                             ToastData::Dismissed onManualDismiss) {
    if (ToastManager* manager = Instance())
        manager->AddNewToastData(
            std::make_shared<MessageToastData>(type, title, message, delay, std::move(onManualDismiss)));
}

void ToastManager::Explain(const std::string& title, const std::string& message) {
    ToastManager* const manager = Instance();
    if (!manager) return;
    auto explanation = std::make_shared<MessageToastData>(MessageType::Info, title, message);
    explanation->IsExplanation = true;
    manager->ReplaceExplanation(std::move(explanation));
}

void ToastManager::ReplaceExplanation(std::shared_ptr<const ToastData> data) {
    std::erase_if(dataQueu_, [](const auto& waiting) { return waiting->IsExplanation; });
    const auto shown =
        std::ranges::find_if(showingToasts_, [](const auto& toast) { return toast && toast->Data().IsExplanation; });
    if (shown == showingToasts_.end()) return AddNewToastData(std::move(data));
    (*shown)->InitData(std::move(data), ToastData::Dismissed::Of<&ToastManager::DismissToast>(this));
    (*shown)->ShowTime = engine::Application::Current().Clock().RealTime();
}

void ToastManager::AddNewToastData(std::shared_ptr<const ToastData> data) {
    const auto validators = OnValidateToast;
    const auto isFine = [&](const auto& validate) { return !validate.IsAlive() || validate(*data); };
    if (std::ranges::all_of(validators, isFine)) dataQueu_.push_back(std::move(data));
}

void ToastManager::AddFriend(std::int64_t accountId, const std::string& name, float delay) {
    AddNewToastData(ForTheLobby(std::make_shared<FriendToastData>(accountId, name, delay)));
}
void ToastManager::AddNews(const std::string& title, const std::string& message, float delay) {
    AddNewToastData(ForTheLobby(std::make_shared<MessageToastData>(MessageType::Info, title, message, delay)));
}
void ToastManager::FireInfoToast(const std::string& title, const std::string& message) {
    FireToast(MessageType::Info, title, message, 3);
}
void ToastManager::FireErrorToast(const std::string& title, const std::string& message) {
    FireToast(MessageType::Error, title, message, 3);
}
void ToastManager::AddAchievement(const engine::GameServerObject& achievement) {
    const ServerObject source(achievement);
    ToastAchievement told{.Title = source.GetString("title"),
                          .Description = source.GetString("description"),
                          .ImageUrl = source.GetString("image"),
                          .Points = source.GetLong("points", 0),
                          .Coins = {},
                          .IsSharedAtOnce = source.GetBool("directShare", false)};
    if (source.GetString("id").empty() || told.Title.empty()) return;
    const ServerArray benefits = source.GetCollection("ben");
    for (std::size_t i = 0; i < benefits.Size(); ++i)
        if (const ServerObject benefit = benefits.GetObject(i); benefit.GetString("de") == "lobby.coins")
            told.Coins = benefit.GetLong("int", 0);
    const auto achieved = std::make_shared<AchievementToastData>(std::move(told));
    achieved->Moment = ScreenMoment::InLobbyOrMatch;
    AddNewToastData(achieved);
}
void ToastManager::Ask(const std::string& message, float seconds, engine::Delegate<void(bool accept)> onDecided,
                       bool raisesBet) {
    const auto answer = [&](bool accept) {
        return engine::Delegate<void()>::Free([onDecided, accept] { onDecided(accept); });
    };
    auto question = std::make_shared<DecisionToastData>(message, seconds, answer(true), answer(false));
    question->IsMoot = [onDecided] { return onDecided && !onDecided.IsAlive(); };
    question->RaisesBet = raisesBet;
    AddNewToastData(std::move(question));
}

bool ToastManager::IsAsking() const {
    const auto isQuestion = [](const ToastData& data) { return dynamic_cast<const DecisionToastData*>(&data); };
    return std::ranges::any_of(dataQueu_, [&](const auto& data) { return isQuestion(*data); }) ||
           std::ranges::any_of(showingToasts_, [&](const auto& toast) { return toast && isQuestion(toast->Data()); });
}

std::shared_ptr<const void> ToastManager::HoldNews() {
    auto held = newsOfScene_.lock();
    if (!held) newsOfScene_ = held = std::make_shared<char>();
    return held;
}

// What shows

void ToastManager::OnLateUpdate() {
    if (dataQueu_.empty() && showingToasts_.empty()) {
        busyUntil_ = 0;
        return;
    }
    PlaceCorner();
    WithdrawMootQuestions();
    if (const auto next = FindNext(); next != dataQueu_.end()) ShowNext(next);
    DismissOld();
    DismissCovered();
}

/// Where the screen has room for them; else within the letter box, below the panel of a progress, and beside what hides
/// a part of the screen, as large as popups. When the phone is turned, those that show go along.
void ToastManager::PlaceCorner() {
    auto* const corner = Children::Find(Object(), "AnchorTopRight");
    const engine::Camera* const camera = engine::Camera::Main();
    if (!corner || !camera) return;
    const engine::Vec2 shown = ScreenUtils::GetScreenRect().Max();
    const engine::Rect& area = engine::Application::Current().Get<engine::Screen>().SafeArea();
    const engine::Vec2 safe = camera->ScreenToWorld(area.Max()).Xy();
    const float taken =
        NotificationProgressManager::IsReady() ? NotificationProgressManager::Instance()->TakenHeight() : 0;
    engine::Vec2 place{std::min(shown.x, safe.x), std::min(shown.y, safe.y) - taken};
    scale_ = ScreenUtils::CanvasUnit();
    if (const auto room = INoticePlace::Current().Room()) {
        constexpr engine::Vec2 Toast{486, 128};  // with its distance from the corner
        place = room->Max();
        scale_ = std::min({scale_, room->width / Toast.x, room->height / Toast.y});
    }
    const engine::Vec3 scale{scale_, scale_, 1};
    const engine::Vec2 before = corner->Transform().Position().Xy();
    const bool isTurned = place.x != before.x || scale != corner->Transform().LocalScale();
    if (!isTurned && place == before) return;
    corner->Transform().SetPosition(place);
    corner->Transform().SetLocalScale(scale);
    for (const auto& toast : showingToasts_) {
        if (!toast) continue;
        toast->Transform().SetLocalScale(scale);
        toast->MoveAction(PlaceOf(toast->Position), isTurned ? 0 : TOAST_HIDE_ANIMATION_TIME);
    }
}

engine::Vec2 ToastManager::PlaceOf(int position) const {
    return positions_[std::size_t(position)]->Transform().Position().Xy();
}

ToastManager::Queue::iterator ToastManager::FindNext() {
    if (dataQueu_.empty()) {
        busyUntil_ = 0;
        return dataQueu_.end();
    }
    const double now = engine::Application::Current().Clock().PreciseTime();
    if (busyUntil_ == 0 || IsPlayerBusy()) busyUntil_ = now + BreathSeconds;
    const std::size_t most = INoticePlace::Current().Room() ? 1 : MAX_SIMULTANEOUS_TOASTS;
    if (showingToasts_.size() >= most || Traveler::IsTraveling()) return dataQueu_.end();
    return std::ranges::find_if(dataQueu_, [&](const auto& data) {
        return WidgetToast::IsTimeFor(*data) && (!CanWait(*data) || IsMomentFor(*data));
    });
}

bool ToastManager::IsPlayerBusy() const {
    return !newsOfScene_.expired() || Kestrow::SDK::Views::IsSceneCovered() ||
           TandrelRudivirod::Domain::IMatchTutorial::Current().IsStepShown();
}

bool ToastManager::IsMomentFor(const ToastData& data) const {
    const ICurrentScene& scene = ICurrentScene::Current();
    // News that nobody has asked for covers no more of the screen than one notice does; a panel of a progress is one.
    const auto* const panels =
        NotificationProgressManager::IsReady() ? NotificationProgressManager::Instance() : nullptr;
    if (IsShowing() || (panels && panels->TakenHeight() > 0)) return false;
    return engine::Application::Current().Clock().PreciseTime() >= busyUntil_ &&
           (scene.IsLobby() || (data.Moment == ScreenMoment::InLobbyOrMatch && scene.IsGame()));
}

void ToastManager::ShowNext(Queue::iterator next) {
    engine::SceneObject* const object = toastsPool_ ? toastsPool_->Request(&Object()) : nullptr;
    auto* const toast = object ? object->Get<WidgetToast>() : nullptr;
    if (!toast) return;
    object->SetActive(true);
    toast->ResetSortingOrder();
    const auto data = std::move(*next);
    dataQueu_.erase(next);
    toast->InitData(data, ToastData::Dismissed::Of<&ToastManager::DismissToast>(this));
    for (const auto& older : showingToasts_) {
        if (!older || older->Position >= MAX_SIMULTANEOUS_TOASTS - 1) continue;
        ++older->Position;
        older->MoveAction(PlaceOf(older->Position), TOAST_SHOW_ANIMATION_TIME);
        older->IncreaseSortingOrder();
    }
    toast->Position = 0;
    toast->Transform().SetLocalScale({scale_, scale_, 1});
    showingToasts_.emplace_back(toast);
    toast->ShowAction(PlaceOf(0), TOAST_SHOW_ANIMATION_TIME);
    UpdateLast();
    WidgetContainer::ClearInputCache();
}

void ToastManager::UpdateLast() {
    std::erase_if(showingToasts_, [](const auto& toast) { return !toast; });
    for (const auto& toast : showingToasts_) toast->Last = false;
    const auto lowest = std::ranges::max_element(showingToasts_, {}, [](const auto& toast) { return toast->Position; });
    if (lowest != showingToasts_.end()) (*lowest)->Last = true;
}

void ToastManager::DismissOld() {
    const double now = engine::Application::Current().Clock().RealTime();
    for (const auto& toast : std::vector(showingToasts_))
        if (toast && now > toast->ShowTime + double(toast->Data().Delay)) DismissToast(*toast);
}

/// Their news is told, and what the player has opened is worth more.
void ToastManager::DismissCovered() {
    const auto canGo = [](const auto& toast) { return toast && CanWait(toast->Data()); };
    if (std::ranges::none_of(showingToasts_, canGo) || !IsPlayerBusy()) return;
    for (const auto& toast : std::vector(showingToasts_))
        if (canGo(toast)) TakeAway(*toast);
}

/// Wherever they are: nothing can be answered any more.
void ToastManager::WithdrawMootQuestions() {
    const auto isMoot = [](const ToastData& data) {
        const auto* const question = dynamic_cast<const DecisionToastData*>(&data);
        return question && question->IsMoot();
    };
    std::erase_if(dataQueu_, [&](const auto& data) { return isMoot(*data); });
    for (const auto& toast : std::vector(showingToasts_))
        if (toast && isMoot(toast->Data())) TakeAway(*toast);
}

void ToastManager::DismissToast(WidgetToast& toast) {
    if (toast.Last) TakeAway(toast);
}

void ToastManager::TakeAway(WidgetToast& toast) {
    toast.Last = false;
    std::erase_if(showingToasts_, [&](const auto& shown) { return shown == &toast; });
    toast.HideAction(TOAST_HIDE_ANIMATION_TIME, {*this, [this, toast = engine::Ref(&toast)] {
                                                     UpdateLast();
                                                     if (toast) toastsPool_->Return(&toast->Object());
                                                 }});
}

void ToastManager::DismissAll() {
    for (const auto& toast : std::vector(showingToasts_))
        if (toast) DismissToast(*toast);
}

/// News for the lobby would be old when the player comes back. Friends who ask still wait for their answer.
void ToastManager::OnTravelToSceneStarted(const std::string&, const std::string&) {
    std::erase_if(dataQueu_, [](const auto& data) { return data->Moment == ScreenMoment::InLobby; });
    for (const auto& toast : std::vector(showingToasts_)) {
        const auto* const question = toast ? dynamic_cast<const DecisionToastData*>(&toast->Data()) : nullptr;
        if (!question || question->RaisesBet) continue;
        dataQueu_.push_back(std::make_shared<DecisionToastData>(*question));
        TakeAway(*toast);
    }
    DismissAll();
}

/// Whoever comes to the login is nobody yet: what the last player was to hear, also of wishes that broke off with the
/// logout, isn't told to the next one.
void ToastManager::OnOldSceneGone(const std::string&, const std::string& newScene) {
    if (newScene == Settings::SceneSettings::Current().LoginScene.SceneName) dataQueu_.clear();
}

}  // namespace KestrowLib
