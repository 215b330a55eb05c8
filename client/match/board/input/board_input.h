#pragma once

#include <memory>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"
#include "client/match/board/input/selectable_item.h"
#include "engine/math/vec.h"

namespace TandrelRudivirod::Presentation {

/// What the player can choose on the board right now. A touch takes what is drawn under it, else the most urgent kind
/// within reach, and of that the nearest. One for each match.
class IBoardInput : public KestrowLib::IOC::IService {
public:
    using Items = std::vector<engine::Ref<ISelectableItem>>;

    virtual void AddSelectableObjects(const Items& items) = 0;
    virtual void RemoveSelectableObjects(const Items& items) = 0;
    /// Those that a player may take for something to choose. They stay until others are set.
    virtual void SetRefusedObjects(const Items& items) = 0;
    virtual void Select(ISelectableItem& item) = 0;
    virtual void Unselect() = 0;
    /// Forgets the choice without telling it.
    virtual void ResetSelectedObject() = 0;
    virtual const Items& SelectableObjects() const = 0;
    /// A finger came down there, in the world.
    virtual void Touch(engine::Vec3 place) = 0;

    /// A touch on nothing let go of the choice.
    Kestrow::SDK::React::Event<> CancelPerformed;
};

class BoardInput : public IBoardInput {
public:
    void AddSelectableObjects(const Items& items) override;
    void RemoveSelectableObjects(const Items& items) override;
    void SetRefusedObjects(const Items& items) override { refused_ = items; }
    void Select(ISelectableItem& item) override;
    void Unselect() override;
    void ResetSelectedObject() override { selected_ = nullptr; }
    const Items& SelectableObjects() const override { return items_; }
    void Touch(engine::Vec3 place) override;

private:
    Items items_, refused_;
    engine::Ref<ISelectableItem> selected_;
};

}  // namespace TandrelRudivirod::Presentation
