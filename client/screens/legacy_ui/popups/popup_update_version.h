#pragma once

#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// This version of the game can't be played any more. The player can get the new one or leave; nothing else closes it.
class PopupUpdateVersion : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupUpdateVersion>& type);

    void Init();
};

}  // namespace KestrowLib
