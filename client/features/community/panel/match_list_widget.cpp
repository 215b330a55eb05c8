#include "client/features/community/panel/match_list_widget.h"

#include <algorithm>

namespace KestrowLib::UI::Friends {

void MatchListWidget::Describe(engine::ClassBuilder<MatchListWidget>& type) {
    type.Base<CellList>()
        .Field("details", &MatchListWidget::details_)
        .Field("noMatches", &MatchListWidget::noMatches_)
        .Field("notice", &MatchListWidget::notice_);
}

void MatchListWidget::OnAwake() {
    CellList::OnAwake();
    MatchLog::Get().OnChanged.AddListener<&MatchListWidget::OnChanged>(this);
    notice_->OnRetry.AddListener<&MatchListWidget::Load>(this);
    OnChanged();
}

void MatchListWidget::OnActiveChanged(bool active) {
    CellList::OnActiveChanged(active);
    if (active) Load();
}

void MatchListWidget::OnChanged() {
    Refresh();
    noMatches_->SetActive(CellCount() == 0 && MatchLog::Get().State() == ListState::Known);
    notice_->Show(MatchLog::Get().State());
}

void MatchListWidget::ShowCell(engine::SceneObject& cell, int index) {
    auto& row = *cell.Get<MatchListElementWidget>();
    row.OnLeft.AddListener<&MatchListWidget::Leave>(this);
    row.OnSelected.AddListener<&MatchListWidget::OpenDetails>(this);
    row.Show(MatchLog::Get().MatchList()[std::size_t(index)]);
    if (index + 1 == CellCount()) MatchLog::Get().LoadMore();
}

void MatchListWidget::OpenDetails(MatchListElementWidget& row) {
    const auto& matches = MatchLog::Get().MatchList();
    const auto match = std::ranges::find(matches, row.MatchId(), &Model::Match::Game::Id);
    if (details_ && match != matches.end()) details_->Open(*match, row.Object(), row.MoreButton());
}

}  // namespace KestrowLib::UI::Friends
