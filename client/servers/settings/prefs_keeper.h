#pragma once

#include "client/base/core/behaviour/persistent_singleton.h"

namespace KestrowLib {

/// Saves the preferences as the game goes to the background: the system may end it there.
class PrefsKeeper : public PersistentSingleton<PrefsKeeper, ReuseSceneObject> {
protected:
    void OnPause(bool paused) override;
};

}  // namespace KestrowLib
