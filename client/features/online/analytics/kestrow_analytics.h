#pragma once

#include <memory>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/events/app_events.h"
#include "client/features/online/analytics/analytics_events.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/travel/scene_loader_service.h"

namespace Kestrow::SDK::Analytics {

/// Tells the analytics services what the player does. It hears of travels, popups and the back key by itself; buttons
/// and features tell it the rest through IUIAnalytics. Until the server has said which services there are, nobody
/// listens.
class KestrowAnalytics : public KestrowLib::PersistentSingleton<KestrowAnalytics, KestrowLib::HideInHierarchy>,
                         public KestrowLib::IUIAnalytics {
public:
    static void Describe(engine::ClassBuilder<KestrowAnalytics>& type);

    using IUIAnalytics::RegisterUIEvent;
    void RegisterUIEvent(const UIAnalyticsEventBuilder& builder) override;
    void RegisterEvent(const AnalyticsEvent& event);
    void RegisterAdEvent(const AdAnalyticsEvent& event);
    void RegisterSpecialOfferEvent(const SpecialOfferEvent& event);
    void RegisterDebugEvent(const DebugEvent& event);
    /// A link led into the game; `resolvedUrl` is what it stood for.
    void RegisterDeepLinkEvent(const std::string& url, const std::string& resolvedUrl);

    void OnReceivedGlobalProperties() override;
    /// Hears of all events from now on, after those that were added before.
    void Add(std::shared_ptr<IAnalyticProvider> provider) { providers_.push_back(std::move(provider)); }

protected:
    void OnAwake() override;

private:
    /// One that fails keeps the event from nobody else.
    template <class Event>
    void Tell(void (IAnalyticProvider::*hear)(const Event&), const Event& event);

    void OnTravelStarted(const KestrowLib::Events::AppLifeCycleTravelStartedEvent&);
    void OnTravelCompleted(const KestrowLib::Events::AppLifeCycleTravelCompletedEvent&);
    void OnBackButton(const KestrowLib::Events::AppLifeCycleBackButtonEvent&);
    void OnPopupOpened(const KestrowLib::PopupOpenedEvent& event) { OnPopup(event, UIAction::SHOW); }
    void OnPopupClosed(const KestrowLib::PopupClosedEvent& event) { OnPopup(event, UIAction::HIDE); }
    void RegisterSceneEvent(UIAction action, UIType type);
    void OnPopup(const KestrowLib::PopupEvent& event, UIAction action);

    KestrowLib::IOC::ServiceBridge<Scenes::ISceneLoaderService> scenes_;
    std::vector<std::shared_ptr<IAnalyticProvider>> providers_;
};

/// For the buttons of the newer screens.
class TouchAnalyticsEventsService : public UI::ITouchAnalyticsEventsService {
public:
    static void Describe(engine::ClassBuilder<TouchAnalyticsEventsService>& type);
    void SendTouchAnaliticsEvent(const std::string& path, const std::string& name, const std::string& data) override;

private:
    KestrowLib::IOC::ServiceBridge<Scenes::ISceneLoaderService> scenes_;
};

}  // namespace Kestrow::SDK::Analytics
