#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/net/multiplayer_server.h"
#include "sandbox/game_server/accounts.h"
#include "sandbox/game_server/flood_guard.h"
#include "sandbox/game_server/game_server_options.h"
#include "sandbox/game_server/match_room.h"

namespace sandbox {

class Talks;

/// The game server of the sandbox: logins, the lobby, and matches against bots and other people.
///
///     GameServer server({.seed = 7, .clock = [&] { return now; }});
///     client.open = server.Network().MemoryConnector();   // or 127.0.0.1 and server.Network().Port()
///     server.Update();                                    // as often as something may have happened
///
/// Nothing happens but inside Update(), so a test that moves the clock itself plays matches as fast as it can.
class GameServer : private engine::IServerExtension {
public:
    explicit GameServer(GameServerOptions options = {});
    ~GameServer() override;

    void Update();

    /// What the other folders of the sandbox answer to commands of the lobby. Nothing: they say what they want to say
    /// by Tell, or don't answer.
    using Command = std::function<std::optional<engine::GameServerObject>(Account& account,
                                                                          const engine::GameServerObject& params)>;
    void Add(const std::string& name, Command command) { commands_[name] = std::move(command); }
    /// To the account, if it is here, else false. What changes in the account itself is told anyway.
    bool Tell(const Account& account, const std::string& event, const engine::GameServerObject& params);
    /// What the account has for matches and the lobby.
    engine::GameServerArray BenefitsOf(const Account& account) const;
    /// What the account has is another now: everybody who sees it hears of that.
    void TellBenefits(const Account& account);
    /// The same for the whole profile, with more entries in it.
    bool TellProfile(const Account& account, const engine::GameServerObject& more);

    /// How many play, and how many presents wait for the account: clients ask for it now and then.
    void TellNumbers(const Account& account);

    /// Who may log in. The backend adds the accounts that it makes.
    Accounts& People() { return accounts_; }
    GameServerOptions& Options() { return options_; }
    /// For its port, for other sorts of broken lines, and to wait until something arrives.
    engine::MultiplayerServer& Network() { return network_; }

    /// The match in which the account has a seat, if any.
    MatchRoom* FindMatch(const Account& account);
    std::size_t Matches() const { return matches_.size(); }
    /// The account sits down at the table with this token, which is made when nobody waits there. None while it isn't
    /// here.
    MatchRoom* SitDown(const Account& account, const Table& table, const std::string& token);
    /// Leads friends to the account: to the table where it waits for them, or to the next one that it makes.
    std::string CodeFor(const Account& account);
    /// Somebody who isn't connected accepts an invitation. False when it doesn't hold any more.
    bool PlayWith(std::int64_t inviter, Account& invited);
    /// Anybody who plays here. Who is met at a table as a bot has an account from then on.
    Account* FindPerson(std::int64_t id);
    /// Whoever only waits at an open game, or has ended a match, comes when friends call.
    bool IsPlaying(std::int64_t account) const;
    std::vector<const Account*> ConnectedPeople() const;
    /// The players who are connected: at that table, or without one in the lobby.
    std::vector<const Account*> PeopleAt(const MatchRoom* match);
    /// Somebody who isn't connected comes to the lobby: others see them there.
    void AddLobbyGuest(const std::string& name, std::int64_t account);
    /// What they say.
    sandbox::Talks& Talks() { return *talks_; }

private:
    using Params = engine::GameServerObject;
    struct Request {
        engine::GameServerUserPtr user;
        std::string command;
        Params params;
        engine::GameServerRoomPtr room;
        Mishap mishap = Mishap::None;
    };
    /// A sort of match: all who want the same one once more find each other at one table.
    struct GameToRepeat {
        std::string mode, token;
        Table table;  ///< as it was before anybody raised the stake
    };
    /// Somebody calls friends first, and then makes the game.
    struct GameToCome {
        std::chrono::milliseconds expectedUntil{};
        std::set<std::int64_t> friends{};  ///< who have come early
    };
    struct LinkToFollow {
        const Account* host = nullptr;  ///< none: nobody has made the link
        std::chrono::milliseconds until{};
    };
    struct Guest {
        engine::GameServerUserPtr user;
        Account* account;
        Account told;  ///< as the client knows it
    };
    using Handler = void (GameServer::*)(const Request& request);

    engine::LoginAnswer OnLogin(const engine::LoginAttempt& attempt) override;
    void OnUserLoggedIn(const engine::GameServerUserPtr& user) override;
    void OnUserGone(const engine::GameServerUserPtr& user) override;
    void OnRequest(const engine::GameServerUserPtr& user, const std::string& command, const Params& params,
                   const engine::GameServerRoomPtr& room) override;

