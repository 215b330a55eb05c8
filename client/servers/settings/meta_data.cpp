#include "client/servers/settings/meta_data.h"

#include "client/servers/settings/prefs.h"

namespace KestrowLib {

void MetaData::LoadFromPrefs() {
    const bool hasOwn = Prefs::HasKey(PrefsKey());
    Deserialize(Prefs::Get(hasOwn ? PrefsKey() : ISettingsGroup::PrefsKey(), engine::Table()));
}

}  // namespace KestrowLib
