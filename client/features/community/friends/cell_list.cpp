#include "client/features/community/friends/cell_list.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::UI::Friends {

void CellLine::Describe(engine::ClassBuilder<CellLine>& type) { type.Base<ScrollViewItem>(); }

std::vector<engine::SceneObject*> CellLine::Cells(const std::shared_ptr<const engine::SceneObject>& original, int count,
                                                  int columns, float spacing) {
    while (int(Object().Children().size()) < columns) IOC::ActiveContainer::Instantiate(original, &Object());
    std::vector<engine::SceneObject*> cells;
    const float step = 1 / float(columns);
    for (int i = 0; i < int(Object().Children().size()); ++i) {
        engine::SceneObject& cell = *Object().Children()[std::size_t(i)];
        cell.SetActive(i < count);
        if (i >= count) continue;
        auto& place = cell.MakeTransform<engine::RectTransform>();
        const float gap = spacing * float(columns - 1) / float(columns);
        place.SetAnchorMin({float(i) * step, 0});
        place.SetAnchorMax({float(i + 1) * step, 1});
        place.SetSizeDelta({-gap, 0});
        place.SetAnchoredPosition({gap * (float(i) / float(std::max(columns - 1, 1)) - 0.5f), 0});
        cells.push_back(&cell);
    }
    return cells;
}

int UsualMove(std::vector<int> moves) {
    if (moves.empty()) return 0;
    const auto middle = moves.begin() + std::ptrdiff_t(moves.size() / 2);
    std::ranges::nth_element(moves, middle);
    return *middle;
}

void CellList::Describe(engine::ClassBuilder<CellList>& type) {
    type.Base<Actor>()
        .Field("list", &CellList::list_)
        .Field("line", &CellList::line_)
        .Field("cell", &CellList::cell_)
        .Field("leastWidth", &CellList::leastWidth_)
        .Field("spacing", &CellList::spacing_);
}

void CellList::OnAwake() {
    Actor::OnAwake();
    const auto* const cell = cell_->Transform().AsRect();
    cellHeight_ = cell ? cell->Size().y : 0;
    list_->Controller = this;
    Refresh();
}

void CellList::Frame() {
    const auto* const place = list_->Transform().AsRect();
    const int columns = std::max(1, int((place->Size().x + spacing_) / (leastWidth_ + spacing_)));
    if (std::exchange(columns_, columns) == columns) return;
    lines_ = 0;
    Refresh();
}

void CellList::Refresh() {
    float position = list_->ScrollPosition();
    if (position > 0 && lines_ > 0) position += float(LinesMoved()) * (cellHeight_ + list_->Spacing);
    const bool hasSameLines = std::exchange(lines_, Count(*list_)) == lines_ && lines_ > 0;
    if (!hasSameLines) list_->RefreshData(0);
    list_->SetScrollPosition(position);
    if (!hasSameLines) return;
    for (const auto& line : list_->VisibleViewItems())
        if (line) Fill(dynamic_cast<CellLine&>(*line), line->DataIndex);
}

int CellList::LinesMoved() const {
    std::vector<int> moves;
    for (const auto& line : list_->VisibleViewItems()) {
        if (!line) continue;
        for (const auto& cell : line->Object().Children()) {
            const int now = cell->IsActive() ? IndexNow(*cell) : -1;
            if (now >= 0) moves.push_back(now / columns_ - line->DataIndex);
        }
    }
    return UsualMove(std::move(moves));
}

CellList::IScrollViewItem& CellList::GetViewItem(BaseScrollView& scrollView, int dataIndex, int) {
    CellLine& line = scrollView.GetViewItem(*line_->Get<CellLine>());
    Fill(line, dataIndex);
    return line;
}

void CellList::Fill(CellLine& line, int index) {
    int next = index * columns_;
    for (engine::SceneObject* const cell :
         line.Cells(cell_, std::min(columns_, CellCount() - next), columns_, spacing_))
        ShowCell(*cell, next++);
}

}  // namespace KestrowLib::UI::Friends
