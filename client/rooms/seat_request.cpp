/*
 * Sends a command for a seat and turns the server's scattered replies into one yes or no.
 * RequestSeat opens a waiting popup and creates a SeatListener, which subscribes to the room and
 * error events before the command goes out. The first reply that decides the matter is kept.
 * RequestSeat waits for it until the deadline, then closes the popup and shows a message unless
 * there is a seat.
 */
#include "client/rooms/seat_request.h"

#include <optional>

#include "client/core/ioc/active_container.h"
#include "client/legacy_ui/popups/node_popups.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/net/objects/server_object_utils.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr char WaitingTag[] = "RequestSeat";
constexpr double LongestSilence = 5;  ///< seconds
/// The errors of the server that refuse a seat, by their numbers.
constexpr std::int32_t FirstSeatError = 5, LastSeatError = 8;

/// Hears what becomes of a request. The seat itself tells that it worked: some commands have no other answer.
class SeatListener : public virtual engine::Tracked {
public:
    SeatListener() {
        using Handler = ServerCommandHandler;
        server_->SubscribeToServerEvent(*this, "roomJoin", Handler::Of<&SeatListener::OnRoomJoin>(this));
        server_->SubscribeToServerEvent(*this, "roomJoinError", {*this, [this](const ServerCommand&) { End(false); }});
        server_->SubscribeToServerEvent(*this, "error", Handler::Of<&SeatListener::OnError>(this));
    }
    ~SeatListener() { server_->UnsubscribeFromServerEvent(*this); }

    engine::Task<> Ask(std::string command, engine::GameServerObject parameters) {
        const auto answer = co_await server_->Ask(command, parameters);
        // The direct answer can only refuse; one without an error object leaves the decision to
        // the events.
        if (answer.Success() && ServerObjectUtils::GetObject(answer.Result->Params(), "error", nullptr)) End(false);
    }
    const std::optional<bool>& HasSeat() const { return hasSeat_; }

private:
    // A room that is not a game, or an event without a room, counts as a refusal.
    void OnRoomJoin(const ServerCommand& command) { End(command.Room() && command.Room()->isGame); }
    void OnError(const ServerCommand& command) {
        // An error without a number reads as 0, which lies outside 5 to 8 and is passed over.
        const std::int32_t number = ServerObjectUtils::GetInt(command.Params(), "idMessage", 0);
        if (number >= FirstSeatError && number <= LastSeatError) End(false);
    }
    void End(bool hasSeat) {
        // A later event can't overturn the first.
        if (!hasSeat_) hasSeat_ = hasSeat;
    }

    IOC::ServiceBridge<IGameServerClient> server_ = IOC::ActiveContainer::Resolve<IGameServerClient>();
    std::optional<bool> hasSeat_;
};

struct SeatRequestUnderWay {
    bool isUnderWay = false;
};

double SeatClock() { return engine::Application::Current().Clock().PreciseTime(); }

}  // namespace

engine::Task<bool> RequestSeat(std::string command, engine::GameServerObject parameters) {
    auto& state = engine::Application::Current().Get<SeatRequestUnderWay>();
    if (std::exchange(state.isUnderWay, true)) co_return false;
    NodePopups::ShowLoading({.popupTag = WaitingTag});
    const auto listener = std::make_shared<SeatListener>();
    // Not awaited, so that the deadline also covers a command that is never answered.
    listener->Ask(command, parameters);
    const double latest = SeatClock() + LongestSilence;
    // The optional is asked whether it holds a value, not which one: a refusal ends the wait as
    // well.
    const std::function<bool()> isOver = [listener, latest] { return listener->HasSeat() || SeatClock() >= latest; };
    co_await engine::Until(isOver);
    state.isUnderWay = false;
    NodePopups::CloseLoading(WaitingTag);
    if (!listener->HasSeat())
        NodePopups::ShowErrorMessage("Rooms.NoAnswer");
    else if (!*listener->HasSeat())
        NodePopups::ShowErrorMessage("Rooms.Refused");
    co_return listener->HasSeat().value_or(false);
}

}  // namespace KestrowLib
