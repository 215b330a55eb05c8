#pragma once

#include <gtest/gtest.h>

#include "client/core/ioc/active_container.h"
#include "client/core/react/signal_bus.h"
#include "client/match/providers/register_providers.h"
#include "client/match/service/i_game_service.h"
#include "tests/support/test_application.h"

namespace TandrelRudivirod {

/// A room that the test furnishes.
class FakeGameService : public Kestrow::SDK::GameFramework::Gameplay::IGameService {
public:
    engine::GameServerObject GetRoomVariables(std::string_view name) const override {
        const auto* variable = variables.Find<engine::GameServerObject>(name);
        return variable ? *variable : nullptr;
    }
    std::int64_t GetPlayerKestrowId() const override { return kestrowId; }

    engine::GameServerObject variables;
    std::int64_t kestrowId = 7;
};

/// Collects the signals of one class.
template <class Signal>
class Heard : public virtual engine::Tracked {
public:
    Heard() {
        KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()->Subscribe<&Heard::Hear>(this);
    }

    int count = 0;
    Signal last;

private:
    void Hear(const Signal& signal) {
        ++count;
        last = signal;
    }
};

/// The services that a match stands on, in a running application.
class MatchServices : public testing::Test {
protected:
    MatchServices() {
        using namespace KestrowLib::IOC;
        BucketBuilder services;
        services.Add<Kestrow::SDK::React::ISignalBus, Kestrow::SDK::React::SignalBus>();
        Domain::Providers::RegisterMatchProviders(services);
        ActiveContainer::Push(std::make_shared<DependencyContainer>(services.Create()));
        ActiveContainer::Inject<Kestrow::SDK::GameFramework::Gameplay::IGameService>(game);
    }
    ~MatchServices() override { KestrowLib::IOC::ActiveContainer::RemoveAll(); }

    template <class Service>
    Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    test_support::TestApplication application;
    std::shared_ptr<FakeGameService> game = std::make_shared<FakeGameService>();
};

}  // namespace TandrelRudivirod
