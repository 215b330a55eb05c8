#pragma once

#include "engine/scene/component.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::UI::Layouts {

/// Base of what puts the rectangles below its object in order. Children that are off take no room. Whoever adds,
/// removes or changes some calls Rebuild, which also fits the height of the object; groups around it are rebuilt with
/// it:
///   grid_->Rebuild();
/// At the start, and when the width changes, that happens by itself.
class LayoutGroup : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<LayoutGroup>& type);

    /// At once, and then those around it.
    void Rebuild();
    float Height() const { return Rect().Size().y; }
    void SetPaddingTop(float padding) {
        paddingTop_ = padding;
        Rebuild();
    }

protected:
    /// Places the children, from the top down; answers how far they reach.
    virtual float Arrange(const std::vector<engine::RectTransform*>& children) = 0;
    void FirstFrame() override { Rebuild(); }
    void LateFrame() override;

    engine::RectTransform& Rect() const;
    /// By the middle of its upper edge.
    void Place(engine::RectTransform& child, float x, float top) const;

    float paddingTop_ = 0, paddingBottom_ = 0;

private:
    float builtWidth_ = -1;
};

/// One below the other. With a "margin" they are as wide as the group but for that much on either side.
class VerticalLayoutGroup : public LayoutGroup {
public:
    static void Describe(engine::ClassBuilder<VerticalLayoutGroup>& type);

protected:
    float Arrange(const std::vector<engine::RectTransform*>& children) override;

private:
    float spacing_ = 0;
    float margin_ = -1;
};

/// Side by side, around the middle. Who takes the width that is left: nobody, the first child, or all of them alike?
/// Where that would be less than "leastFirst", the first child has a line of its own above the others.
class HorizontalLayoutGroup : public LayoutGroup {
public:
    enum class Fill { None, First, All };

    static void Describe(engine::ClassBuilder<HorizontalLayoutGroup>& type);

protected:
    float Arrange(const std::vector<engine::RectTransform*>& children) override;

private:
    void FillWidth(const std::vector<engine::RectTransform*>& children) const;
    /// What is left for the first child.
    float WidthLeft(const std::vector<engine::RectTransform*>& children) const;
    float ArrangeLine(const std::vector<engine::RectTransform*>& children, float top);

    float spacing_ = 0;
    Fill fill_ = Fill::None;
    float leastFirst_ = 0;
};
std::vector<engine::EnumValue> EnumNames(HorizontalLayoutGroup::Fill*);

/// In rows of equal cells: as many as fit, at most `columns`. With "fill" the rows hold alike many, which share the
/// width that is left; with "centered" a row that isn't full is around the middle.
class GridLayoutGroup : public LayoutGroup {
public:
    static void Describe(engine::ClassBuilder<GridLayoutGroup>& type);

    int Columns() const { return columns_; }
    const engine::Vec2& CellSize() const { return cellSize_; }
    const engine::Vec2& Spacing() const { return spacing_; }

protected:
    float Arrange(const std::vector<engine::RectTransform*>& children) override;

private:
    int columns_ = 3;
    engine::Vec2 cellSize_{200, 200}, spacing_;
    bool fill_ = false, centered_ = false;
};

}  // namespace Kestrow::SDK::UI::Layouts
