#include "client/servers/settings/prefs_keeper.h"

#include "client/servers/settings/prefs.h"

namespace KestrowLib {

void PrefsKeeper::OnPause(bool paused) {
    if (paused) Prefs::Save();
}

}  // namespace KestrowLib
