#pragma once

#include <cstdint>

#include "client/base/core/ioc/service.h"
#include "client/match/model/service/match_memory.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Remembers where a turn stood when the connection was lost or the app paused. It outlives the match's own services,
/// which are made anew with the game scene.
class IBeforeDisconnectionStateProvider : public KestrowLib::IOC::IService {
public:
    /// The id of the turn's state, and the server's step at that moment.
    virtual void SaveState(std::int32_t stateId, int step) = 0;
    virtual void Reset() = 0;

    virtual bool HasSavedData() const = 0;
    virtual std::int32_t StateId() const = 0;
    virtual int Step() const = 0;
};

class BeforeDisconnectionStateProvider : public IBeforeDisconnectionStateProvider, private MatchMemory {
public:
    void SaveState(std::int32_t stateId, int step) override { saved_ = {true, stateId, step}; }
    void Reset() override { saved_ = {}; }

    bool HasSavedData() const override { return saved_.exists; }
    std::int32_t StateId() const override { return saved_.stateId; }
    int Step() const override { return saved_.step; }

private:
    void Forget() override { Reset(); }

    struct {
        bool exists = false;
        std::int32_t stateId = -1;
        int step = -1;
    } saved_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
