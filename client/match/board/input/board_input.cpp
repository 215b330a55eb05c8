#include "client/match/board/input/board_input.h"

#include <algorithm>
#include <limits>

namespace TandrelRudivirod::Presentation {
namespace {

/// Reaches are told in hundreds of pixels: within half its size, squared, a touch counts.
constexpr float Unit = 100;

float SquaredDistance(const ISelectableItem& item, engine::Vec3 place) {
    float nearest = std::numeric_limits<float>::infinity();
    for (const auto& center : item.ClickCenters())
        if (center) nearest = std::min(nearest, ((center->Position() - place).Xy() / Unit).SquaredLength());
    return nearest;
}

/// Of several the one that is nearest for its size.
ISelectableItem* FindUnder(const IBoardInput::Items& items, engine::Vec3 place) {
    ISelectableItem* found = nullptr;
    float nearest = 1;
    for (const auto& item : items) {
        if (!item) continue;
        for (const TouchSpot& spot : item->Spots()) {
            const float distance = (spot.middle - place).Xy().Length() / spot.radius;
            if (distance >= nearest) continue;
            nearest = distance;
            found = item.Get();
        }
    }
    return found;
}

/// Of the most urgent kind the nearest.
ISelectableItem* FindInReach(const IBoardInput::Items& items, engine::Vec3 place) {
    ISelectableItem* best = nullptr;
    float bestDistance = 0;
    for (const auto& item : items) {
        if (!item) continue;
        const float distance = SquaredDistance(*item, place);
        if (distance > item->FirstCenter() / Unit * 0.5f) continue;
        if (best && (bestDistance < distance || item->Priority() > best->Priority())) continue;
        best = item.Get();
        bestDistance = distance;
    }
    return best;
}

}  // namespace

void BoardInput::AddSelectableObjects(const Items& items) {
    items_.insert(items_.end(), items.begin(), items.end());
    std::erase_if(items_, [](const auto& item) { return !item; });
    std::stable_sort(items_.begin(), items_.end(),
                     [](const auto& a, const auto& b) { return a->Priority() < b->Priority(); });
}

void BoardInput::RemoveSelectableObjects(const Items& items) {
    for (const auto& item : Items(items_))
        if (item) item->Unselect(true);
    std::erase_if(
        items_, [&](const auto& item) { return !item || std::find(items.begin(), items.end(), item) != items.end(); });
}

void BoardInput::Select(ISelectableItem& item) {
    if (selected_ == &item) return;
    if (selected_ && selected_->SelectionGroup() == item.SelectionGroup()) selected_->Unselect(false);
    selected_ = &item;
    item.Select();
}

void BoardInput::Unselect() {
    const auto chosen = std::exchange(selected_, nullptr);
    if (chosen) chosen->Unselect(false);
}

void BoardInput::Touch(engine::Vec3 place) {
    if (auto* const item = FindUnder(items_, place)) return Select(*item);
    if (auto* const item = FindUnder(refused_, place)) return item->Refuse();
    if (auto* const item = FindInReach(items_, place)) return Select(*item);
    if (auto* const item = FindInReach(refused_, place)) return item->Refuse();
    if (!items_.empty() && selected_ && selected_->AllowCancel()) {
        Unselect();
        CancelPerformed.InvokeSafe();
    }
}

}  // namespace TandrelRudivirod::Presentation
