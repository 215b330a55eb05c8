#pragma once

#include <gtest/gtest.h>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/service/i_game_service_controller.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace TandrelRudivirod {

/// A room that the test furnishes, and a server that accepts everything.
class FakeGameService : public Domain::GameFramework::IGameServiceController {
public:
    engine::GameServerObject GetRoomVariables(std::string_view name) const override {
        const auto* variable = room->variables.Find<engine::GameServerObject>(name);
        return variable ? *variable : nullptr;
    }
    std::int64_t GetPlayerKestrowId() const override { return kestrowId; }
    engine::GameServerRoomPtr GetLastJoinedRoom() const override { return room; }

    std::shared_ptr<Domain::GameFramework::RoomVariables> RoomVariables() const override { return roomVariables; }
    std::shared_ptr<Domain::GameFramework::UserVariables> UserVariables() const override { return nullptr; }
    void CreateRoomVariables() override {}
    void CreateUserVariables() override {}
    void ForceUpdateRoomAndUserVariables() override { ++refreshes; }
    void ResetData() override {}

    void RequestPlayGame(const std::string&, Domain::GameFramework::GameMode, Callback done) override { Accept(done); }
    void RequestExitGame(bool, Callback done) override { Accept(done); }
    void RequestAcceptDice(int, Callback done) override {
        ++acceptedRolls;
        Accept(done);
    }
    void RequestRolledDice(Callback done) override { Accept(done); }
    void RequestMove(const std::vector<int>&, const Domain::Models::PawnId&, Callback done) override {
        isStill ? (void)(answerMove = done) : Accept(done);
    }
    void RequestEndTurn(Callback done) override {
        ++endedTurns;
        Accept(done);
    }
    void RequestManualAbsent(bool, Callback done) override { Accept(done); }
    void RequestAcceptWin(bool, Callback done) override {
        ++winsClaimed;
        Accept(done);
    }
    void RequestDestroyRookie(Callback done) override { Accept(done); }
    static void Accept(const Callback& done) {
        const engine::GameServerObject response{{"cmd", "accepted"}, {"params", engine::GameServerObject()}};
        const engine::MultiplayerEvent event{std::string(engine::multiplayer_events::ExtensionResponse), response};
        done({.Result = KestrowLib::ServerCommand("accepted", std::make_shared<engine::MultiplayerEvent>(event))});
    }

    std::shared_ptr<engine::GameServerRoom> room = std::make_shared<engine::GameServerRoom>();
    std::shared_ptr<Domain::GameFramework::RoomVariables> roomVariables;
    std::int64_t kestrowId = 7;
    int refreshes = 0;
    int winsClaimed = 0;
    int acceptedRolls = 0;
    int endedTurns = 0;
    bool isStill = false;  ///< movements get their answer when the test gives it
    Callback answerMove;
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
        test_support::StartServices({&Subsystems::Core, &Subsystems::Match});
        ActiveContainer::Inject<Kestrow::SDK::GameFramework::Gameplay::IGameService>(game);
        ActiveContainer::Inject<Domain::GameFramework::IGameServiceController>(game);
    }
    ~MatchServices() override { KestrowLib::IOC::ActiveContainer::RemoveAll(); }

    template <class Service>
    Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    template <class Signal>
    void Publish(const Signal& signal) {
        Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }

    test_support::TestApplication application;
    std::shared_ptr<FakeGameService> game = std::make_shared<FakeGameService>();
};

}  // namespace TandrelRudivirod
