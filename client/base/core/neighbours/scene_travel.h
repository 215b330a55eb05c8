#pragma once

#include <string>

#include "client/base/core/react/event.h"

namespace KestrowLib {

/// The stages of a travel from one scene to another, with the names of the scene left and the one entered. Whoever
/// carries it out announces each: to the listeners here, then to those of the global event manager.
struct SceneTravel {
    using Event = Kestrow::SDK::React::Event<const std::string&, const std::string&>;
    static inline Event OnTravelStart, OnTravelTransition, OnTravelComplete;

    // In this order. Those without an event here are told only to the global event manager.

    static void Start(const std::string& from, const std::string& to);
    /// The old scene is covered, and about to go.
    static void PreLoadScene(const std::string& from, const std::string& to);
    /// The old scene is gone.
    static void Transition(const std::string& from, const std::string& to);
    /// The new scene is there, and sets itself up.
    static void NewSceneLoaded(const std::string& from, const std::string& to);
    /// The new scene is ready for the player.
    static void Complete(const std::string& from, const std::string& to);
    /// The player sees it.
    static void OutroComplete(const std::string& from, const std::string& to);
};

}  // namespace KestrowLib
