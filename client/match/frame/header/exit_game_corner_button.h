#pragma once

#include "client/screens/legacy_ui/menus/corner_menu.h"

namespace KestrowLib {

/// Leaves an older match as the back key does. Hidden from those who learn to play, if the server says so.
class ExitGameCornerButton : public CornerMenuButton {
public:
    static void Describe(engine::ClassBuilder<ExitGameCornerButton>& type);

protected:
    void OnStart() override;
};

}  // namespace KestrowLib
