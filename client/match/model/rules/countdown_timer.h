#pragma once

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"

namespace TandrelRudivirod::Domain::Systems::TurnCountdown {

/// Runs down from a number of seconds while its owner feeds it the time of each frame. Everybody who asks the services
/// for one gets a timer of their own.
class ICountdownTimer : public KestrowLib::IOC::IService, public KestrowLib::IOC::IComponent {
public:
    /// Nothing while it runs: stop it first. There is no way to go on after a pause.
    virtual void Start(float duration) = 0;
    virtual void Stop() = 0;
    virtual void Pause() = 0;
    virtual void Update(float elapsed) = 0;

    Kestrow::SDK::React::Event<float> Started;
    /// With the seconds that are left, on every update but the last.
    Kestrow::SDK::React::Event<float> Updated;
    Kestrow::SDK::React::Event<> Paused;
    Kestrow::SDK::React::Event<> Stopped;
    /// The time ran out. Comes right after Stopped.
    Kestrow::SDK::React::Event<> Ended;
};

class CountdownTimer : public ICountdownTimer {
public:
    void Start(float duration) override;
    void Stop() override;
    void Pause() override;
    void Update(float elapsed) override;

private:
    float timeLeft_ = 0;
    bool isRunning_ = false;
};

}  // namespace TandrelRudivirod::Domain::Systems::TurnCountdown
