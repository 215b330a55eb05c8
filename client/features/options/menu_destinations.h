#pragma once

#include "client/screens/legacy_ui/menus/i_menu_destinations.h"

namespace KestrowLib {

/// What the tiles of the options menu lead to, as far as it has been built. The others do nothing.
class MenuDestinations : public IMenuDestinations {
public:
    /// From now on the menu has it.
    static void Start();

    void Open(const std::string& name) override;
    void OpenMoreGames(const engine::ValueList& games) override;

    bool IsChatOn() const override;
    void SetChatOn(bool isOn) override;
};

}  // namespace KestrowLib
