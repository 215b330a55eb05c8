#pragma once

#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// A popup that comes up from below the screen, and leaves the same way.
class SlidingPopup : public Popup {
protected:
    NodeActionPtr GetIntoTween() override;
    NodeActionPtr GetOutroTween() override;

private:
    /// Where nothing of it is seen.
    engine::Vec2 Below() const;
};

}  // namespace KestrowLib
