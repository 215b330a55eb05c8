/*
 * Passes each stage of a travel on to its listeners, at once and without keeping any state. Start,
 * Transition and Complete go through Announce, which serves the stage's own event and then the
 * global event manager; the other three go straight to the manager. Nothing here checks the order
 * of the stages, so the caller has to keep it.
 */
#include "client/base/core/neighbours/scene_travel.h"

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"

namespace KestrowLib {
namespace {

template <class GlobalEvent>
void Announce(const SceneTravel::Event& event, const std::string& from, const std::string& to) {
    // InvokeSafe logs what a listener throws, so a failing one can't keep the global event from
    // being triggered.
    event.InvokeSafe(from, to);
    Events::GlobalEventManager::TriggerEvent(GlobalEvent(from, to));
}

}  // namespace

void SceneTravel::Start(const std::string& from, const std::string& to) {
    Announce<Events::AppLifeCycleTravelStartedEvent>(OnTravelStart, from, to);
}

void SceneTravel::Transition(const std::string& from, const std::string& to) {
    Announce<Events::AppLifeCycleTravelTransitionEvent>(OnTravelTransition, from, to);
}

void SceneTravel::Complete(const std::string& from, const std::string& to) {
    Announce<Events::AppLifeCycleTravelCompletedEvent>(OnTravelComplete, from, to);
}

void SceneTravel::PreLoadScene(const std::string& from, const std::string& to) {
    Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelPreLoadSceneEvent(from, to));
}

void SceneTravel::NewSceneLoaded(const std::string& from, const std::string& to) {
    Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelNewSceneLoadedEvent(from, to));
}

void SceneTravel::OutroComplete(const std::string& from, const std::string& to) {
    Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelOutroCompletedEvent(from, to));
}

}  // namespace KestrowLib
