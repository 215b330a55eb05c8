// What an update of a match costs, from its bytes on the line to the last provider's signal.

#include <benchmark/benchmark.h>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/service/room_variables.h"
#include "client/match/model/service/user_variables.h"
#include "engine/net/memory_channel.h"
#include "engine/net/multiplayer_client.h"
#include "engine/net/server_message.h"
#include "sandbox/game_server/match_records.h"
#include "sandbox/rules/bot.h"
#include "tests/support/allocations.h"
#include "tests/support/services.h"

namespace {

using namespace engine;
using namespace TandrelRudivirod::Domain;
using KestrowLib::IOC::ActiveContainer;

/// A client in a game room, and the line to its server.
class MatchClient : public Tracked {
public:
    // Brings a client all the way into a room. The signal handlers are subscribed first, then the
    // two ends of a channel in memory are joined, and the server's side is played by hand:
    // welcome, login, room. The ids given here, user 1 and room 5, are those that the messages of
    // MatchInProgress refer to, so they have to change together.
    MatchClient() {
        test_support::StartServices({&Subsystems::Core, &Subsystems::Match});
        const auto signals = ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>();
        signals->Subscribe<&MatchClient::OnStatus>(this);
        signals->Subscribe<&MatchClient::OnStep>(this);
        signals->Subscribe<&MatchClient::OnMovement>(this);
        signals->Subscribe<&MatchClient::OnAvailable>(this);
        signals->Subscribe<&MatchClient::OnCurrent>(this);

        auto ends = MemoryChannel::Connect();
        server_ = std::move(ends.second);
        // A unique_ptr as a direct capture would make the lambda impossible to copy, and it is
        // copied into the factory's options below. The shared_ptr around it solves that. The end
        // can be handed out once only: a second call would return an empty pointer.
        auto open = [end = std::make_shared<std::unique_ptr<MemoryChannel>>(std::move(ends.first))](const auto&, int) {
            return std::move(*end);
        };
        client_ = MultiplayerClientFactory({.open = open}).Create();
        client_->AddListener("roomVariablesUpdate",
                             IMultiplayerClient::Listener::Of<&MatchClient::OnRoomVariables>(this));
        client_->AddListener("userVariablesUpdate",
                             IMultiplayerClient::Listener::Of<&MatchClient::OnUserVariables>(this));
        client_->Connect("memory", 1);
        const GameServerObject user{
            {"id", 1}, {"name", "Ada"}, {"admin", false}, {"player", 1}, {"vars", GameServerObject()}};
        Receive({ServerAction::Welcome, {{"nonce", Frame(32)}}});
        Receive({ServerAction::LoggedIn, {{"user", user}, {"data", GameServerObject()}}});
        Receive({ServerAction::RoomJoined,
                 {{"room", GameServerObject{{"id", 5},
                                            {"name", "match"},
                                            {"group", "games"},
                                            {"game", true},
                                            {"max", 4},
                                            {"users", GameServerArray::Of(user)},
                                            {"vars", GameServerObject()}}}}});
    }
    // Runs before the members are destroyed, so the services go first, and the client and the
    // channel after them.
    ~MatchClient() override { ActiveContainer::RemoveAll(); }

    void Receive(const ServerMessage& message) { Receive(message.Encode()); }
    // Puts the bytes on the line and has the client work through them in the same call, so one
    // call is one whole update. The frame comes by value: Update() passes the same constant bytes
    // each time, and the copy is part of the cost.
    void Receive(Frame bytes) {
        server_->Send(std::move(bytes));
        client_->ProcessEvents();
    }

    int signals = 0;

private:
    void OnRoomVariables(const MultiplayerEventPtr& event) {
        // The room is first known from an event, so the variables are created with the first one,
        // which is then applied like any later one. Creating them belongs to the warm-up in
        // Update(), not to its loop.
        if (!room_) room_.emplace(event->room);
        room_->Update(event->changes);
    }
    void OnUserVariables(const MultiplayerEventPtr& event) {
        if (!user_) user_.emplace(event->user);
        user_->Update(event->changes);
    }
    // The handlers do nothing but count, so that the cost of the signals themselves is what shows.
    void OnStatus(const Signals::RoomVars::StatusChangeSignal&) { ++signals; }
    void OnStep(const Signals::RoomVars::StepChangeSignal&) { ++signals; }
    void OnMovement(const Signals::RoomVars::LastMovementUpdatedSignal&) { ++signals; }
    void OnAvailable(const Signals::UserVars::AvailableMovementsChangeSignal&) { ++signals; }
    void OnCurrent(const Signals::UserVars::CurrentMovementsChangeSignal&) { ++signals; }

    std::unique_ptr<MemoryChannel> server_;
    std::shared_ptr<IMultiplayerClient> client_;
    std::optional<GameFramework::RoomVariables> room_;
    std::optional<GameFramework::UserVariables> user_;
};

/// A match of four in which a good part has been played.
class MatchInProgress {
public:
    MatchInProgress() {
        sandbox::rules::Bot bot(1);
        match_.Start();
        // Plays at least 200 times, and then on until the match is in the Moving state. If it is
        // in another state after the 200th, the loop goes on as long as needed.
        for (int i = 0; i < 200 || match_.Current().state != sandbox::rules::State::Moving; ++i) bot.Play(match_);
    }

    ServerMessage Status() const {
        return {ServerAction::RoomVariables,
                {{"room", 5}, {"vars", GameServerObject{{"step", 7}, {"status", records_.Status()}}}}};
    }
    ServerMessage Board() const {
        return {ServerAction::RoomVariables, {{"room", 5}, {"vars", GameServerObject{{"board", records_.Board()}}}}};
    }
    // Unlike the other two messages this one carries variables of the user, so it reaches
    // OnUserVariables() and not OnRoomVariables().
    ServerMessage Movements() const {
        const GameServerObject variables{{"availableDiceRollToMovements", records_.Available()},
                                         {"currentDiceRollToMovement", records_.Remaining()}};
        return {ServerAction::UserVariables, {{"user", 1}, {"vars", variables}}};
    }

private:
    // Has to stay ahead of records_, which is built from it: members are initialized in the order
    // of their declaration.
    sandbox::rules::Match match_{{.seats = 4}, sandbox::rules::Dice(1)};
    sandbox::MatchRecords records_{match_};
};

// The member pointer picks the message to measure. It is built and encoded once before the loop,
// so the server's share of the work isn't in the result.
void Update(benchmark::State& state, ServerMessage (MatchInProgress::*make)() const) {
    const MatchInProgress match;
    MatchClient client;
    client.Receive(match.Board());
    const Frame bytes = (match.*make)().Encode();
    // Once outside the loop, so that the first arrival, with all that it creates, isn't counted.
    // Every pass after it brings the same content again. The signals counted until then are
    // dropped by the reset that follows.
    client.Receive(bytes);
    client.signals = 0;
    const auto before = test_support::AllocationCount();
    for (auto _ : state) client.Receive(bytes);
    const auto perUpdate = benchmark::Counter::kAvgIterations;
    state.counters["allocations"] = benchmark::Counter(double(test_support::AllocationCount() - before), perUpdate);
    // Divided by the iterations: 3,000 signals in 1,000 updates show as 3.
    state.counters["signals"] = benchmark::Counter(double(client.signals), perUpdate);
    state.counters["bytes"] = double(bytes.size());
}
BENCHMARK_CAPTURE(Update, Status, &MatchInProgress::Status)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Update, Movements, &MatchInProgress::Movements)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Update, Board, &MatchInProgress::Board)->Unit(benchmark::kMicrosecond);

}  // namespace
