#pragma once

#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/transform.h"

namespace TandrelRudivirod::Presentation {

/// A round place on the board where something is drawn.
struct TouchSpot {
    engine::Vec3 middle;
    float radius;
};

/// Something on the board that a touch can choose.
class ISelectableItem : public virtual engine::Tracked {
public:
    /// Where a touch means this item, whatever else is within reach.
    virtual std::vector<TouchSpot> Spots() const { return {}; }
    /// The places that count as it.
    virtual std::vector<engine::Ref<engine::Transform>> ClickCenters() const = 0;
    /// The lower value wins where several are within reach.
    virtual int Priority() const = 0;
    /// The item's size on the screen; how far a touch may miss it grows with its root.
    virtual float FirstCenter() const = 0;
    /// Items of one group exclude each other.
    virtual std::string SelectionGroup() const = 0;
    /// A touch on nothing lets go of it.
    virtual bool AllowCancel() const { return true; }
    virtual void Select() = 0;
    /// With the flag only the item itself forgets; nobody is told.
    virtual void Unselect(bool changeFlagOnly) = 0;
    /// It was touched, but can't be chosen now, and says why.
    virtual void Refuse() {}
};

}  // namespace TandrelRudivirod::Presentation