    void OnPing(const Request& request);
    void OnTimeServer(const Request& request);
    void OnClientReady(const Request& request);
    void OnPlay(const Request& request);
    void OnNewRoom(const Request& request);
    void OnJoinRoom(const Request& request);
    void OnVisitRoom(const Request& request);
    void OnInvite(const Request& request);
    void OnInviteResponse(const Request& request);
    void OnRepeat(const Request& request);
    void OnMatch(const Request& request);
    /// Whoever has come by one is asked to play with who made it.
    void FollowLink(const Account& account);
    void OnPlaceUnknown(const Request& request);
    void OnLobby(const Request& request);
    void OnListRanges(const Request& request);
    void OnInventory(const Request& request);
    void OnItems(const Request& request);
    void OnBuy(const Request& request);
    void OnChangeNickname(const Request& request);
    void OnHaveRewardAction(const Request& request);
    void OnProfile(const Request& request);
    void OnUserVariables(const Request& request);

    void Answer(const Request& request, const Params& params);
    void Refuse(const Request& request, const std::string& reason);
    Account& AccountOf(const engine::GameServerUser& user) { return *users_.at(user.id).account; }
    /// None while the player isn't here. Somebody who is here keeps the name that they came with.
    engine::GameServerUserPtr UserOf(const Account& account) const;
    /// What the players own changes in matches and at the backend.
    void TellChangedProfiles();
    void TellProfile(const engine::GameServerUser& user, const Params& more = {});
    Params ProfileOf(const Request& request);
    std::int64_t NextProfileVersion();
    WeekOfPlayer WeekOf(const Account& account) const;
    MatchRoom* FindMatch(const engine::GameServerRoom& room);
    /// With what comes back when the account leaves a table where it only waits.
    bool CanPay(const Account& account, std::int64_t bet);
    void EnterLobby(const engine::GameServerUserPtr& user, bool isBeforeMatch = false);
    void Sit(const engine::GameServerUserPtr& user, MatchRoom& match);
    bool IsAdmin(const Account& account);
    Params NumbersFor(const Account& account) const;
    /// False when the inviter has asked too many.
    bool Invite(const Account& inviter, Account& invited);
    /// In the lobby, or at a private table where nobody plays yet: the friend who calls may wait at another one.
    bool HasTimeForFriends(const Account& account);
    /// False while the invited isn't here.
    bool AskToPlay(const Account& inviter, const Account& invited);
    /// Who is lost as a guest is asked once more in the lobby, unless a link leads elsewhere.
    void AskBack(const Account& guest, const Account* host);
    const Account* FindHost(const std::string& code);
    /// Where the host waits for them; none without a free seat.
    MatchRoom* FindTableForFriends(const Account* host);
    GameToCome* FindGameToCome(const Account* host);
    /// For the next time that the account is in the lobby.
    void KeepLink(const Account& account, const Account* host);
    /// There is a table now for those who have followed a link before.
    void AskEarlyFriends(const Account& host);
    /// At the table where others wait for the same game, or at a new one.
    void SitAgain(const engine::GameServerUserPtr& user, const GameToRepeat& game);
    void CloseDeserted();
    MatchRoom* FindFreeTable(const std::string& mode, const std::string& token);
    /// Without a token the table is found only by who wants to play at it once more.
    MatchRoom& AddMatch(const std::string& mode, Table table, std::string token = {});
    /// Where the inviter waits, or a new one with the inviter at it. None when the invitation doesn't hold any more.
    MatchRoom* AcceptInvitation(const std::string& inviter, const Account& invited);
    void KeepGamesOpen();
    void LeaveRooms(const engine::GameServerUserPtr& user, bool isBeforeMatch = false);
    void Log(const std::string& line) const;

    GameServerOptions options_;
    engine::MultiplayerServer network_;
    Accounts accounts_;
    engine::GameServerRoomPtr lobby_;
    std::map<std::string, Command, std::less<>> commands_;
    std::map<std::int32_t, Guest> users_;
    std::map<std::int64_t, GameToRepeat> lastGames_;  ///< that each account sat down to
    std::map<std::string, std::int64_t, std::less<>> hostsByCode_;
    std::map<std::int64_t, LinkToFollow> linksToFollow_;  ///< by accounts that have come by them
    std::map<std::int64_t, GameToCome> gamesToCome_;      ///< by who makes them
    std::list<MatchRoom> matches_;
    static constexpr std::int32_t NoRoomYet = -1;
    /// Who has asked which account, and to which room.
    std::map<std::pair<std::string, std::int64_t>, std::int32_t> invitations_;
    FloodGuard invites_{10, std::chrono::seconds(30)};
    std::uint32_t lastMatch_;
    std::size_t nextOpenTable_ = 0;
    std::int64_t profileVersion_ = 0;
    std::unique_ptr<sandbox::Talks> talks_;
};

}  // namespace sandbox
