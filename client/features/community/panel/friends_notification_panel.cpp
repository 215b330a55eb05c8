#include "client/features/community/panel/friends_notification_panel.h"

#include "client/features/community/friends/cell_list.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::UI::Friends {

void FriendsNotificationPanel::Describe(engine::ClassBuilder<FriendsNotificationPanel>& type) {
    type.Base<Actor>()
        .Field("list", &FriendsNotificationPanel::list_)
        .Field("header", &FriendsNotificationPanel::header_)
        .Field("row", &FriendsNotificationPanel::row_)
        .Field("nothing", &FriendsNotificationPanel::nothing_)
        .Field("notice", &FriendsNotificationPanel::notice_);
}

void FriendsNotificationPanel::OnAwake() {
    Actor::OnAwake();
    list_->Controller = this;
    FriendListManager::Get().OnNotificationChange.AddListener<&FriendsNotificationPanel::Updated>(this);
    notice_->OnRetry.AddListener<&FriendsNotificationPanel::Load>(this);
    Updated();
}

void FriendsNotificationPanel::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    if (active) Load();
}

const FriendListManager::Notifications& FriendsNotificationPanel::ListOf(FriendsNotificationType type) {
    const FriendListManager& friends = FriendListManager::Get();
    return type == FriendsNotificationType::Received ? friends.ReceivedRequestList()
           : type == FriendsNotificationType::Sent   ? friends.SentRequestList()
                                                     : friends.BlockedList();
}

/// The list stays where it is. Sections without anybody in them aren't there.
void FriendsNotificationPanel::Updated() {
    using enum FriendsNotificationType;
    lines_.clear();
    for (const FriendsNotificationType type : {Received, Sent, Blocked}) {
        const int count = int(ListOf(type).size());
        for (int i = -1; count > 0 && i < count; ++i) lines_.push_back({type, i});
    }
    float position = list_->ScrollPosition();
    if (position > 0) position += float(LinesMoved()) * (row_->Transform().AsRect()->Size().y + list_->Spacing);
    list_->RefreshData(0);
    list_->SetScrollPosition(position);
    // Who is known already shows while the rest is on its way.
    const ListState state = FriendListManager::Get().StateOfNotifications();
    nothing_->SetActive(lines_.empty() && state == ListState::Known);
    notice_->Show(lines_.empty() ? state : ListState::Known);
}

int FriendsNotificationPanel::LinesMoved() const {
    std::vector<int> moves;
    for (const auto& item : list_->VisibleViewItems()) {
        const auto* const row = dynamic_cast<const FriendsNotificationElement*>(item.Get());
        const auto isSame = [&](const Line& line) {
            return row && line.entry >= 0 && ListOf(line.type)[std::size_t(line.entry)].Id == row->Account();
        };
        const auto now = std::ranges::find_if(lines_, isSame);
        if (now != lines_.end()) moves.push_back(int(now - lines_.begin()) - row->DataIndex);
    }
    return UsualMove(std::move(moves));
}

float FriendsNotificationPanel::Size(const BaseScrollView&, int dataIndex) const {
    const auto& original = lines_[std::size_t(dataIndex)].entry < 0 ? header_ : row_;
    return dynamic_cast<const engine::RectTransform&>(original->Transform()).Size().y;
}

FriendsNotificationPanel::IScrollViewItem& FriendsNotificationPanel::GetViewItem(BaseScrollView& scrollView,
                                                                                 int dataIndex, int) {
    const Line& line = lines_[std::size_t(dataIndex)];
    const auto& entries = ListOf(line.type);
    if (line.entry < 0) {
        auto& header = scrollView.GetViewItem(*header_->Get<FriendsNotificationSection>());
        header.Show(line.type, entries.size());
        return header;
    }
    auto& row = scrollView.GetViewItem(*row_->Get<FriendsNotificationElement>());
    row.Show(line.type, entries[std::size_t(line.entry)]);
    return row;
}

}  // namespace KestrowLib::UI::Friends
