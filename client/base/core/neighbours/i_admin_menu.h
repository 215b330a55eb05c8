#pragma once

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"
#include "engine/math/vec.h"

namespace KestrowLib {

/// The tools of the administrators.
class IAdminMenu : public Neighbour<IAdminMenu> {
public:
    /// At the start of the game. Calls back where the makers' build server can be reached.
    virtual void Init(engine::Delegate<void()> /*isInCi*/) {}
    /// Nothing while it is open, unless forced.
    virtual void Open(bool /*full*/, bool /*force*/ = false) {}
    virtual bool IsShowing() const { return false; }
    /// A touch there, in pixels, is for its own button.
    virtual bool IsInputBlocked(engine::Vec2 /*pixel*/) const { return false; }
    /// A long press on a widget tells which one it is.
    virtual bool ShowsWidgetInfoOnLongPress() const { return false; }
    /// Whatever is paid for counts as failed, to see what happens then.
    virtual bool UsePurchaseFailed() const { return false; }
    /// Payments on web pages say that they are tests.
    virtual bool UseTestPurchase() const { return false; }
};

}  // namespace KestrowLib
