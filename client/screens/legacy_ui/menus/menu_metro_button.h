#pragma once

#include <string>

#include "client/screens/legacy_ui/menus/badge.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Opens the options menu, and stays in front of it to close it again. Its badge counts the people who want to be
/// friends.
class MenuMetroButton : public Button {
public:
    static void Describe(engine::ClassBuilder<MenuMetroButton>& type);

    /// Opens the menu for any button, which then lies above it, or closes it.
    static void ToggleMenu(Button& button);

protected:
    void OnStart() override;
    /// Behind the button.
    void SetParticle() override;

private:
    static void KeepInFront(Button& button, Popup& menu);
    int UpdateNotificationCount();

    Badge badge_;
};

}  // namespace KestrowLib
