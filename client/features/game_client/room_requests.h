#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/game_client/game_mode.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace KestrowLib {

/// How it ended that the player asked to be taken to a room.
struct RoomTrip {
    enum class End {
        InMatch,   ///< the player has a seat, and the scene follows
        InLobby,   ///< the server put the player (back) into the lobby
        Refused,   ///< see `reason`
        NoAnswer,  ///< nothing for 5 seconds; a seat that comes later is followed all the same
        NotSent    ///< there is no line, or another trip is under way
    };
    End end = End::NotSent;
    std::string reason = {};  ///< the server's, for the log and for comparisons: players have been told in their words

    bool IsInMatch() const { return end == End::InMatch; }
};

/// A room that the player wants made. What isn't set is left to the server.
struct NewRoom {
    std::int32_t numUsers = 0;
    std::int64_t coins = 0;  ///< the stake
    std::optional<bool> isPrivate = {}, pairs = {}, fast = {};
    bool rounds = false;
    std::vector<std::string> invitees = {};
    std::string gameMode = {};
};

/// The requests after which the player sits somewhere else: play now, campaigns, new rooms, open games, invitations.
/// Each is one operation. The screen is covered, the request leaves, and whatever comes of it takes the cover away: a
/// match, the lobby, a refusal, or silence. When the player can't have what they asked for, they are told.
///   const RoomTrip trip = co_await GameClient::Get()->Rooms().RequestRoomJoin(room.name, password);
///   if (!trip.IsInMatch()) ShowOpenGames();
/// One at a time: while the screen is covered, another one answers NotSent at once.
class RoomRequests : public virtual engine::Tracked {
public:
    using Trip = engine::Task<RoomTrip>;

    static void Describe(engine::ClassBuilder<RoomRequests>& type);

    enum class Sending { OnceCovered, AtOnce };
    /// Any command that the server answers by taking the player to a room.
    Trip TakeToRoom(std::string command, engine::GameServerObject parameters = {},
                    Sending sending = Sending::OnceCovered);
    bool IsUnderWay() const { return isUnderWay_; }
    /// The player sits at a table that this command has led to, also when the game has been started anew meanwhile.
    bool IsAtTableBy(const std::string& command) const;

    /// At one of the tables that the backend offers. The server answers while the screen still grows dark.
    Trip PlayAtTable(TandrelRudivirod::Domain::Requests::PlayGameRequestData table);
    /// Into the next best match, of this mode if one is named.
    Trip RequestPlayNow(const std::string& gameMode = {}, std::int32_t numUsers = 0, std::optional<bool> pairs = {});
    Trip RequestPlayNow(const GameMode& mode);
    /// As a campaign says it: {"turnGame": {"numUsers": 2, "coinsl": 6000, "extraParams": {…}, …}}. Without that
    /// nothing happens.
    Trip RoomPlay(const engine::Table& campaign);
    /// What campaigns end in that offered a match and had nothing to say.
    Trip CampaignLobbyPlayFallback();

    Trip RequestNewRoom(const NewRoom& room) { return TakeToRoom("room.new", GetNewRoomParams(room)); }
    Trip RequestRoomJoin(const std::string& roomName, const std::string& password = {});
    Trip RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password = {});
    /// Joins a room on servers that know it by another key.
    Trip RequestGuestRoom(const std::string& roomName, const std::string& password = {});
    /// The match that has ended, once more.
    Trip RequestRepeat();
    Trip RequestRoomPlayTournament() { return TakeToRoom("room.playTournament"); }
    /// The match of that code, for testers.
    Trip RequestRoomMatch(const std::string& code) { return TakeToRoom("room.match", {{"kwMatch", code}}); }

    /// Asks others by their nicknames to play, at a table that is made once somebody has agreed. Who can't pay for it
    /// is shown where coins are to be had.
    bool RequestInvite(const std::vector<std::string>& invitees, const std::string& gameMode = {});
    /// To the table where the player waits, and has paid already.
    bool RequestInviteToTable(const std::vector<std::string>& invitees);
    /// Whoever declines stays in the lobby.
    Trip RequestInviteResponse(const std::string& inviter, bool accept);

    /// What all requests for a room say of it.
    static engine::GameServerObject GetNewRoomParams(const NewRoom& room);

private:
    void Listen();
    engine::Task<> Send(std::string command, engine::GameServerObject parameters);
    bool HasMet(const std::string& nickname) const;
    void OnRoomJoin(const ServerCommand& command);
    void OnRefused(const ServerCommand& command);
    void OnError(const ServerCommand& command);
    void End(RoomTrip::End end, const std::string& reason = {});
    static void Tell(const std::string& command, const RoomTrip& trip);

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<IGameServerConnection> connection_;
    bool isUnderWay_ = false, isSent_ = false;
    bool hasWaited_ = false;  ///< at a table, as the trip began
    int trips_ = 0;
    int answeredToEarlier_ = 0;     ///< the trip whose answer an earlier one gets
    std::optional<RoomTrip> trip_;  ///< how the one under way has ended
};

}  // namespace KestrowLib
