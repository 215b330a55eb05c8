#include "client/features/community/friends/friend_list_widget.h"

#include <algorithm>

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/community/friends/daily_gifts.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/friends/friend_presence.h"

namespace KestrowLib::UI::Friends {

void FriendListWidget::Describe(engine::ClassBuilder<FriendListWidget>& type) {
    type.Base<CellList>()
        .Field("menu", &FriendListWidget::menu_)
        .Field("hereLabel", &FriendListWidget::hereLabel_)
        .Field("noFriends", &FriendListWidget::noFriends_)
        .Field("notice", &FriendListWidget::notice_);
}

void FriendListWidget::OnAwake() {
    CellList::OnAwake();
    FriendListManager::Get().OnFriendsChanged.AddListener<&FriendListWidget::OnFriendsChanged>(this);
    ILocales::OnLocalesUpdated.AddListener({*this, [this](const std::string&) { OnFriendsChanged(); }});
    notice_->OnRetry.AddListener<&FriendListWidget::Load>(this);
    ShowCounts();
}

void FriendListWidget::OnActiveChanged(bool active) {
    CellList::OnActiveChanged(active);
    if (!active) return;
    Load();
    DailyGifts::Get().Load();
}

int FriendListWidget::CellCount() const { return int(FriendListManager::Get().FriendList().size()); }

void FriendListWidget::ShowCell(engine::SceneObject& cell, int index) {
    auto& row = *cell.Get<FriendListElementWidget>();
    row.OnSelected.AddListener<&FriendListWidget::OpenMenu>(this);
    row.Show(FriendListManager::Get().FriendList()[std::size_t(index)]);
}

int FriendListWidget::IndexNow(const engine::SceneObject& cell) const {
    const FriendExtract* const shown =
        FriendListManager::Get().FindFriend(cell.Get<FriendListElementWidget>()->FriendId());
    return shown ? int(shown - FriendListManager::Get().FriendList().data()) : -1;
}

void FriendListWidget::OnFriendsChanged() {
    if (menu_ && menu_->IsOpen()) {
        isFriendListDirty_ = true;
        if (!FriendListManager::Get().FindFriend(menu_->FriendId())) menu_->Close();
        return;
    }
    isFriendListDirty_ = false;
    Refresh();
    ShowCounts();
}

void FriendListWidget::ShowCounts() {
    const auto& friends = FriendListManager::Get().FriendList();
    const auto here = std::ranges::count_if(friends, IsInThisGame, PresenceOf);
    if (hereLabel_) {
        hereLabel_->Object().SetActive(here > 0);
        hereLabel_->SetLabelText("Friends.HereNow", {ILocales::Current().CI().Format(std::int64_t(here), "N0")});
    }
    noFriends_->SetActive(friends.empty() && FriendListManager::Get().IsListKnown());
    notice_->Show(FriendListManager::Get().StateOfList());
}

void FriendListWidget::OpenMenu(FriendListElementWidget& row) {
    const FriendExtract* const shown = FriendListManager::Get().FindFriend(row.FriendId());
    if (!menu_ || !shown) return;
    menu_->ActiveFriendMenu(*shown, row.Object(), row.MoreButton());
    menu_->OnClosed().AddListener<&FriendListWidget::OnMenuClosed>(this);
}

void FriendListWidget::OnMenuClosed() {
    if (isFriendListDirty_) OnFriendsChanged();
}

}  // namespace KestrowLib::UI::Friends
