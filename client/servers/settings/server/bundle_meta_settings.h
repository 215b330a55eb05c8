#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct BundleMeta : Record<BundleMeta> {
    std::string GUID;
    std::int32_t Version = 0;

    static void Describe(ClassBuilder<BundleMeta>& type);
};

struct BundleMetaSettingsChangedEvent : BaseSettingsChangedEvent<class BundleMetaSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Versions of the content bundles, as older servers listed them. No definition has it.
class BundleMetaSettings : public SettingsGroup<BundleMetaSettings, BundleMetaSettingsChangedEvent> {
public:
    std::vector<BundleMeta> BundlesRelease, BundlesDevelop;

    static void Describe(ClassBuilder<BundleMetaSettings>& type);
};

}  // namespace KestrowLib::Settings
