#pragma once

#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"
#include "engine/base/ref.h"
#include "engine/scene/transform.h"

namespace TandrelRudivirod::Presentation {

/// Which of the things on the board stand in front of which: the lower on the screen, the nearer.
class IBoardItemsOrderingService : public KestrowLib::IOC::IService {
public:
    /// Between the others, who are told.
    virtual void AddItem(engine::Transform& item) = 0;
    virtual void RemoveItem(engine::Transform& item) = 0;
    /// After things have moved.
    virtual void Reorder() = 0;
    /// 0 is the farthest; -1 when it isn't there.
    virtual int GetSortingOrder(const engine::Transform& item) const = 0;
    virtual void CleanOrderedItems() = 0;

    Kestrow::SDK::React::Event<> OnReordered;
};

class BoardItemsOrderingService : public IBoardItemsOrderingService {
public:
    void AddItem(engine::Transform& item) override;
    void RemoveItem(engine::Transform& item) override;
    void Reorder() override;
    int GetSortingOrder(const engine::Transform& item) const override;
    void CleanOrderedItems() override { orderedItems_.clear(); }

private:
    std::vector<engine::Ref<engine::Transform>> orderedItems_;  ///< the farthest first
};

}  // namespace TandrelRudivirod::Presentation
