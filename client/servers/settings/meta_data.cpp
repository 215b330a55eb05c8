/*
 * Loads a bucket's metadata, falling back to the key without a bucket, and describes the stored
 * fields of the server's and the user's kind.
 */
#include "client/servers/settings/meta_data.h"

#include "client/servers/settings/prefs.h"

namespace KestrowLib {

void MetaData::LoadFromPrefs() {
    // Asking for the key, not for its content, lets a bucket's own copy win even when that is an
    // empty table.
    const bool hasOwn = Prefs::HasKey(PrefsKey());
    Deserialize(Prefs::Get(hasOwn ? PrefsKey() : ISettingsGroup::PrefsKey(), engine::Table()));
}

void ServerSettingsMetaData::Describe(ClassBuilder<ServerSettingsMetaData>& type) {
    type.With(NameAttribute("metadata"))
        .With(SettingAttribute())
        .Field("checksum", &ServerSettingsMetaData::checksum_)
        .Field("version", &ServerSettingsMetaData::version_, HashableField(-1).Named("Version"))
        .Field("build", &ServerSettingsMetaData::build_);
}

void UserSettingsMetaData::Describe(ClassBuilder<UserSettingsMetaData>& type) {
    type.With(NameAttribute("metadata"))
        .With(SettingAttribute(true))
        .Field("nounce", &UserSettingsMetaData::nounce_, HashableField(0).Named("Nounce"));
}

}  // namespace KestrowLib
