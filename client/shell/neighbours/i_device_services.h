#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"
#include "engine/tasks/task.h"

// What the first scenes want of services that stand on the device. Without them nothing is asked and nothing waited
// for.

namespace KestrowLib {

/// The rules that the player has to agree to.
class ITermsOfService : public IOC::IService {
public:
    using Callback = engine::Delegate<void()>;
    static void Describe(engine::ClassBuilder<ITermsOfService>& type);

    /// Whether this device has agreed before.
    virtual void Check(const std::string& deviceId, Callback onFinished) = 0;
    /// Shows them if it is time to.
    virtual void Show(Callback onFinished) = 0;
    /// The player goes on, and so agrees.
    virtual void Accept(Callback onFinished) = 0;
};

/// The number by which advertisers know the device.
class IAdvertisingIdService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IAdvertisingIdService>& type);

    /// As far as it is known: "0" before the first answer, and for players who don't want to be followed.
    virtual std::string IDFA() const { return "0"; }
    /// The game itself has to ask the player first.
    virtual bool RequiresUserConsent() const { return false; }
    /// The player may be asked for it in this place of the game.
    virtual bool IsRequestEnabledForZone(const std::string& zone) const = 0;
    /// "0" when the player doesn't want to be followed; empty when nobody knows.
    virtual engine::Task<std::string> RequestAdvertisingIdentifier(std::string zone) = 0;
};

}  // namespace KestrowLib
