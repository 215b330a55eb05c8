#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Covers the screen while the player has to wait. It goes with the last one who waits, and with the end of a travel:
/// nobody is kept from a new screen by what was awaited on the former.
class ILoadingPopup : public Neighbour<ILoadingPopup> {
public:
    /// For what, in the player's words; empty: something is being loaded. Calls back when it covers the screen.
    virtual void ShowLoadingPopup(const std::string& /*waiter*/, const std::string& /*reason*/,
                                  engine::Delegate<void()> onShown = {}) {
        onShown();
    }
    void ShowLoadingPopup(const std::string& waiter) { ShowLoadingPopup(waiter, {}); }
    /// This one doesn't wait any more.
    virtual void HideLoadingPopup(const std::string& /*waiter*/) {}
    /// Whoever waits: the player is needed first.
    virtual void HideLoadingPopup() {}
    virtual bool IsLoadingShown() const { return false; }
};

}  // namespace KestrowLib
