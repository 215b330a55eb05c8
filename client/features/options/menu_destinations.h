#pragma once

#include "client/screens/legacy_ui/menus/i_menu_destinations.h"

namespace KestrowLib {

/// The tiles of the options menu lead to the same doors as the lobby. Where there is none yet they do nothing.
class MenuDestinations : public IMenuDestinations {
public:
    /// From now on the menu has it.
    static void Start();

    void Open(const std::string& name) override;
    void OpenMoreGames(const engine::ValueList& games) override;
    void OpenHelpDesk() override;
    void OpenMinigame(const std::string& id) override;
    void OpenTournament() override;

    bool HasFriends() const override;
    bool IsChatOn() const override;
    void SetChatOn(bool isOn) override;
    int FriendRequests() const override;
};

}  // namespace KestrowLib
