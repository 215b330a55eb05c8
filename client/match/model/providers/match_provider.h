#pragma once

#include "client/base/core/ioc/service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "engine/base/disposable.h"

namespace TandrelRudivirod::Domain::Providers {

/// A provider holds one variable of the match for everybody who reads it, and announces each new value. It lives as
/// long as the program; Dispose ends its part in one match.
class IMatchProvider : public KestrowLib::IOC::IService, public engine::IDisposable {};

/// What most of them share: the value stays in the signal that announces it.
template <class Interface, class Signal>
class MatchProvider : public Interface {
public:
    static void Describe(engine::ClassBuilder<MatchProvider>& type) { type.Inject(&MatchProvider::signals_); }

    void Dispose() override {}

protected:
    /// Everybody has heard of it when this returns.
    void Publish() { signals_->Publish(signal_); }

    Signal signal_;

private:
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
};

}  // namespace TandrelRudivirod::Domain::Providers
