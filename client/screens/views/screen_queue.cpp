#include "client/screens/views/screen_queue.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/popups/popup_requests.h"
#include "client/screens/views/base_ui_view.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/canvas.h"

namespace Kestrow::SDK::Views {
namespace {

using engine::Application;
using KestrowLib::IGameClient;

/// Between two screens, too: the player sees that the first one is over.
constexpr double BreathSeconds = 0.4;

bool IsAnyPopupOpen() {
    return !KestrowLib::PopupStack::Current().popups.empty() || KestrowLib::PopupLoads::Count() > 0 ||
           KestrowLib::NativeDialog::IsShowing();
}

bool IsSceneReady() {
    auto* const scene = KestrowLib::CurrentScene::Get();
    return scene && scene->BaseScene().IsSceneReady && !KestrowLib::Traveler::IsTraveling() &&
           IGameClient::Current().IsTheoreticallyConnected();
}

bool IsMoment(KestrowLib::ScreenMoment moment) {
    const auto& scene = KestrowLib::ICurrentScene::Current();
    if (scene.IsLobby()) return true;
    return moment == KestrowLib::ScreenMoment::InLobbyOrMatch && scene.IsGame() &&
           KestrowLib::SceneMutexes::Current().Question.IsOpen();
}

/// By a step of the guide: what asked for its place now would be lost.
bool AreScreensKeptClosed() {
    using KestrowLib::PopupRequestHandler;
    return PopupRequestHandler::Current().State() == PopupRequestHandler::HandlerState::Queue ||
           KestrowLib::IOC::ActiveContainer::Resolve<IUIViewService>()->BlocksAllViews();
}

engine::Task<> ShowPopup(KestrowLib::PopupWish wish) {
    auto& popups = KestrowLib::IPopups::Current();
    wish.moment = KestrowLib::ScreenMoment::Now;
    if (!popups.Open(wish)) co_return;
    const std::function<bool()> isClosed = [&popups, name = wish.popup] { return !popups.IsOpen(name); };
    co_await engine::Until(isClosed);
}

}  // namespace

bool IsScreenCovered() {
    const auto& scenes = Application::Current().Scenes();
    const engine::Scene &top = *scenes.Scenes().back(), &ground = scenes.Active();
    if (&top == &ground) return false;
    const auto parts = KestrowLib::Settings::SceneSettings::Current().GetAdditiveScenesName(ground.Name());
    return std::find(parts.begin(), parts.end(), top.Name()) == parts.end();
}

bool IsSceneCovered() { return IsAnyPopupOpen() || IsScreenCovered() || KestrowLib::Traveler::IsTraveling(); }

bool IsScreenFree(const engine::SceneObject* inFront) {
    const bool isOfTop = inFront && inFront->Scene() == Application::Current().Scenes().Scenes().back().get();
    return IsSceneReady() && !IsAnyPopupOpen() && (isOfTop || !IsScreenCovered());
}

void CloseScreens() {
    const auto isScreens = [](const std::string& layer) { return layer == "Game popups"; };
    const auto& scenes = Application::Current().Scenes();
    for (auto* popup : scenes.FindAll<KestrowLib::Popup>())
        if (const auto* layer = popup->Get<KestrowLib::SortingLayer>(); layer && isScreens(layer->LayerName))
            popup->Close();
    for (auto* view : scenes.FindAll<BaseUIView>())
        if (const auto* canvas = view->Object().GetInAncestors<engine::Canvas>();
            canvas && isScreens(canvas->SortingLayer()))
            view->Quit();
    Application::Current().Get<engine::ScreenKeyboard>().Close();
}

engine::Task<> ShowView(IUIViewService& views, ViewRequestPtr request) {
    co_await request->Execute(views);
    const std::function<bool()> isClosed = [request] { return !request->View(); };
    co_await engine::Until(isClosed);
}

ScreenQueue& ScreenQueue::Current() { return Application::Current().Get<ScreenQueue>(); }

bool ScreenQueue::Add(const PopupWish& wish) {
    const auto isSame = [&](const Entry& entry) { return entry.popup == wish.popup; };
    if (!KestrowLib::IPopups::Current().Exists(wish.popup)) return false;
    if (wish.unique && std::any_of(waiting_.begin(), waiting_.end(), isSame)) return false;
    Insert(waiting_.end(),
           {[wish] { return ShowPopup(wish); }, wish.moment, IGameClient::Current().GetPlayerKestrowId(), Watch(),
            wish.popup, Application::Current().Clock().PreciseTime() + wish.delay});
    return true;
}

void ScreenQueue::Add(IUIViewService& views, ViewRequestPtr request, ScreenMoment moment) {
    Add(
        views, [&views, request] { return ShowView(views, request); }, moment);
}

void ScreenQueue::Add(const engine::Tracked& owner, std::function<engine::Task<>()> show, ScreenMoment moment) {
    Insert(waiting_.end(), {std::move(show), moment, IGameClient::Current().GetPlayerKestrowId(), owner.Watch()});
}

void ScreenQueue::AddFirst(const engine::Tracked& owner, std::function<engine::Task<>()> show, ScreenMoment moment) {
    Insert(waiting_.begin(), {std::move(show), moment, IGameClient::Current().GetPlayerKestrowId(), owner.Watch()});
}

void ScreenQueue::Insert(std::list<Entry>::iterator before, Entry entry) {
    waiting_.insert(before, std::move(entry));
    if (!std::exchange(isRunning_, true)) ShowAll();
}

engine::Task<> ScreenQueue::ShowAll() {
    const std::function<bool()> canGoOn = [this] { return waiting_.empty() || (IsPlayerFree() && IsNextDue()); };
    busyUntil_ = 0;
    while (!waiting_.empty()) {
        co_await engine::Until(canGoOn);
        const auto next = FindNext();
        if (next == waiting_.end()) continue;
        const auto show = std::move(next->show);
        waiting_.erase(next);
        try {
            co_await show();
        } catch (const engine::OperationCanceledException&) {
            // Its owner has gone, and took it along.
        } catch (...) {
            Diagnostics::CoreLogger::UIViewCat().Fatal(std::current_exception())("A screen of the queue doesn't open");
        }
    }
    isRunning_ = false;
}

bool ScreenQueue::IsPlayerFree() {
    const double now = Application::Current().Clock().PreciseTime();
    const bool isAsked = KestrowLib::IToasts::Current().IsAsking();  // what comes would cover that
    const bool isBusy = !IsScreenFree() || isAsked || AreScreensKeptClosed();
    if (busyUntil_ == 0 || isBusy) busyUntil_ = now + BreathSeconds;
    return now >= busyUntil_;
}

bool ScreenQueue::IsNextDue() {
    const auto next = FindNext();
    return next != waiting_.end() && Application::Current().Clock().PreciseTime() >= next->notBefore;
}

/// What came before anybody had logged in is for whoever does.
std::list<ScreenQueue::Entry>::iterator ScreenQueue::FindNext() {
    const std::int64_t account = IGameClient::Current().GetPlayerKestrowId();
    if (account == 0) return waiting_.end();
    waiting_.remove_if(
        [&](const Entry& entry) { return entry.owner.expired() || (entry.account != account && entry.account != 0); });
    return std::find_if(waiting_.begin(), waiting_.end(), [](const Entry& entry) { return IsMoment(entry.moment); });
}

}  // namespace Kestrow::SDK::Views
