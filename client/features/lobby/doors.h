#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "client/base/core/react/event.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// The doors to the screens around the matches, by name: what lies behind each says the table in doors.cpp. A door is
/// there as soon as the class of its screen is. What the player sees of it is a PopupDoor.
///   Doors::Current().SetBadge("post", unread);   // also counted by whatever leads there
///   Doors::Current().Open("ranking");
/// A screen that takes more than its name to open has an opener, given once when its folder starts:
///   Doors::Current().SetOpener("ranking", {*this, [this] { RequestRanking(); }});
/// Names that aren't in the table throw.
class Doors : public virtual engine::Tracked {
public:
    /// Where a door leads.
    struct Way {
        std::string_view door;
        std::string_view screen;       ///< its class: a popup or a view opens by itself, all others have an opener
        std::string_view behind = {};  ///< the door that one goes through first
    };

    Doors();
    explicit Doors(std::span<const Way> ways) : ways_(ways) {}
    static Doors& Current();
    std::span<const Way> Ways() const { return ways_; }

    /// The screen behind the door has been built, and isn't closed. A door that leads to others is there as long as one
    /// of those is: with the last of them its own screen can't be reached, either.
    bool IsThere(std::string_view door) const;
    /// False when nothing opens.
    bool Open(std::string_view door);

    /// How much waits for the player: there, and behind the doors that this one leads to.
    int Badge(std::string_view door) const;
    /// A badge of the present player, which nobody else sees.
    void SetBadge(std::string_view door, int count);

    void SetOpener(std::string_view door, engine::Delegate<void()> opener);
    /// Not for this player, or not now.
    void SetClosed(std::string_view door, bool isClosed);

    /// One of them is there, or gone, or has another badge.
    Kestrow::SDK::React::Event<> OnChanged;

private:
    struct State {
        int badge = 0;
        std::int64_t player = 0;  ///< whose badge it is
        bool isClosed = false;
        engine::Delegate<void()> opener;
    };

    const Way& Find(std::string_view door) const;
    const State& Get(std::string_view door) const;
    State& Change(std::string_view door);

    std::span<const Way> ways_;
    std::map<std::string, State, std::less<>> states_;
};

}  // namespace KestrowLib
