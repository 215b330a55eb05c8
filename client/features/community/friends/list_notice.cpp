#include "client/features/community/friends/list_notice.h"

namespace KestrowLib::UI::Friends {

void ListNotice::Describe(engine::ClassBuilder<ListNotice>& type) {
    type.Base<Actor>()
        .Field("waiting", &ListNotice::waiting_)
        .Field("failed", &ListNotice::failed_)
        .Operation("retry", &ListNotice::Retry);
}

void ListNotice::Show(ListState state) {
    waiting_->SetActive(state == ListState::OnItsWay);
    failed_->SetActive(state == ListState::Failed);
}

}  // namespace KestrowLib::UI::Friends
