/*
 * Gathers what happens in the game and passes it to each analytics provider in the order in which
 * they were added. Providers are created once the server's properties arrive, and events before
 * that reach nobody and aren't kept. Travels, popups and the back key come in through event
 * listeners, are turned into builders and take the same path as reports from buttons:
 * RegisterUIEvent, then Build, which may refuse them, then Tell. The touch service at the end
 * feeds that path from outside, through IUIAnalytics.
 */
#include "client/features/online/analytics/kestrow_analytics.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/util/text/string_utils.h"
#include "client/features/online/providers/attribution_provider.h"
#include "client/features/online/providers/player_analytics_provider.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/server/analytics_server_settings.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Analytics {
namespace {

constexpr const char* DESTROYED_SCENE_NAME = "destroyed_scene";
constexpr std::size_t MAX_URL_LENGTH = 512;

}  // namespace

void KestrowAnalytics::Describe(engine::ClassBuilder<KestrowAnalytics>& type) {
    type.Inject(&KestrowAnalytics::scenes_);
}

void KestrowAnalytics::OnAwake() {
    PersistentSingleton::OnAwake();
    // Comes before the listeners, so the object is already set as current when the first event
    // reaches it.
    SetCurrent(this);
    AddEventListener<&KestrowAnalytics::OnTravelStarted>(this);
    AddEventListener<&KestrowAnalytics::OnTravelCompleted>(this);
    AddEventListener<&KestrowAnalytics::OnBackButton>(this);
    AddEventListener<&KestrowAnalytics::OnPopupOpened>(this);
    AddEventListener<&KestrowAnalytics::OnPopupClosed>(this);
}

void KestrowAnalytics::OnReceivedGlobalProperties() {
    // Switched off in the build's own settings, analytics stay off whatever the server wants.
    if (!KestrowLib::Settings::AnalyticsSettings::Current().EnableAnalytics) return;
    const auto& wanted = Settings::AnalyticsServerSettings::Current().Providers;
    const auto start = [this](const auto& provider) {
        // Init comes before Add, so a provider hears no event before it is initialized, and one
        // whose Init throws is never added.
        provider->Init();
        Add(provider);
    };
    if (wanted.PlayerAnalytics.Enabled) start(std::make_shared<PlayerAnalytics::PlayerAnalyticsProvider>());
    if (wanted.Attribution.Enabled) start(std::make_shared<Attribution::AttributionProvider>());
}

// Calls the handler `hear` on each provider in turn. The Register methods differ only in the
// handler and the event type that they pass here.
template <class Event>
void KestrowAnalytics::Tell(void (IAnalyticProvider::*hear)(const Event&), const Event& event) {
    // Works on a copy: a provider that adds another while it hears an event would otherwise
    // invalidate the loop's iterators. The new one hears from the next event on, and the copied
    // pointers keep the present ones alive until the loop ends.
    const auto providers = providers_;
    for (const auto& provider : providers) {
        try {
            (provider.get()->*hear)(event);
        } catch (...) {
            // Caught inside the loop, so the providers after the failed one still get their turn.
            Extensions::LogFailedCallback();
        }
    }
}

void KestrowAnalytics::RegisterEvent(const AnalyticsEvent& event) { Tell(&IAnalyticProvider::RegisterEvent, event); }
void KestrowAnalytics::RegisterAdEvent(const AdAnalyticsEvent& event) {
    Tell(&IAnalyticProvider::RegisterAdEvent, event);
}
void KestrowAnalytics::RegisterSpecialOfferEvent(const SpecialOfferEvent& event) {
    Tell(&IAnalyticProvider::RegisterSpecialOfferEvent, event);
}
void KestrowAnalytics::RegisterDebugEvent(const DebugEvent& event) {
    Tell(&IAnalyticProvider::RegisterDebugEvent, event);
}

