#include "client/shell/scenes/i_scene.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"
#include "engine/input/input.h"

namespace KestrowLib::Core::ScenesLogic {

std::string IScene::GetSceneName() const {
    const std::string& own = const_cast<IScene*>(this)->BaseScene().SceneName;
    if (!own.empty()) return engine::Culture::Invariant().ToLower(own);
    for (const engine::EnumValue& type : EnumNames(static_cast<Kestrow::SDK::Scenes::SceneType*>(nullptr)))
        if (type.number == std::int64_t(GetSceneType())) return engine::Culture::Invariant().ToLower(type.name);
    return {};
}

// Travels

std::vector<engine::Routine> IScene::GetTravelCompleteTasks() {
    std::vector<engine::Routine> tasks;
    tasks.push_back(BaseScene::WaitForThemeManager());
    return tasks;
}

void IScene::TravelTransitionFinished() {
    GameController* controller = GameController::Instance();
    PlayWelcome(controller && controller->IsInitialConnection());
    BaseScene().CheckForBackgroundMusic();
}

void IScene::FinishTravelToScene(const std::string& sceneName, const std::string& loadingMessageKey,
                                 const engine::ValueList& messageArgs) {
    Traveler::TravelToScene(TravelConfig::Default(sceneName).SetMessage(loadingMessageKey, messageArgs));
}

void IScene::ShoutBackgroundMusic() {
    IShouter& shouter = IShouter::Current();
    shouter.EnableMusic(true);
    const auto* const scene =
        Settings::SceneSettings::Current().GetSceneSettings(engine::Application::Current().Scenes().Active().Name());
    const bool hasOwn = scene && !scene->BackgroundMusic.empty();
    if (hasOwn && shouter.ShoutMusicFile(scene->BackgroundMusic, scene->DefaultBackgroundVolume)) return;
    const auto key = IsGame()                ? CommonShouterKeys::BackgroundMusicGame
                     : BaseScene().IsEntry() ? CommonShouterKeys::BackgroundMusicEntry
                                             : CommonShouterKeys::BackgroundMusic;
    if (shouter.ShoutMusic(key)) return;
    const auto& game = Settings::BaseGameSettings::Current();
    shouter.ShoutMusicFile(IsGame() ? game.GameBackgroundMusicPath : game.BackgroundMusicPath);
}

void IScene::CheckForBackButton() {
    using Kestrow::SDK::Profiling::ScriptProfiler;
    const auto stat = ScriptProfiler::Scope<Kestrow::SDK::Profiling::BaseScene::CheckForBackButtonStat>();
    if (engine::Application::Current().Get<engine::Input>().WentBack())
        Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleBackButtonEvent());
}

// What the game server sends

void IScene::OnReceivedRoomJoin(const ServerCommand& command) {
    const auto room = command.Room();
    if (!room) throw engine::EngineException("The game server let the player join something that is no room");
    IOC::ActiveContainer::Resolve<IOnlineSystemAnalytics>()->LogEvent(room->isGame ? "on_room_join" : "on_lobby_join",
                                                                      {{"room", room->name}});
    room->isGame ? OnRoomJoin() : OnLobbyJoin();
}

void IScene::OnRoomJoinError(const ServerCommand&) {
    if (Traveler* const traveler = Traveler::Instance()) traveler->ReleaseScreen();
}

void IScene::OnReceivedError(const ServerCommand& command) { OnRoomJoinError(command); }

void IScene::OnRoomVariablesUpdate(const ServerCommand& command) {
    if (!command.Room()) return;
    const engine::GameServerObject changes = command.ClientEvent()->changes;
    for (const auto& [name, variable] : changes) OnRoomChangedVariable(variable, name);
}

bool IScene::OnReceivedDeleteCurrency(const std::string& reason, std::int64_t amount) {
    const auto handlers = OnReceivedDeleteCurrencyCallback;
    return std::any_of(handlers.begin(), handlers.end(), [&](const auto& handler) { return handler(reason, amount); });
}

