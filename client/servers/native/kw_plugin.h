#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/servers/native/native_plugin.h"

namespace KestrowPlugin {

/// Speaks with the plug-in that runs beside the game on the device, see NativePort. What it tells comes back to the
/// object "KWPlugin" and goes to whoever it is for, see INativePlugin.
class KWPlugin : public Kestrow::SDK::Behaviour::ActorSingleton<KWPlugin> {
public:
    // Questions that need no object.

    /// Language and region, as the device names them.
    static std::string GetDeviceLocale();
    static std::string GetNativeVersion();
    static bool CheckPlayServices();
    static void KeepScreenAlwaysOn();
    /// The data of the notification by which the player came into the game, as JSON; empty without one. Each is handed
    /// out once.
    static std::string GetPendingPush();
    /// The folder of this game for what outlives its other data.
    static std::string GetSdCardPath(const std::string& gameName);

    static std::string TAG();

    /// JSON of a NativeMessage.
    void OnDataReceive(const std::string& json);

protected:
    void OnAwake() override;
    void OnPauseChanged(bool paused) override;
    void OnFocusChanged(bool focused) override;
    void OnDie() override;

private:
    std::map<std::string, std::shared_ptr<INativePlugin>> plugins_;
};

}  // namespace KestrowPlugin
