/*
 * Keeps transforms sorted from the highest y to the lowest and gives out an item's index as its
 * sorting order. Items at y 5, 3 and 1 get 0, 1 and 2.
 */
#include "client/board/pieces/board_items_ordering_service.h"

#include <algorithm>

namespace TandrelRudivirod::Presentation {

void BoardItemsOrderingService::AddItem(engine::Transform& item) {
    // An item that is already held isn't added twice.
    if (GetSortingOrder(item) >= 0) return;
    items_.push_back(&item);
    Reorder();
}

void BoardItemsOrderingService::RemoveItem(engine::Transform& item) {
    std::erase_if(items_, [&](const auto& held) { return held == &item; });
}

void BoardItemsOrderingService::Reorder() {
    // Items that no longer exist must go before the sort, which reads every position.
    std::erase_if(items_, [](const auto& item) { return !item; });
    // Stable, so items at the same height don't swap places between two calls.
    std::stable_sort(items_.begin(), items_.end(),
                     [](const auto& a, const auto& b) { return a->Position().y > b->Position().y; });
    OnReordered.InvokeSafe();
}

int BoardItemsOrderingService::GetSortingOrder(const engine::Transform& item) const {
    for (std::size_t i = 0; i < items_.size(); ++i)
        if (items_[i] == &item) return int(i);
    return -1;
}

}  // namespace TandrelRudivirod::Presentation
