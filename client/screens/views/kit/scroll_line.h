#pragma once

#include <vector>

#include "client/screens/views/kit/scroll_view_config.h"

namespace Kestrow::SDK::UI {

/// Where the items of a list lie, one after the other, in canvas units from its start. A list that goes on without an
/// end has its data there several times, and stays in the copy in the middle.
class ScrollLine {
public:
    /// `endlessFor`: from 0 on, the list has no end for whoever sees so much of it.
    void LayOut(std::vector<float> sizes, float leading, float spacing, float endlessFor);

    bool IsEmpty() const { return ends_.empty(); }
    /// Without what surrounds the items.
    float End() const { return ends_.empty() ? 0 : ends_.back(); }
    /// Where the copy in the middle begins.
    int First() const { return first_; }
    int Last() const { return ends_.empty() ? 0 : int(ends_.size()) - 1; }
    /// From an item to the same one in the next copy.
    float GroupLength() const { return groupLength_; }

    int IndexAt(float position) const;
    float PositionOf(int index, ScrollViewItemPosition pivot) const;
    struct Place {
        float start, size;
    };
    Place PlaceOf(int index) const;

private:
    std::vector<float> sizes_, ends_;
    float leading_ = 0, spacing_ = 0, groupLength_ = 0;
    int first_ = 0;
};

}  // namespace Kestrow::SDK::UI