void IScene::OnReceivedLevelUp(const ServerCommand& command) { OpenPopupLevelUp(command.Params()); }

void IScene::OnReceivedLobbyUserVariables(const ServerCommand&) {
    ILobbyClient::Current().RequestDeepLinkPromo();
    ILobbyClient::Current().PutDeepLinkFriendLink();
}

/// Only tables want to know it.
void IScene::OnReceivedPlayerStatus(const ServerCommand&) {}

void IScene::OnPlayNowRequest() {
    if (!ILobbyClient::Current().OffersChoiceOfRooms()) ILobbyClient::Current().RequestPlayNow();
}

void IScene::RefreshStore(const engine::GameServerObject& params) {
    const auto packs = ServerObjectUtils::GetArray(params, "cp", {});
    if (packs.IsEmpty()) return;
    const auto refresh = [params] { IPurchases::Current().RefreshStore(params); };
    IPurchases::Current().RegisterProducts(packs, engine::Delegate<void()>::Free(refresh));
}

// Wheels, tournaments

void IScene::OpenVipRoulette(const std::string& itemId) { BaseScene().OpenVipRoulette(itemId); }
void IScene::OpenAdRouletteByItem(const std::string& itemId, const std::string& benefitId) {
    BaseScene().OpenAdRouletteByItem(itemId, benefitId);
}
void IScene::OpenAdRouletteByConfig(const engine::Table& config, const engine::Table& equipmentSummary) {
    BaseScene().OpenAdRouletteByConfig(config, equipmentSummary);
}

engine::Task<> IScene::RequestTournamentNext() {
    const auto answer = co_await IGameServerClient::Current().Ask("tournament.next");
    const bool hasNext = answer.Success() && answer.Result->Params().ContainsKey("tournament");
    if (!hasNext || !ShowTournament(answer.Result->Params()))
        Kestrow::SDK::Diagnostics::CoreLogger::Core().Info()(
            "RequestTournamentNext arrived but no tournament available or popup already open.");
}

// The screen

bool IScene::IsAnyPopupWebviewOpen() const {
    constexpr const char* pages[] = {"PopupCampaign", "PopupWebview", "PopupCampaignWebview", "PopupStoreWebview",
                                     "PopupBoacompraWebview"};
    return std::any_of(std::begin(pages), std::end(pages),
                       [](const char* page) { return IPopups::Current().IsOpen(page); });
}

bool IScene::HandleTheme(MultiGate& gate) { return BaseScene().ShouldHandleTheme(gate); }

namespace {
[[noreturn]] void ThrowNotImplemented(const char* operation) {
    throw engine::EngineException(std::string(operation) + " is not implemented: only older scenes have widgets");
}
}  // namespace

bool IScene::OnBackButtonPressed() { ThrowNotImplemented("OnBackButtonPressed"); }
engine::Component* IScene::GetChildWidget(const std::string&) { ThrowNotImplemented("GetChildWidget"); }
engine::Component* IScene::GetChildLabel(const std::string&) { ThrowNotImplemented("GetChildLabel"); }

// Analytics

UITime IScene::PhaseOfGame() const {
    return IsLobby() ? UITime::LOBBY : IsGame() ? UITime::GAME_PLAYING : UITime::NONE;
}

void IScene::AddEventSceneTimeParameter(UIAnalyticsEventBuilder& event) const {
    if (const UITime time = PhaseOfGame(); time != UITime::NONE) event.SetUITime(time);
}

void IScene::AddEventSceneNameParameter(UIAnalyticsEventBuilder& event) const {
    using Kestrow::SDK::Scenes::SceneType;
    UITime time = PhaseOfGame();
    if (Includes(GetSceneType(), SceneType::Login)) time = UITime::LOGIN;
    if (Includes(GetSceneType(), SceneType::Entry)) time = UITime::ENTRY;  // it counts as a login, too
    event.SetWidgetName(Extensions::MiscExt::Name(time, false, true));
}

}  // namespace KestrowLib::Core::ScenesLogic
