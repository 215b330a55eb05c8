#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Covers the screen while the player has to wait.
class ILoadingPopup : public Neighbour<ILoadingPopup> {
public:
    virtual void ShowLoadingPopup() {}
    virtual void HideLoadingPopup() {}
};

}  // namespace KestrowLib
