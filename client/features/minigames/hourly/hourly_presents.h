#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "client/base/core/events/app_events.h"
#include "client/base/core/react/event.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Knows when the shop's presents can be taken, and tells so on the way there. From the login on it asks the backend
/// whenever one should be there again, and when one was taken.
class HourlyPresents : public virtual engine::Tracked {
public:
    static HourlyPresents& Current();
    /// With the program.
    void Start();

    bool AreCoinsThere() const { return presents_[0].canBeTaken; }
    bool AreCreditsThere() const { return presents_[1].canBeTaken; }
    Kestrow::SDK::React::Event<> OnChanged;

private:
    struct Present {
        std::string uid;  ///< of the minigame that gives it; empty where the server's settings name none
        bool canBeTaken = false;
    };

    /// What is missing is asked for by itself then.
    void OnLogin(const Events::AppLoginEvent&) {
        if (!again_.IsMissing()) AskOnceThere();
    }
    void OnLogout(const Events::AppLogoutEvent&) { Forget(); }
    void OnTaken(const Events::TouchStoreHourlyEvent&) { Refresh(); }
    engine::Task<> AskOnceThere();
    void Forget();
    void Refresh();
    engine::Task<> Follow(std::size_t index);
    void Tell();

    std::array<Present, 2> presents_;  ///< of coins, of credits
    int questions_ = 0;                ///< only the answers to the last one count
    /// Settled only by a logout, as two are asked for at once: a question too many after a broken line does no harm.
    AskAgain again_{engine::Delegate<void()>::Of<&HourlyPresents::Refresh>(this)};
};

}  // namespace KestrowLib
