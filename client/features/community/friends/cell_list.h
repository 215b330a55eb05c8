#pragma once

#include "client/screens/views/kit/scroll_view.h"

namespace KestrowLib::UI::Friends {

/// A line of a CellList.
class CellLine : public Kestrow::SDK::UI::ScrollViewItem<CellLine> {
public:
    static void Describe(engine::ClassBuilder<CellLine>& type);

    /// So many cells, made when they are missing. The others are off.
    std::vector<engine::SceneObject*> Cells(const std::shared_ptr<const engine::SceneObject>& original, int count,
                                            int columns, float spacing);
};

/// How many places most rows have moved on. What is seen of a list goes with them, so that nobody else comes to lie
/// below the player's finger.
int UsualMove(std::vector<int> moves);

/// A list of any length whose cells lie side by side where there is room for several. Only those that are seen exist.
///   class FriendList : public CellList {
///       int CellCount() const override { return int(friends_.size()); }
///       void ShowCell(engine::SceneObject& cell, int index) override { cell.Get<FriendRow>()->Show(friends_[index]); }
///   };
///   Refresh();   // whenever the data have changed: the list stays where it is
class CellList : public Kestrow::SDK::Behaviour::Actor, public Kestrow::SDK::UI::IScrollViewController {
public:
    using BaseScrollView = Kestrow::SDK::UI::BaseScrollView;
    using IScrollViewItem = Kestrow::SDK::UI::IScrollViewItem;

    static void Describe(engine::ClassBuilder<CellList>& type);

    void Refresh();

    int Count(const BaseScrollView&) const override { return (CellCount() + columns_ - 1) / columns_; }
    float Size(const BaseScrollView&, int) const override { return cellHeight_; }
    IScrollViewItem& GetViewItem(BaseScrollView& scrollView, int dataIndex, int viewIndex) override;

protected:
    void OnAwake() override;
    void Frame() override;

    virtual int CellCount() const = 0;
    virtual void ShowCell(engine::SceneObject& cell, int index) = 0;
    /// Where that which a cell shows is by now, or -1. Only for lists whose order changes while they are seen.
    virtual int IndexNow(const engine::SceneObject& /*cell*/) const { return -1; }
    BaseScrollView& List() const { return *list_; }

private:
    void Fill(CellLine& line, int index);
    int LinesMoved() const;

    engine::Ref<Kestrow::SDK::UI::ScrollView> list_;
    std::shared_ptr<const engine::SceneObject> line_, cell_;
    float cellHeight_ = 0, leastWidth_ = 500, spacing_ = 16;
    int columns_ = 1, lines_ = 0;
};

}  // namespace KestrowLib::UI::Friends
