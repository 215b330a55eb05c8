#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Covers the screen while the player has to wait.
class ILoadingPopup : public Neighbour<ILoadingPopup> {
public:
    /// For what, in the player's words; empty: something is being loaded.
    virtual void ShowLoadingPopup(const std::string& /*reason*/) {}
    void ShowLoadingPopup() { ShowLoadingPopup({}); }
    virtual void HideLoadingPopup() {}
};

}  // namespace KestrowLib
