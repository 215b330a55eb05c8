#include "client/rooms/room_modes.h"

#include <algorithm>

#include "client/settings/prefs.h"

namespace KestrowLib::RoomModes {
namespace {

constexpr char LastModeKey[] = "lastmode";

}  // namespace

std::vector<Mode> All() {
    std::vector<Mode> modes = Settings::GameModesSettings::Current().AvailableModes;
    std::erase_if(modes, [](const Mode& mode) { return !mode.Enabled; });
    if (modes.empty()) modes.emplace_back();
    for (Mode& mode : modes)
        if (mode.AllowedNumPlayers.empty()) mode.AllowedNumPlayers = {2, 4};
    std::ranges::stable_sort(modes, {}, &Mode::Id);
    return modes;
}

int IndexOf(const std::vector<Mode>& modes, std::int32_t id) {
    const auto found = std::ranges::find(modes, id, &Mode::Id);
    return found == modes.end() ? 0 : int(found - modes.begin());
}

int Step(const std::vector<Mode>& modes, int index, int step) {
    const int count = int(modes.size());
    return ((index + step) % count + count) % count;
}

std::int32_t CurrentId() { return Prefs::Get(LastModeKey, std::int32_t(-1)); }
void SetCurrentId(std::int32_t id) { Prefs::Set(LastModeKey, id); }

}  // namespace KestrowLib::RoomModes
