#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/serialization/hashable.h"
#include "engine/tasks/task.h"

// What the backend offers to play: tables of some sizes, and for each size rooms, which differ in their stakes. (The
// modes of the game client are others, see KestrowLib::GameMode, and so are the rules, see GameFramework::GameMode.)

namespace TandrelRudivirod::Application::ServerRequests::RESTApi {

namespace Modes {

struct Mode : Kestrow::SDK::Serialization::Record<Mode> {
    std::string ModeName;  ///< "TWO", "FOUR" or "PAIRS"
    std::int32_t PlayerAmount = -1;
    bool Pairs = false;

    static void Describe(ClassBuilder<Mode>& type);
};

struct ModesRequests {
    static constexpr const char* MODES_REQUEST = "/game/modes";
    /// {"modes": [Mode]}, in the order in which they are shown. The screen is covered meanwhile if the player waits.
    static engine::Task<engine::Table> GetModes(bool isAwaited = true, engine::Table parameters = {});
};

}  // namespace Modes

namespace Rooms {

/// The little pictures that are stuck on a room; an empty path is none.
struct LabelSlots : Kestrow::SDK::Serialization::Record<LabelSlots> {
    std::string LabelSlot01, LabelSlot02, LabelSlot03, LabelSlot04;

    static void Describe(ClassBuilder<LabelSlots>& type);
};

struct Room : Kestrow::SDK::Serialization::Record<Room> {
    enum class GameMode { TWO, FOUR, PAIRS, UNKNOWN };

    std::string UniqueId;
    std::string Token;  ///< whoever wants to play here has to show it
    std::string SpecialEvent;
    LabelSlots CommonGraphicResources;
    std::int64_t Price = 0;  ///< the stake, in coins
    bool Locked = false;     ///< not for this player yet
    std::int64_t Level = 0;  ///< from which on it is open; 0 when the backend doesn't say

    /// The picture with the room's name, on the content server.
    std::string GraphicResources() const;
    GameMode Mode() const;

    static void Describe(ClassBuilder<Room>& type);

private:
    std::string graphicResourcesUrl_, mode_;
};

struct RoomsRequests {
    static constexpr const char* ROOMS_REQUEST = "/rooms/validate-user-access";
    /// {"rooms": [Room]}, of all modes, in the order in which they are shown. A rookie is still learning the game.
    static engine::Task<engine::Table> GetRooms(bool rookie, engine::Table parameters = {});
};

}  // namespace Rooms
}  // namespace TandrelRudivirod::Application::ServerRequests::RESTApi
