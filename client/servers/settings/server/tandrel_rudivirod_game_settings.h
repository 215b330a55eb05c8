#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace TandrelRudivirod::Domain {

using Kestrow::SDK::Serialization::Record;
using KestrowLib::BaseSettingsChangedEvent;
using KestrowLib::SettingsGroup;

/// How pets of one kind are shown.
struct PetArchetypeHash : Record<PetArchetypeHash> {
    std::string UId;
    std::string Name;
    std::string IconPath;    ///< of a remote picture
    std::string FrameColor;  ///< "#RRGGBB"

    static void Describe(ClassBuilder<PetArchetypeHash>& type);
};

struct SoundHash : Record<SoundHash> {
    std::string UId;
    bool Enabled = true;

    static void Describe(ClassBuilder<SoundHash>& type);
};

struct SettingsButtonHash : Record<SettingsButtonHash> {
    std::string UId;
    bool Enabled = false;

    static void Describe(ClassBuilder<SettingsButtonHash>& type);
};

struct TandrelRudivirodGameSettingsChangedEvent : BaseSettingsChangedEvent<class TandrelRudivirodGameSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class TandrelRudivirodGameSettings
    : public SettingsGroup<TandrelRudivirodGameSettings, TandrelRudivirodGameSettingsChangedEvent> {
public:
    std::vector<PetArchetypeHash> Archetypes;
    std::int32_t NewbieGamesPlayed = 0;  ///< a player with no more games than this is new
    std::vector<SoundHash> Sounds;
    std::vector<SettingsButtonHash> TopSettings;   ///< buttons of the options screen, in their order
    std::vector<SettingsButtonHash> MainSettings;  ///< those below

    static void Describe(ClassBuilder<TandrelRudivirodGameSettings>& type);
};

}  // namespace TandrelRudivirod::Domain
