#pragma once

#include "client/base/core/react/event.h"
#include "client/match/model/providers/match_provider.h"

namespace TandrelRudivirod::Domain::Providers {

/// Whether the server plays the turn of the seat that is on.
class IAutoMoveProvider : public IMatchProvider {
public:
    virtual bool AutoMove() const = 0;
    virtual void OnAutoMoveReceived(bool autoMove) = 0;

    /// Each time the server says so, changed or not.
    Kestrow::SDK::React::Event<bool> AutoMoveChange;
};

class AutoMoveProvider : public IAutoMoveProvider {
public:
    bool AutoMove() const override { return autoMove_; }
    void OnAutoMoveReceived(bool autoMove) override {
        autoMove_ = autoMove;
        AutoMoveChange.Invoke(autoMove);
    }
    void Dispose() override { autoMove_ = false; }

private:
    bool autoMove_ = false;
};

}  // namespace TandrelRudivirod::Domain::Providers
