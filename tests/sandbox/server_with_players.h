#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/multiplayer_client.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerObject;
using std::chrono::milliseconds;
using Texts = std::vector<std::string>;

/// A player without a screen who speaks the game server's protocol and notes what it hears.
class Player : public virtual engine::Tracked {
public:
    /// `link`: what the login says of the link that has led here.
    Player(GameServer& server, std::string name, std::string password, GameServerObject link = {})
        : client(engine::MultiplayerClientFactory(
                     {.open = server.Network().MemoryConnector(), .clock = server.Options().clock})
                     .Create()),
          clock_(server.Options().clock),
          name_(std::move(name)),
          password_(std::move(password)),
          link_(std::move(link)) {
        for (const auto type : engine::multiplayer_events::All) {
            client->AddListener(type, engine::IMultiplayerClient::Listener::Of<&Player::Hear>(this));
        }
        client->Connect("sandbox", 1);
    }

    void Send(const std::string& command, GameServerObject params = {}) {
        client->Send(engine::ExtensionRequest{command, std::move(params)});
    }
    /// To the room, with the step that the player knows. Nothing else is sent before the answer.
    void Ask(const std::string& command, GameServerObject params = {}) {
        awaited_ = command;
        askedAt_ = clock_();
        client->Send(engine::ExtensionRequest{command, params.Put("sp", Variable<std::int32_t>("step")),
                                              client->LastJoinedRoom()});
    }

    template <class T>
    T Variable(std::string_view name) const {
        return client->LastJoinedRoom()->variables.Get<T>(name);
    }
    GameServerObject Status() const { return Variable<GameServerObject>("status"); }
    std::string State() const { return Status().GetString("state"); }
    const GameServerObject& Own() const { return client->MySelf()->variables; }
    bool IsPlaying() const { return client->LastJoinedRoom() && client->LastJoinedRoom()->isGame; }
    bool IsOnTurn() const { return IsPlaying() && Status().GetInt("playerTurnZone") == Own().GetInt("playerZone"); }

    /// Does what a player would do next, if anything.
    void Act() {
        if (!IsOnTurn() || !IsAnswered()) return;
        if (State() == "PREPARING_MOVE") Ask("tandrelRudivirod.acceptDice", {{"diceIndex", 0}});
        if (State() == "END_TURN") Ask("tandrelRudivirod.endTurn");
        if (State() == "MOVING") Ask("tandrelRudivirod.move", FirstMove());
    }
    GameServerObject FirstMove() const {
        const auto first = Own().GetObject("currentDiceRollToMovement").GetArray("movementsByPawns").GetObject(0);
        const auto pawn = first.GetObject("pawn").GetObject("pawnId");
        const auto movement = first.GetArray("movements").GetObject(0);
        return {{"diceValues", movement.Get<std::vector<std::int32_t>>("rollValues")},
                {"zone", pawn.GetInt("zone")},
                {"pawnId", pawn.GetInt("id")}};
    }

    /// What came since the last call, in order: events, with the commands of responses and the names of variables.
    Texts Heard() { return std::exchange(heard_, {}); }
    /// The params of the last response of this name; none when there was none, or it had no params.
    GameServerObject Answer(const std::string& command) const {
        const auto found = answers_.find(command);
        return found == answers_.end() ? nullptr : found->second;
    }
    /// Or given up.
    bool IsAnswered() const { return awaited_.empty() || clock_() - askedAt_ > milliseconds(5'000); }

    std::shared_ptr<engine::IMultiplayerClient> client;
    int refusals = 0;

private:
    void Hear(const engine::MultiplayerEventPtr& event) {
        std::string line = event->type;
        if (event->type == "connection") client->Send(engine::LoginRequest{name_, password_, "Rudivirod", link_});
        if (event->type == "login") client->EnableLagMonitor(2);
        if (event->type == "pingPong") return;
        if (const auto* names = event->parameters.Find<Texts>("changedVars")) {
            for (const auto& name : *names) line += " " + name;
        }
        if (const auto* command = event->parameters.Find<std::string>("cmd")) {
            line = *command;
            const auto* params = event->parameters.Find<GameServerObject>("params");
            answers_[*command] = params ? *params : nullptr;
            if (params && params->ContainsKey("error")) ++refusals;
            if (*command == awaited_) awaited_.clear();
        }
        heard_.push_back(line);
    }

    engine::SteadyClock clock_;
    std::string name_;
    std::string password_;
    GameServerObject link_;
    std::string awaited_;
    milliseconds askedAt_{};
    Texts heard_;
    std::map<std::string, GameServerObject> answers_;
};

/// The game server, and players who know it only by its protocol.
class ServerWithPlayers : public testing::Test {
protected:
    ServerWithPlayers() { Restart({}); }

    void Restart(GameServerOptions options) {
        players.clear();
        options.listens = false;
        options.clock = [this] { return now; };
        options.clockStart = 0;
        server = std::make_unique<GameServer>(options);
    }

    /// Lets time pass, a little at a time, until it is so.
    void Until(const std::function<bool()>& condition, milliseconds atMost = milliseconds(60'000)) {
        for (const auto end = now + atMost; now < end; now += step) {
            server->Update();
            for (const auto& player : players) player->client->ProcessEvents();
            if (condition()) return;
        }
        FAIL() << "It never happened";
    }
    void Pass(milliseconds time) {
        const auto end = now + time;
        Until([&] { return now >= end; }, time + milliseconds(1'000));
    }

    Player& Enter(const std::string& name, const std::string& password = "guest") {
        players.push_back(std::make_unique<Player>(*server, name, password));
        Player& player = *players.back();
        Pass(milliseconds(50));
        return player;
    }
    /// By the link with this code, to the lobby.
    Player& Follow(const std::string& name, const std::string& code) {
        players.push_back(std::make_unique<Player>(*server, name, "guest", GameServerObject{{"kwMatch", code}}));
        Player& player = *players.back();
        Pass(milliseconds(50));
        player.Send("lobby.clientready");
        Pass(milliseconds(50));
        return player;
    }

    /// Only the last pawns are on their way: a whole match takes the test longer than all that is tested.
    static void Shorten(rules::Match& match) {
        rules::MatchOptions options = match.Options();
        options.placed.clear();
        for (const rules::Seat& seat : match.Seats())
            for (int pawn = 0; pawn < 3; ++pawn)
                options.placed.push_back({{pawn, seat.zone}, match.Places().Rules().board.Goal(seat.zone)});
        match = rules::Match(options, rules::Dice(1));
    }

    milliseconds now{1'000'000}, step{10};
    std::unique_ptr<GameServer> server;
    std::vector<std::unique_ptr<Player>> players;
};

}  // namespace sandbox
