#pragma once

#include "client/features/community/panel/friends_notification_element.h"

namespace KestrowLib::UI::Friends {

/// Requests for friendship, received and sent, and blocked players, each with a header. They are fetched when they are
/// seen first, and followed from then on.
class FriendsNotificationPanel : public Kestrow::SDK::Behaviour::Actor, public Kestrow::SDK::UI::IScrollViewController {
public:
    using BaseScrollView = Kestrow::SDK::UI::BaseScrollView;
    using IScrollViewItem = Kestrow::SDK::UI::IScrollViewItem;

    static void Describe(engine::ClassBuilder<FriendsNotificationPanel>& type);

    int Count(const BaseScrollView&) const override { return int(lines_.size()); }
    float Size(const BaseScrollView& scrollView, int dataIndex) const override;
    IScrollViewItem& GetViewItem(BaseScrollView& scrollView, int dataIndex, int viewIndex) override;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    struct Line {
        FriendsNotificationType type;
        int entry;  ///< of its list; below 0: the header
    };
    void Updated();
    void Load() { FriendListManager::Get().LoadNotifications(); }
    int LinesMoved() const;
    static const FriendListManager::Notifications& ListOf(FriendsNotificationType type);

    engine::Ref<Kestrow::SDK::UI::ScrollView> list_;
    std::shared_ptr<const engine::SceneObject> header_, row_;
    engine::Ref<engine::SceneObject> nothing_;
    engine::Ref<ListNotice> notice_;
    std::vector<Line> lines_;
};

}  // namespace KestrowLib::UI::Friends
