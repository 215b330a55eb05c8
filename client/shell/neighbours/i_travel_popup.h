#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What travels show in games whose settings name no loading screen ("use_custom_loading"). Stays while scenes change.
class ITravelPopup : public Neighbour<ITravelPopup> {
public:
    /// Ends when it is up. Dark: also darkens what is behind it.
    virtual engine::Task<> Show(std::string /*message*/, bool /*isDark*/) { return engine::Task<>::Done(); }
    virtual engine::Task<> Hide() { return engine::Task<>::Done(); }
    /// Brings what it shows from the content that was loaded for it. False when it shows none.
    virtual bool LoadTemplates() { return false; }
    /// From 0 to 1.
    virtual void SetProgress(float /*progress*/) {}
};

}  // namespace KestrowLib
