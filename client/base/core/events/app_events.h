#pragma once

#include <string>

#include "client/base/core/events/managed_event.h"

// What travels through the global event manager from everywhere.

namespace KestrowLib::Events {

class AppLifeCycleEvent : public IManagedEvent {};

/// The program ends.
struct AppLifeCycleShutdownEvent : AppLifeCycleEvent {};
struct AppLifeCyclePauseEvent : AppLifeCycleEvent {
    explicit AppLifeCyclePauseEvent(bool pauseState) : PauseState(pauseState) {}
    /// False on the way back.
    const bool PauseState;
};
/// The back key went down.
struct AppLifeCycleBackButtonEvent : AppLifeCycleEvent {};

/// The stages of a travel from one scene to another.
struct AppLifeCycleTravelEvent : AppLifeCycleEvent {
    const std::string OldScene;
    const std::string NewScene;

    explicit AppLifeCycleTravelEvent(std::string oldScene = {}, std::string newScene = {})
        : OldScene(std::move(oldScene)), NewScene(std::move(newScene)) {}
};
struct AppLifeCycleTravelStartedEvent : AppLifeCycleTravelEvent {
    using AppLifeCycleTravelEvent::AppLifeCycleTravelEvent;
};
/// The old scene is hidden, nothing else happened yet.
struct AppLifeCycleTravelPreLoadSceneEvent : AppLifeCycleTravelEvent {
    using AppLifeCycleTravelEvent::AppLifeCycleTravelEvent;
};
/// The old scene is gone.
struct AppLifeCycleTravelTransitionEvent : AppLifeCycleTravelEvent {
    using AppLifeCycleTravelEvent::AppLifeCycleTravelEvent;
};
struct AppLifeCycleTravelNewSceneLoadedEvent : AppLifeCycleTravelEvent {
    using AppLifeCycleTravelEvent::AppLifeCycleTravelEvent;
};
/// The new scene is ready for the player.
struct AppLifeCycleTravelCompletedEvent : AppLifeCycleTravelEvent {
    using AppLifeCycleTravelEvent::AppLifeCycleTravelEvent;
};
struct AppLifeCycleTravelOutroCompletedEvent : AppLifeCycleTravelEvent {
    using AppLifeCycleTravelEvent::AppLifeCycleTravelEvent;
};

struct AppLoginEvent : IManagedEvent {};
struct AppLogoutEvent : IManagedEvent {};
struct TermsOfServiceAcceptedEvent : IManagedEvent {};

struct FrontendErrorEvent : IManagedEvent {
    FrontendErrorEvent(std::string message, int code) : Message(std::move(message)), Code(code) {}
    const std::string Message;
    const int Code;
};

/// The shop has a present of coins that comes again.
struct EnableStoreHourlyCoinsEvent : IManagedEvent {};
/// A present of the shop was taken, or tried to.
struct TouchStoreHourlyEvent : IManagedEvent {};
/// The keyboard on the screen has come or gone.
struct KeyboardVisibilityChange : IManagedEvent {};

}  // namespace KestrowLib::Events
