#pragma once

#include <limits>

#include "client/screens/legacy_ui/lists/scroll_region.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"

namespace KestrowLib::UI {

/// What every row of a list is; see ScrollListElement.
class ScrollListElementBase : public UIWidget, public UITypes::IListElementView, public IPooledSceneObject {
public:
    using VisibilityRangeType = UITypes::VisibilityRangeType;
    static void Describe(engine::ClassBuilder<ScrollListElementBase>& type);

    /// Buttons on a row get their touches.
    /// What can be touched are its parts, also where it draws nothing itself.
    ScrollListElementBase() { PropagateTouch = PropagateTouchPassThrough = true; }

    /// Seen or nearly so it is switched on, and shows what has changed meanwhile.
    void OnVisibilityUpdated(VisibilityRangeType visibility) override;
    VisibilityRangeType GetVisibilityRangeType() const override { return visibility_; }
    void OnRequested() override {}
    void OnReturned() override { visibility_ = VisibilityRangeType::None; }
    /// Draws it over that, whatever it lay on before.
    void PutOn(const Ground& ground);

protected:
    void UpdateElements() override;
    void UpdateProvider(DataProviderPtr provider) override;
    bool CanUpdateElements() const override;

private:
    VisibilityRangeType visibility_ = VisibilityRangeType::None;
    bool needsUpdate_ = false;
};

/// A row that shows one record:
///   class FriendRow : public ScrollListElement<Friend> {
///       void CacheUiElements() override { name_ = GetChildLabel("LabelName"); }
///       void UpdateElements() override { ScrollListElement::UpdateElements(); name_->SetText(Data()->name); }
///   };
/// Its template lies where the UIWidgetAttribute of the class says.
template <class T>
class ScrollListElement : public ScrollListElementBase {
public:
    T* Data() const { return dynamic_cast<T*>(GetData().get()); }
};

/// The rows of a list, one for each item; see ScrollList.
class ScrollListBase : public ScrollRegion {
public:
    static void Describe(engine::ClassBuilder<ScrollListBase>& type);

    engine::Vec2 Padding;  ///< between the rows

    /// Items, not rows.
    int Count() const;
    /// The template of its rows has arrived.
    bool IsReady() const { return template_ != nullptr; }
    /// Looks at its data again in this frame.
    void MarkDirty() { pendingRefresh_ = true; }
    void Updated() override;
    virtual void ClearList();
    std::vector<ScrollListElementBase*> GetListElementViews() const;
    /// Puts the first row into the middle of the view.
    void ForceResetScrollPosition();

protected:
    /// A row, and how large it was when it was last seen.
    struct Row {
        engine::Ref<ScrollListElementBase> element;
        engine::Bounds box;  ///< in the content, relative to the row's place there
    };

    void OnAwake() override;
    void OnLateUpdate() override;
    void UpdateProvider(DataProviderPtr provider) override;
    void NotifyPositionChanged() override;
    engine::Bounds MeasureContent() const override;

    virtual const engine::Type& ElementType() const = 0;
    virtual engine::Task<UIWidgetManager::Loaded> LoadElementTemplate();
    /// Brings the rows in line with the data.
    virtual void RefreshList();
    virtual void OnViewsInitialized() {}
    /// A row has got its item and its place.
    virtual void PostSpawn(ScrollListElementBase&) {}
    virtual UITypes::VisibilityRangeType CalcVis(const Row& row) const;
    virtual void ProcessVisibilityChanges() {}

    const UITypes::IListDataProvider* Items() const;
    const std::vector<Row>& Rows() const { return rows_; }
    /// False when there is no such item, or no row for it.
    bool SpawnNewItem(int index, bool last);
    void RemoveRow(bool last);
    /// The rows show the items from this one on. The row `anchor` keeps its place, whatever sizes the others get.
    void ShowItems(int first, std::size_t anchor);
    /// Of new items in an empty list, wherever the former ones had been scrolled to.
    void ShowBeginning();
    /// The first row that is seen, or 0.
    std::size_t FirstSeen() const;
    void ShowVisibility(const Row& row) { row.element->OnVisibilityUpdated(CalcVis(row)); }

