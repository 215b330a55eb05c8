#include "client/shell/travel/travel_worker.h"

#include <algorithm>
#include <optional>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/base/util/text/string_extensions.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/travel_blocks.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/boot/app_services.h"
#include "client/shell/neighbours/i_travel_popup.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

namespace Profiling = Kestrow::SDK::Profiling;
using Kestrow::SDK::Scenes::LoadSceneMode;
using Kestrow::SDK::Services::App::IAppEventService;
using Profiling::ScriptProfiler;

/// In the first one the objects of a new scene begin their work, in the second one those that they have made meanwhile.
constexpr int FramesToSettle = 2;
/// For what the loading popup shows of its own content, before the next scene takes all the time.
constexpr float DecorationSeconds = 1;
/// Seconds without any progress after which the player may give up.
constexpr double Patience = 10;

engine::SceneManager& Scenes() { return engine::Application::Current().Scenes(); }

}  // namespace

TravelWorker::TravelWorker(Traveler& traveler, TravelConfig config)
    : traveler_(traveler), config_(std::move(config)), from_(Scenes().Active().Name()) {}

engine::Task<> TravelWorker::Run() {
    Log("Travel to scene started");
    Traveler::State().lastScene = config_.SceneName;
    const auto whole = ScriptProfiler::Scope<Profiling::TravelStat>();
    {
        const auto stat = ScriptProfiler::Scope<Profiling::TravelStatInitial>();
        co_await UntilUnblocked();
        co_await CoverOldScene();
    }
    {
        const auto stat = ScriptProfiler::Scope<Profiling::TravelStatMain>();
        co_await EndOldScene();
        if (!IsInterrupted("Loading bundles")) co_await LoadContent();
        traveler_.NextDownload();
        if (!IsInterrupted("Loading scene")) co_await LoadScene();
    }
    const auto stat = ScriptProfiler::Scope<Profiling::TravelStatFinal>();
    if (traveler_.IsLastTravel()) co_await SetUpScene();
    traveler_.NextDownload();
}

engine::Task<> TravelWorker::UntilUnblocked() {
    co_await engine::Until(
        [this] { return SceneMutexes::Current().Reconnect.IsOpen() && !traveler_.server_->IsPauseInProgress(); });
}

engine::Task<> TravelWorker::UntilServicesStarted() {
    co_await engine::Until([] {
        const GameController* controller = GameController::Instance();
        return !controller || controller->AreGlobalServicesStarted();
    });
}

engine::Task<> TravelWorker::CoverOldScene() {
    traveler_.InitProgress(config_);
    isLoadingBundlePending_ = true;
    if (traveler_.cover_->IsLoadingShown()) co_await LoadLoadingBundles();
    SceneTravel::Start(from_, config_.SceneName);
    Log("Level intro");
    co_await traveler_.cover_->PerformIntro(config_.Style);
    if (config_.WaitForGlobalServices) co_await UntilServicesStarted();
    co_await LoadLoadingBundles();
    Log("Pre travel block");
    co_await engine::Until([] { return !TravelBlocks::IsAny(); });
}

engine::Task<> TravelWorker::EndOldScene() {
    CurrentScene::Set(nullptr);
    SceneTravel::PreLoadScene(from_, config_.SceneName);
    Log("Loading transition scene");
    const std::string& transition = Settings::SceneSettings::Current().TransitionScene.SceneName;
    if (const auto load = traveler_.scenes_->LoadAsync(transition, LoadSceneMode::Single)) co_await load->Done();
    traveler_.NextDownload();
    ITravelContent& content = ITravelContent::Current();
    Log("Unloading remote atlas");
    content.ReleaseSceneContent();
    Log("Unloading bundles");
    content.UnloadBundles(std::exchange(traveler_.loadedBundles_, {}));
    traveler_.loadedLocations_.clear();
    SceneTravel::Transition(from_, config_.SceneName);
    traveler_.NextDownload();  // what nothing refers to any more is gone already
}

