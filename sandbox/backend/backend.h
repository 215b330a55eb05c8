#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/web/web_server.h"
#include "sandbox/backend/backend_call.h"
#include "sandbox/backend/player_records.h"
#include "sandbox/content/path_faults.h"

namespace sandbox {

class BackendServices;
class BattlePass;
class Campaigns;
class Friends;
class GameServer;
class Gifts;
class Goods;
class Minigames;
class Missions;
class Payouts;
class Pets;
class Promotions;
class PushMessages;
class Quiz;
class Ranking;
class Store;
class Tournaments;
class WebPayments;

struct BackendOptions {
    int port = 0;                       ///< 0 takes any free one
    std::string data = "sandbox/data";  ///< folder of what it answers
    /// In that folder. Empty: players are shown nothing that they haven't come for.
    std::string campaigns = "campaigns.json";
    std::string playersFile{};  ///< empty: it forgets the players when it ends
    bool isInMaintenance = false;
    std::string mergeVerdict{};  ///< on two accounts, in place of the backend's own

    /// Asked for each call.
    std::function<CallMishap(const BackendCall& call)> mishap{};
    /// Gets a line for each call: never a header, a query or a body.
    std::function<void(const std::string& line)> log{};
};

/// The HTTP side of the maker's servers as the sandbox plays it: the backend's services, each below a path of its own,
/// and the static content. It shares the accounts, the clock and the tables of a game server.
///
///     Backend backend(gameServer, {.playersFile = "players.json"});
///     // the client's game host is backend.Url(""); it learns the other addresses from the global properties
///     backend.Update();                            // as often as something may have happened
///
/// Nothing happens but inside Update(). What it answers is in sandbox/data.
class Backend {
public:
    explicit Backend(GameServer& game, BackendOptions options = {});
    ~Backend();

    void Update();
    /// Of this server: Url("/web/now").
    std::string Url(const std::string& path) const { return server_.Url(path); }

    BackendOptions& Options() { return options_; }
    PlayerRecords& Players() { return players_; }
    /// What goes wrong with some paths. A client of the sandbox sets them with POST /sandbox/faults, see the README.
    PathFaults& Faults() { return faults_; }
    sandbox::Store& Store() { return *store_; }
    sandbox::Goods& Goods() { return *goods_; }
    sandbox::Pets& Pets() { return *pets_; }
    BattlePass& Season() { return *battlePass_; }
    sandbox::Gifts& Gifts() { return *gifts_; }
    sandbox::Friends& Friends() { return *friends_; }
    sandbox::Tournaments& Tournaments() { return *tournaments_; }
    sandbox::Minigames& Minigames() { return *minigames_; }
    /// The latest calls, the oldest first.
    const std::deque<BackendCall>& Calls() const { return calls_; }

private:
    engine::WebServer::Reply Answer(const std::string& request);
    CallMishap Receive(BackendCall call);
    void KeepTalks();
    void SavePlayers();

    GameServer& game_;
    BackendOptions options_;
    PlayerRecords players_;
    PathFaults faults_;
    engine::WebServer server_;
    std::unique_ptr<BackendServices> services_;
    std::unique_ptr<PushMessages> pushes_;
    std::unique_ptr<sandbox::Store> store_;
    std::unique_ptr<WebPayments> webPayments_;
    std::unique_ptr<sandbox::Goods> goods_;
    std::unique_ptr<sandbox::Pets> pets_;
    std::unique_ptr<Promotions> promotions_;
    std::unique_ptr<Campaigns> campaigns_;
    std::unique_ptr<sandbox::Friends> friends_;
    std::unique_ptr<sandbox::Tournaments> tournaments_;
    std::unique_ptr<Payouts> payouts_;
    std::unique_ptr<sandbox::Gifts> gifts_;
    std::unique_ptr<Missions> missions_;
    std::unique_ptr<BattlePass> battlePass_;
    std::unique_ptr<sandbox::Minigames> minigames_;
    std::unique_ptr<Quiz> quiz_;
    std::unique_ptr<Ranking> ranking_;
    std::deque<BackendCall> calls_;
    CallMishap mishap_;
    std::int64_t lastWords_ = 0;  ///< between two players, as they are kept
    bool isDiskFull_ = false;     ///< or the players can't be written for another reason
    std::chrono::milliseconds nextSave_{};
};

}  // namespace sandbox
