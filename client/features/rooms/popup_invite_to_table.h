#pragma once

#include "client/features/rooms/invited_friends.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

class Button;

/// Calls others to the table where the player waits: friends who are here now, or anybody by a link. Opened by its
/// name. Children: InvitedFriends "Friends", "ButtonInvite", "ButtonLink" and "ButtonClose".
class PopupInviteToTable : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupInviteToTable>& type);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Invite();

    engine::Ref<InvitedFriends> friends_;
    engine::Ref<Button> invite_;
};

}  // namespace KestrowLib
