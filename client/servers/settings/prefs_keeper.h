#pragma once

#include "client/base/core/behaviour/persistent_singleton.h"

namespace KestrowLib {

/// Saves the preferences whenever the system may end the game: as it goes to the background, and after each travel.
class PrefsKeeper : public PersistentSingleton<PrefsKeeper, ReuseSceneObject> {
protected:
    void OnPause(bool paused) override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;
};

}  // namespace KestrowLib