engine::Task<> TravelWorker::LoadContent() {
    ITravelContent& content = ITravelContent::Current();
    bundles_ = traveler_.GetAllBundles(config_);
    const bool hasResources = co_await LoadResources();
    if (!hasResources) co_return GiveUp();
    traveler_.loadedBundles_ = bundles_;  // also when only some of them come
    const bool hasBundles = co_await LoadBundles(bundles_);
    if (!hasBundles) co_return GiveUp();
    if (bundles_.empty()) bundles_ = content.PackagedBundlesOf(config_.SceneName);
    co_await content.OpenSoundBanks(bundles_, traveler_.loadedLocations_);
    if (config_.RoomCustomizationAtlasPath.empty() || IsInterrupted("Downloading room customization atlas")) co_return;
    co_await content.LoadRemoteAtlas(config_.RoomCustomizationAtlasPath, config_.RoomCustomizationAtlasFallbackPath);
}

engine::Task<> TravelWorker::LoadScene() {
    Log("Loading scene");
    const auto load = traveler_.scenes_->LoadAsync(config_.SceneName, LoadSceneMode::Single);
    if (!load) co_return GiveUp();
    co_await load->Done();
    std::vector<engine::Task<>> additions;
    for (const std::string& name : Settings::SceneSettings::Current().GetAdditiveScenesName(config_.SceneName)) {
        Log("Loading Additive Scene " + name);
        const auto addition = traveler_.scenes_->LoadAdditiveAsync(name);
        if (addition)
            additions.push_back(addition->Done());
        else
            KWLog::E(CommonLogCategories::Traveler)(
                "Additive Scene ({0}) is not included in Build package so can't be loaded. Check is enabled or exist!",
                name);
    }
    co_await engine::WhenAll(std::move(additions));
    traveler_.NextDownload();
    if (!CurrentScene::Get()) co_await engine::NextFrame();
    if (!CurrentScene::Get()) {
        KWLog::E(CommonLogCategories::Traveler)("The scene {0} has nobody who runs it", config_.SceneName);
        co_return GiveUp();
    }
    for (int frame = 0; frame < FramesToSettle; ++frame) co_await engine::NextFrame();
    Log("Scene loaded");
}

engine::Task<> TravelWorker::SetUpScene() {
    Traveler::State().isPreparingScene = true;
    SceneTravel::NewSceneLoaded(from_, config_.SceneName);
    const auto isSetUp = std::make_shared<bool>(false);  // the scene may tell it after an interruption
    const auto onSetUp = [this, isSetUp] {
        *isSetUp = true;
        try {
            if (auto* scene = CurrentScene::Get()) scene->BaseScene().TravelFinished();
            if (auto* controller = GameController::Instance()) controller->ConsumeInitialConnection();
        } catch (...) {
            LogException();
            SplashScreen::HideSplash();  // the player may be able to use the rest of the scene
        }
    };
    if (auto* scene = CurrentScene::Get())
        scene->BaseScene().StartTravelCompleteTasks({*this, onSetUp});
    else
        *isSetUp = true;
    const std::function<bool()> isReady = [isSetUp] { return *isSetUp || Traveler::State().isInterrupted; };
    co_await engine::Until(isReady);
    if (!Traveler::State().isInterrupted) co_await Arrive();
}

engine::Task<> TravelWorker::Arrive() {
    SceneTravel::Complete(from_, config_.SceneName);
    Prefs::Save();
    Log("Level outro");
    co_await traveler_.cover_->PerformOutro();
    SceneTravel::OutroComplete(from_, config_.SceneName);
    IOC::ActiveContainer::Resolve<IAppEventService>()->NotifyOnTravelCompleted(from_, config_.SceneName);
    config_.OnFinished();
}

// Content

engine::Task<> TravelWorker::LoadLoadingBundles() {
    if (SplashScreen::IsSplashVisible()) co_return;  // the loading screen isn't seen at all
    if (!std::exchange(isLoadingBundlePending_, false) || traveler_.loadingBundle_.empty()) co_return;
    const auto bundles = ITravelContent::Current().BundlesOf(traveler_.loadingBundle_);
    if (bundles.empty()) co_return;
    const bool isThere = co_await LoadBundles(bundles);
    if (!isThere) co_return GiveUp();
    if (Traveler::State().isInterrupted || !ITravelPopup::Current().LoadTemplates()) co_return;
    co_await engine::Delay(DecorationSeconds);
}

