#pragma once

#include <string>

#include "client/core/neighbours/neighbour.h"

namespace KestrowLib {

/// Something that the player did on a screen.
struct UIEvent {
    std::string action;             ///< "click", "open", "close"
    std::string type;               ///< "button", "popup"
    std::string location;           ///< the place of its object in the scene
    std::string widgetName;         ///< that of its object
    std::string objectDescription;  ///< what the object stands for, if it says so
};

/// Counts what players use.
class IUIAnalytics : public Neighbour<IUIAnalytics> {
public:
    virtual void RegisterUIEvent(const UIEvent&) {}
};

}  // namespace KestrowLib
