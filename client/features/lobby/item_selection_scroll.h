#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/views/kit/scroll_view.h"

namespace TandrelRudivirod::Presentation {

/// For the panels of a row.
class IFocusPanel {
public:
    virtual ~IFocusPanel() = default;
    /// The panel has come into the middle.
    virtual void OnFocus() = 0;
    /// Another one is there.
    virtual void OnUnfocus() = 0;
    /// Another one is there, but this one can be touched as well: all of them are in view.
    virtual void OnBeside() { OnFocus(); }
};

/// A row of panels that the backend fills. It rests with one of them in the middle: a flick moves on by one, a tap
/// beside it brings the neighbour. What comes for an earlier load is dropped.
///
/// The row lies in a list as large as one panel, which never recycles any, so that they keep their pictures. Where the
/// screen has room for it the panels are larger. With "showsAll" they stand side by side on screens that lie, and below
/// each other on tablets, if there is room for all of them: then none of them moves, and each can be touched.
class ItemSelectionScroll : public Actor, public Kestrow::SDK::UI::IScrollViewController, public engine::ITouchHandler {
public:
    using BaseScrollView = Kestrow::SDK::UI::BaseScrollView;
    using IScrollViewItem = Kestrow::SDK::UI::IScrollViewItem;

    static void Describe(ClassBuilder<ItemSelectionScroll>& type);

    /// The one in the middle; -1 without any.
    int Panel() const { return panel_; }
    void GoTo(int panel);
    Kestrow::SDK::React::Event<int> OnPanelChanged;

    float Size(const BaseScrollView& row, int) const override { return row.ViewportSize(); }
    void Tapped(const engine::TouchEvent& event) override;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    void Frame() override;

    /// The former panels are gone at once.
    void Reload();
    /// Asks the backend and shows what came, while `IsNewest(load)`.
    virtual engine::Task<> LoadData(int load) = 0;
    virtual void ClearData() = 0;
    bool IsNewest(int load) const { return load == loads_; }
    bool IsLoading() const { return isLoading_; }

    /// Makes the panels of the data that are there now, and stands on the first.
    void Instantiate();
    /// On this one, without a way there.
    void StandOn(int panel);
    /// A copy of the template below the row.
    template <class T>
    static T& MakePanel(BaseScrollView& row, const SceneObject& original, const std::string& name) {
        T& panel = row.GetViewItem(*original.Get<T>());
        panel.Object().SetName(name);
        return panel;
    }

private:
    engine::Task<> Load();
    void OnScrolled(BaseScrollView&, const engine::Vec2&, float position) { Arrange(position); }
    /// Anew, when the room for the panels or their number has changed.
    void Fit();
    void FitRow();
    void Arrange(float position);
    void ArrangeInRow(float position);
    /// Of the panel that rests, from the middle of the row.
    float Shift(float position) const;
    bool HasNeighbour() const;
    /// Each in a cell.
    void ArrangeAll(float position);
    void Focus(int panel);
    bool AreAllSeen() const { return cell_ != engine::Vec2(); }
    float Step() const { return scrollView_->ViewportSize() + scrollView_->Spacing; }

    Ref<Kestrow::SDK::UI::ScrollView> scrollView_;
    float sideScale_ = 0.86f;  ///< of the panels beside the middle one
    bool showsAll_ = false;
    bool hasLyingNeighbour_ = false;  ///< something stands on its left while the screen lies
    engine::Vec2 cell_, step_;        ///< of a panel, and to the next one, while all are in view
    engine::Vec2 fittedInto_;
    int panel_ = -1;
    int loads_ = 0;
    bool isLoading_ = false;
};

}  // namespace TandrelRudivirod::Presentation