engine::Task<bool> TravelWorker::LoadBundles(ITravelContent::Names bundles) {
    if (bundles.empty()) Log("No Bundles to load");
    const int firstStep = traveler_.progress_.CurrentStep();
    while (!bundles.empty() && !Traveler::State().isInterrupted) {
        Log("Loading bundles");
        co_await UntilUnblocked();
        ITravelContent::Progress progress{engine::Delegate<void(float)>::Of<&TravelWorker::OnProgress>(this),
                                          engine::Delegate<void()>::Of<&TravelWorker::OnBundle>(this)};
        const auto load = ITravelContent::Current().LoadBundles(bundles, progress);
        const std::function<bool()> isLoaded = [load] { return load.IsDone(); };
        const bool isAwaited = co_await UntilLoaded(isLoaded);
        if (!isAwaited) co_return false;
        const std::string error = co_await load;
        if (error.empty()) break;
        const bool again = co_await AskToRetry(error);
        if (!again) co_return false;
        traveler_.progress_.ReturnTo(firstStep);
    }
    co_return true;
}

void TravelWorker::OnProgress(float fraction) {
    if (std::exchange(fraction_, fraction) != fraction) lastProgress_ = engine::GameSeconds();
    traveler_.SetProgress(fraction);
}

void TravelWorker::OnBundle() {
    lastProgress_ = engine::GameSeconds();
    traveler_.NextDownload();
}

engine::Task<bool> TravelWorker::UntilLoaded(std::function<bool()> isLoaded) {
    struct Answer : virtual engine::Tracked {
        std::optional<int> button;
    };
    while (true) {
        lastProgress_ = engine::GameSeconds();
        co_await engine::Until([&] { return isLoaded() || engine::GameSeconds() > lastProgress_ + Patience; });
        if (isLoaded()) co_return true;
        Answer answer;  // the question goes away with it
        const ILocales& texts = ILocales::Current();
        IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(
            texts.Get("PopupError.GenericTitle"), texts.Get("connection.waiting.settings"),
            {texts.Get("connection.waiting.button"), texts.Get("Generic.Cancel")},
            {answer, [&answer](int button) { answer.button = button; }});
        co_await engine::Until([&] { return isLoaded() || answer.button; });
        if (!isLoaded() && answer.button != 0) co_return false;
    }
}

/// What is served this way isn't downloaded as a bundle as well.
engine::Task<bool> TravelWorker::LoadResources() {
    while (!config_.Resources.empty() && !Traveler::State().isInterrupted) {
        std::string error;
        try {
            traveler_.loadedLocations_ = co_await ITravelContent::Current().LoadResources(config_.Resources);
        } catch (const std::exception& e) {
            error = e.what();
        }
        if (error.empty()) break;
        const bool again = co_await AskToRetry(error);
        if (!again) co_return false;
    }
    for (const auto& found : traveler_.loadedLocations_)
        for (const std::string& key : found->PrimaryKeys())
            std::erase_if(bundles_, [&](const std::string& bundle) {
                return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(bundle, key);
            });
    co_return true;
}

engine::Task<bool> TravelWorker::AskToRetry(std::string error) {
    const bool again = co_await traveler_.ShowDownloadError(error);
    co_return again;
}

void TravelWorker::GiveUp() {
    if (!traveler_.IsLastTravel()) return;  // the player is wanted elsewhere by now
    Traveler::Interrrupt(false);
    Traveler::OnTravelFinished().AddListener<&Traveler::LeaveServer>(&traveler_);
}

bool TravelWorker::IsInterrupted(const char* unlessDoing) const {
    if (Traveler::State().isInterrupted)
        KWLog::W(CommonLogCategories::Traveler)("[{0}] [INTERRUPTED] {1}", config_.SceneName, unlessDoing);
    return Traveler::State().isInterrupted;
}

void TravelWorker::LogException() const {
    KWLog::F(CommonLogCategories::Traveler, std::current_exception())("[{0}] Scene travel finished with errors",
                                                                      config_.SceneName);
}

void TravelWorker::Log(const std::string& message) const {
    KWLog::L(CommonLogCategories::Traveler)("[{0}] {1}", config_.SceneName, message);
}

}  // namespace KestrowLib
