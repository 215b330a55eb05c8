#include "client/match/board/pieces/board_items_ordering_service.h"

#include <algorithm>

namespace TandrelRudivirod::Presentation {

void BoardItemsOrderingService::AddItem(engine::Transform& item) {
    std::erase_if(orderedItems_, [](const auto& held) { return !held; });
    if (GetSortingOrder(item) >= 0) return;
    const bool isFirst = orderedItems_.empty();
    const auto next = std::find_if(orderedItems_.begin(), orderedItems_.end(),
                                   [&](const auto& held) { return held->Position().y <= item.Position().y; });
    orderedItems_.insert(next, &item);
    if (!isFirst) OnReordered.InvokeSafe();
}

void BoardItemsOrderingService::RemoveItem(engine::Transform& item) {
    std::erase_if(orderedItems_, [&](const auto& held) { return held == &item; });
}

void BoardItemsOrderingService::Reorder() {
    std::erase_if(orderedItems_, [](const auto& item) { return !item; });
    std::stable_sort(orderedItems_.begin(), orderedItems_.end(),
                     [](const auto& a, const auto& b) { return a->Position().y > b->Position().y; });
    OnReordered.InvokeSafe();
}

int BoardItemsOrderingService::GetSortingOrder(const engine::Transform& item) const {
    for (std::size_t i = 0; i < orderedItems_.size(); ++i)
        if (orderedItems_[i] == &item) return int(i);
    return -1;
}

}  // namespace TandrelRudivirod::Presentation
