#pragma once

#include "client/features/community/friends/cell_list.h"
#include "client/features/community/friends/friend_list_element_widget.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/widget_friend_menu.h"

namespace KestrowLib::UI::Friends {

/// The player's friends, as they come and go. While the menu of one of them is open the others stay where they are.
class FriendListWidget : public CellList {
public:
    static void Describe(engine::ClassBuilder<FriendListWidget>& type);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    int CellCount() const override;
    void ShowCell(engine::SceneObject& cell, int index) override;
    int IndexNow(const engine::SceneObject& cell) const override;

private:
    void OnFriendsChanged();
    void OpenMenu(FriendListElementWidget& row);
    void OnMenuClosed();
    void ShowCounts();
    void Load() { FriendListManager::Get().LoadFriends(); }

    engine::Ref<WidgetFriendMenu> menu_;
    engine::Ref<LocalizedLabel> hereLabel_;
    engine::Ref<engine::SceneObject> noFriends_;
    engine::Ref<ListNotice> notice_;
    bool isFriendListDirty_ = false;
};

}  // namespace KestrowLib::UI::Friends
