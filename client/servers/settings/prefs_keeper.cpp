#include "client/servers/settings/prefs_keeper.h"

#include "client/servers/settings/prefs.h"

namespace KestrowLib {

void PrefsKeeper::OnPause(bool paused) {
    if (paused) Prefs::Save();
}

void PrefsKeeper::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    if (!prevScene.empty()) Prefs::Save();  // the first picture doesn't wait for the disk
}

}  // namespace KestrowLib
