#pragma once

#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/lists/page_snapper.h"

namespace KestrowLib {

/// Cards in columns that scroll sideways, each a little askew; those far from the screen are off:
///   cards_->OnCellInit = {*this, [this](engine::SceneObject& cell, int, int, int index) { Fill(cell, index); }};
///   cards_->BuildGrid(int(rooms.size()), 2);
class RowContainer : public Node {
public:
    using Cell = engine::SceneObject;
    static void Describe(engine::ClassBuilder<RowContainer>& type);

    /// What each cell is a copy of.
    std::shared_ptr<engine::SceneObject> CellContent;
    /// Fills a cell, of which it gets column, row and number.
    engine::Delegate<void(Cell&, int column, int row, int index)> OnCellInit;
    engine::Delegate<void()> OnInitFinished;
    /// Whether the first one comes before the other, for SortCells.
    std::function<bool(const Cell&, const Cell&)> SortMethod;

    /// In place of the former cells. False without anything to build.
    bool BuildGrid(int numCells, int rows, float scale = 1);
    void Clear();
    /// Has cells used again from now on. False, and a warning, when they are already.
    bool InitPool(int poolSize);
    const std::vector<engine::Ref<Cell>>& Cells() const { return cells_; }
    int Columns() const { return columns_; }
    // Of all cells with the space between them.
    float Width() const { return size_.x; }
    float Height() const { return size_.y; }
    void ComputeExtents(int rows, int columns);
    /// On anything that is drawn of the cells.
    bool OnContainsPoint(engine::Vec2 point) const;

    /// In two seconds, once nothing moves: however often it is asked for meanwhile.
    void SortCells();
    void ResetOrder();
    void RefreshCells() { isRefreshDue_ = true; }
    bool IsCellVisible(int index) const;

    void ScrollTo(int cell);
    /// At once.
    void SnapTo(int cell);
    /// Stops at whole pages.
    void EnableSnapScroll();
    void EnableScrollPanel(bool enable);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool enabled) override;
    void OnLateUpdate() override;
    void OnDie() override;

private:
    class FixedBounds;
    Cell* SpawnCell(float scale);
    void PlaceCells();
    void MeasureCells();
    void InitCell(int column, int row);
    void RefreshVisibility();
    void Sort();
    /// To the places that their order gives them.
    void MoveCells();
    float PositionOf(int cell) const;

    engine::Vec2 margin_{10, 10};
    int sortingOrderOffset_ = 0;
    float rotationMin_ = -4, rotationMax_ = 4;  ///< degrees
    int initialPoolSize_ = -1;                  ///< below 0 cells aren't used again
    bool rowMajorOrder_ = false;
    bool deactivateOnHidden_ = false;  ///< the whole cell, not only its "MainPanel"

    engine::Ref<UI::ScrollPanel> panel_;
    engine::Ref<PageSnapper> snapper_;
    engine::Ref<FixedBounds> area_;  ///< of all cells
    std::shared_ptr<Pool> pool_;
    std::vector<engine::Ref<Cell>> cells_, cellsInitial_;
    std::vector<engine::Vec3> places_;
    int rows_ = 0, columns_ = 0;
    engine::Vec2 cellSize_, size_;
    std::optional<double> nextSort_;
    bool isRefreshDue_ = false;
    std::uint64_t place_ = 0;  ///< version of the content's
};

}  // namespace KestrowLib
