#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "client/base/core/react/event.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// The controller of the running app, as far as the shared libraries need it.
class IGameController : public Neighbour<IGameController> {
public:
    // What the administrator's tools show of the global properties.
    std::string ServerSettingsLastUsedUrl;
    engine::Table ServerSettingsLastReceivedProperties;

    /// The logic of the scene that is on, an IScene; none while there is no scene.
    virtual engine::Tracked* GetCurrentScene() const { return nullptr; }
    /// A report on the game and the device, of several lines.
    virtual std::string GetDeviceInfo() const { return {}; }
    /// The next popups and animations that tell the player of a gain stay away, once.
    virtual void MuteNotifications() {}
    /// Somebody holds a MutedNotifications.
    virtual bool AreNotificationsHeld() const { return false; }
    /// Nobody does any more.
    Kestrow::SDK::React::Event<> OnNotificationsReleased;
    /// The game server may be out of reach: find out, and connect again.
    virtual void HintConnectionLost() {}
    virtual void OnReceivedLobbyPong(int /*games*/, int /*players*/, int /*gifts*/) {}
};

}  // namespace KestrowLib