    bool IsHorizontal() const { return Mode != ScrollDirection::Vertical; }
    float Along(engine::Vec2 vector) const { return IsHorizontal() ? vector.x : vector.y; }
    float Length(const Row& row) const { return Along(row.box.size.Xy()); }
    /// How far the middle of the row lies beyond the edge of the view: that at the end of the list, or the other one.
    float DistanceBeyond(const Row& row, bool end) const;

private:
    engine::Task<> InitializeElementTemplate();
    void Refresh();
    void FindGround(ScrollListElementBase& row) const;
    void Measure(Row& row) const;
    void PlaceBeside(const Row* neighbour, Row& row, bool last) const;
    static engine::Bounds BoxInContent(const Row& row);

    std::shared_ptr<engine::SceneObject> template_;
    std::shared_ptr<Pool> pool_;
    std::vector<Row> rows_;
    int knownCount_ = 0;  ///< items at the last refresh
    bool pendingRefresh_ = false;
    bool viewsInitialized_ = false;
};

/// A list with a row for each item of a ListDataProvider, one below the other or side by side:
///   class GiftList : public ScrollList<GiftRow> {
///       static void Describe(engine::ClassBuilder<GiftList>& type) { type.Base<ScrollListBase>(); }
///   };
///   GetChild<GiftList>("Gifts")->SetData(gifts);
template <class Element>
class ScrollList : public ScrollListBase {
protected:
    const engine::Type& ElementType() const override { return engine::TypeOf<Element>(); }
};

/// The rows around what is seen; see ScrollListPooled. When items come or go the ones that are seen keep their places:
/// older lines of a chat may be put in front of them.
class ScrollListPooledBase : public ScrollListBase {
public:
    static void Describe(engine::ClassBuilder<ScrollListPooledBase>& type);

    int MaxViews = 20;  ///< rows to begin with
    int MinViews = -1;  ///< the same, where it is at least 1
    // How far beyond the view a row goes off, and how far it is given back: in lengths of the row.
    float InvisibleDistanceFactor = 1;
    float DiscardedDistanceFactor = 2;
    bool ScrollToSpawnedItem = true;  ///< otherwise the calls below leave the position as it is

    /// Of the item before the first row, and of that after the last one.
    int StartDataIdx() const { return startDataIdx_; }
    int EndDataIdx() const { return endDataIdx_; }

    void ScrollToBegin() { ShowFrom(0, 0); }
    void ScrollToEnd() { ShowFrom(TheLast, 1); }
    /// An item has been added at the end.
    void ShowLastDataInView();
    // So many items were added before or after those that were seen last.
    void UpdateListBackward(int count);
    void UpdateListForeward(int count);
    void ResetScrollPosition() { RefreshScrollPosition(0); }
    void RefreshScrollPosition(float value);
    /// Gives all rows back; the next refresh begins at the first item.
    void ResetList() { ClearList(); }
    void ForceResetViews();
    void ClearList() override;

protected:
    void RefreshList() override;
    UITypes::VisibilityRangeType CalcVis(const Row& row) const override;
    void ProcessVisibilityChanges() override;

private:
    /// The first item that leaves a full list.
    static constexpr int TheLast = std::numeric_limits<int>::max();
    struct Place {
        int index;   ///< of the first item that has a row
        float part;  ///< of these rows, from 0 to 1, that has been scrolled past
    };
    /// As soon as it has rows and can measure them: not before its template has come, and not while it is off.
    void ShowFrom(int index, float part);
    void ShowNow(Place place);
    bool SpawnNext(bool last);
    void SpawnUpTo(int rows);
    void DropRow(bool last);
    bool IsBeyond(const Row& row, bool end, float factor) const;

    int startDataIdx_ = -1, endDataIdx_ = 0;
    std::optional<Place> wanted_;
};

/// A list of any length with a few rows, which it uses again and again. For the rest it is a ScrollList:
///   class FriendList : public ScrollListPooled<FriendRow> {
///       static void Describe(engine::ClassBuilder<FriendList>& type) { type.Base<ScrollListPooledBase>(); }
///   };
/// The class of its rows has a UIWidgetPooledAttribute.
template <class Element>
class ScrollListPooled : public ScrollListPooledBase {
protected:
    const engine::Type& ElementType() const override { return engine::TypeOf<Element>(); }
};

}  // namespace KestrowLib::UI
