#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/row_owner.h"
#include "client/features/community/profile/player_face.h"
#include "client/screens/views/kit/scroll_view.h"

namespace KestrowLib::UI::Friends {

enum class FriendsNotificationType { Received, Sent, Blocked };

/// What the rows below it are, and how many.
class FriendsNotificationSection : public Kestrow::SDK::UI::ScrollViewItem<FriendsNotificationSection> {
public:
    static void Describe(engine::ClassBuilder<FriendsNotificationSection>& type);
    void Show(FriendsNotificationType type, std::size_t count);

private:
    engine::Ref<LocalizedLabel> headerLabel_;
    engine::Ref<engine::TextRenderer> countLabel_;
};

/// Somebody who wants to be a friend, who has been asked, or who isn't heard; with the answers that there are.
class FriendsNotificationElement : public Kestrow::SDK::UI::ScrollViewItem<FriendsNotificationElement> {
public:
    static void Describe(engine::ClassBuilder<FriendsNotificationElement>& type);
    void Show(FriendsNotificationType type, const UserNotifcation& shown);
    std::int64_t Account() const { return owner_.Account(); }

private:
    void Accept();
    /// Also takes back what was asked.
    void Reject();
    void Block();

    engine::Ref<PlayerFace> avatar_;
    engine::Ref<engine::TextRenderer> labelRealName_, labelDate_;
    engine::Ref<engine::SceneObject> buttonAccept_, buttonReject_, buttonBlock_, buttonUnblock_;
    FriendsNotificationType type_ = FriendsNotificationType::Received;
    RowOwner owner_;
};

}  // namespace KestrowLib::UI::Friends