void KestrowAnalytics::RegisterUIEvent(const UIAnalyticsEventBuilder& builder) {
    // Spares the look into the settings and the shortening of the location while nobody listens.
    if (providers_.empty()) return;
    if (const auto event = Build(builder)) Tell(&IAnalyticProvider::RegisterUIEvent, *event);
}

void KestrowAnalytics::RegisterDeepLinkEvent(const std::string& url, const std::string& resolvedUrl) {
    // Cut before anything else, so that the two tests below judge the same texts that are sent.
    const std::string original(engine::CutToUtf16Length(url, MAX_URL_LENGTH)),
        resolved(engine::CutToUtf16Length(resolvedUrl, MAX_URL_LENGTH));
    RegisterEvent({"deepLinkProcessed",
                   {{"originalUrl", original},
                    {"resolvedUrl", resolved},
                    {"isShort", KestrowLib::StringUtils::IsShortUrl(original)},
                    {"areEqual", original == resolved}}});
}

// What it hears of by itself

void KestrowAnalytics::OnTravelStarted(const KestrowLib::Events::AppLifeCycleTravelStartedEvent&) {
    // A travel gives two events: HIDE when it starts, then SHOW when it is completed.
    RegisterSceneEvent(UIAction::HIDE, UIType::SCENE);
}
void KestrowAnalytics::OnTravelCompleted(const KestrowLib::Events::AppLifeCycleTravelCompletedEvent&) {
    RegisterSceneEvent(UIAction::SHOW, UIType::SCENE);
}
void KestrowAnalytics::OnBackButton(const KestrowLib::Events::AppLifeCycleBackButtonEvent&) {
    // Told as a button, yet the widget name is set as for a scene, since the key has no widget of
    // its own.
    RegisterSceneEvent(UIAction::BACK_BUTTON, UIType::BUTTON);
}

void KestrowAnalytics::RegisterSceneEvent(UIAction action, UIType type) {
    UIAnalyticsEventBuilder event(action, type);
    // Set before the scene is asked, so the event has a widget name even when there is no current
    // scene.
    event.SetWidgetName(DESTROYED_SCENE_NAME);
    if (const auto* scene = scenes_->GetCurrentScene()) scene->AddEventSceneNameParameter(event);
    RegisterUIEvent(event);
}

void KestrowAnalytics::OnPopup(const KestrowLib::PopupEvent& event, UIAction action) {
    const KestrowLib::Popup* popup = event.Popup;
    // Popups can opt out; neither their opening nor their closing is told then.
    if (!popup->SendsUIEvents()) return;
    UIAnalyticsEventBuilder told(action, UIType::POPUP);
    told.SetUILocation(popup->Path()).SetWidgetName(popup->Object().Name());
    // A dynamic_cast of null gives null, so the time is left out both when there is no scene and
    // when it is of another kind. The event goes out all the same.
    if (const auto* scene = dynamic_cast<KestrowLib::SpriteScene*>(scenes_->GetCurrentScene()))
        scene->AddEventSceneTimeParameter(told);
    RegisterUIEvent(told);
}

// Taps

void TouchAnalyticsEventsService::Describe(engine::ClassBuilder<TouchAnalyticsEventsService>& type) {
    type.Inject(&TouchAnalyticsEventsService::scenes_);
}

void TouchAnalyticsEventsService::SendTouchAnaliticsEvent(const std::string& path, const std::string& name,
                                                          const std::string& data) {
    UIAnalyticsEventBuilder event(UIAction::CLICK, UIType::BUTTON);
    // The path goes in whole; Build tests it against the settings and shortens it later.
    event.SetWidgetName(name).SetUILocation(path).SetObjectDesc(data);
    if (const auto* scene = scenes_->GetCurrentScene()) scene->AddEventSceneTimeParameter(event);
    // Goes to whatever is current behind the interface, so this service doesn't depend on the
    // KestrowAnalytics singleton.
    KestrowLib::IUIAnalytics::Current().RegisterUIEvent(event);
}

}  // namespace Kestrow::SDK::Analytics
