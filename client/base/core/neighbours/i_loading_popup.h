#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Covers the screen while the player has to wait.
class ILoadingPopup : public Neighbour<ILoadingPopup> {
public:
    /// For what, in the player's words; empty: something is being loaded. Calls back when it covers the screen.
    virtual void ShowLoadingPopup(const std::string& /*reason*/, engine::Delegate<void()> onShown = {}) { onShown(); }
    void ShowLoadingPopup() { ShowLoadingPopup({}); }
    virtual void HideLoadingPopup() {}
};

}  // namespace KestrowLib
