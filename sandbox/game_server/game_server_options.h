#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/game_server_object.h"
#include "engine/net/steady_clock.h"

namespace sandbox {

struct Account;
struct WeekOfPlayer;

/// A sort of match that players can sit down to.
struct Table {
    int seats = 2;
    bool pairs = false;
    std::int64_t bet = 100;               ///< what each player pays; the winners share it
    std::vector<int> rerollPrices{};      ///< in credits; none: the match has no re-rolls
    bool isTutorial = false;              ///< only for those who are led, with more time for each turn
    std::int64_t level = 1;               ///< from which on players may sit down
    std::string picture{};                ///< below the static content
    std::vector<std::string> stickers{};  ///< up to four more pictures on it
    bool hasHost = false;                 ///< whoever sat down first can call others and begin early
    bool isPrivate = false;               ///< only for those whom its host has invited: no bot sits down, either
    bool isFast = false;                  ///< half the time for each turn
    bool waitsForPeople = false;          ///< a bot sits there, and others only follow once a person has come
};

/// A match that has ended.
struct MatchReport {
    struct Player {
        std::int64_t account;
        std::string nickname;
        std::int64_t won;  ///< in coins
        bool isPerson;     ///< who stayed to the end
    };
    std::int64_t id;
    Table table;
    std::vector<Player> players;
};

std::map<std::string, Table> UsualTables();
/// How well bots play for such a stake, see rules::Bot: who plays for little wins now and then, also without much
/// thought.
double BotSkillFor(std::int64_t stake);
/// The tables of the games that are always open, see GameServerOptions::openGames.
std::vector<Table> OpenTables();

/// What can happen to a request, so that clients learn to live with it.
enum class Mishap {
    None,
    // Carried out, but the answer...
    AnswerIsLost,
    AnswerIsLate,  ///< by more than clients wait
    AnswerLacksParams,
    AnswerNamesOtherRoom,
    ConnectionBreaks,  ///< ... comes to nobody
    OpponentLeaves,    ///< ... comes, and a bot of the room leaves
    SpectatorLeaves,   ///< ... comes, and somebody has looked in for a moment
    // Not carried out
    StepIsOld,  ///< the match has gone on before the command arrived
    Refused,
    RefusedWithoutReason,
    // Only when asked for
    Ignored,     ///< without a word
    TableIsGone  ///< the player may sit down, and finds himself in the lobby again
};

inline std::int64_t StartOfSystemClock() {
    using namespace std::chrono;
    const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch());
    return (now - engine::SystemSteadyTime()).count();
}

struct GameServerOptions {
    /// 0 takes any free port. Without listening only clients of this very thread get in.
    int port = 0;
    bool listens = true;
    std::string zone = "Rudivirod";
    /// The same seed and the same requests make the same matches.
    std::uint32_t seed = 1;
    engine::SteadyClock clock = engine::SystemSteadyTime;
    /// When the clock showed 0, in milliseconds since 1970, UTC.
    std::int64_t clockStart = StartOfSystemClock();

    /// How long a player whose line broke stays at the table, so that the client can go on over a new one. With 0 it
    /// has to log in again.
    std::chrono::seconds resumeTime{0};

    /// Whoever comes with a new name and this password gets an account. Nothing: only the accounts that exist.
    std::optional<std::string> guestPassword = "guest";
    /// Where players come from who don't say so: "es". Empty: from nowhere.
    std::string country{};
    /// Who may do what players may not, by number, user name or nickname.
    std::vector<std::string> admins{};
    /// By the token with which a client asks for it.
    std::map<std::string, Table> tables = UsualTables();

    /// So many games wait for people to join them from the list of open games.
    int openGames = 0;

    /// Two guests of the lobby answer whoever speaks there, and write to those who are new.
    bool hasTalkativeGuests = false;
    /// The address of a picture: every minute the lobby hears what the house has written elsewhere, with that in it.
    std::string newsPicture;

    /// So many of those who live here are everybody's friends.
    int friendsOfAll = 2;
    /// They come and go, and others ask for friendship.
    bool hasLivelyFriends = false;
    /// Hears of invitations to those who aren't connected.
    std::function<void(const Account& inviter, const Account& invited)> absentInvited{};
    /// Whether somebody may write to another player, or invite them. Nothing: everybody may.
    std::function<bool(std::int64_t from, std::int64_t to)> mayReach{};

    /// Of a table that the first person to come sits down on; whoever follows takes the next free one.
    int firstSeat = 0;

    /// Who comes new, as a guest, is led by the hand through the first match.
    bool leadsNewGuests = false;
    /// The login of a new player says with what coins they begin, for which older lobbies have a popup.
    bool greetsNewPlayers = false;

    std::chrono::milliseconds turnTime{20'000};
    std::chrono::milliseconds rerollTime{5'000};
    /// How long an empty seat waits for a person before a bot takes it.
    std::chrono::milliseconds botDelay{2'000};
    /// 1: bots act when people have seen what came before; 0: at once.
    double botPace = 1;

    /// Asked for each request whose answer clients wait for.
    std::function<Mishap(const std::string& command)> mishap{};
    /// Everybody in a room gets the variables that are meant for the player on turn.
    bool tellsVariablesToAll = false;

    /// What an account has for matches and the lobby, in the form in which clients read benefits. Nothing: no benefits.
    std::function<engine::GameServerArray(const Account& account)> benefits{};
    /// What friends compare, and cards tell. Nothing: all that the account has ever done.
    std::function<WeekOfPlayer(const Account& account)> thisWeek{};
    /// How many presents the account hasn't opened. Nothing: there are none.
    std::function<int(const Account& account)> waitingGifts{};
    /// Hears of each person whose match begins: what comes along has to be paid for.
    std::function<void(Account& account)> matchStarted{};
    /// What such a reward of a match becomes for the account, by the currency's name. Nothing: it stays as it is.
    std::function<std::int64_t(const Account& account, const std::string& currency, std::int64_t reward)>
        raisedReward{};
    /// Pays what the next level brings that the account hasn't had yet, and tells of it.
    std::function<void(Account& account)> levelReached{};
    /// Hear of everybody who had a seat to the end of a match.
    std::vector<std::function<void(const Account& account, bool hasWon)>> matchEnded{};
    std::function<void(const MatchReport& match)> matchReported{};
    /// Somebody has come, and can be told what happened meanwhile.
    std::vector<std::function<void(const Account& account)>> hasCome{};
    /// Somebody isn't here any more, and may not have been for a while: a line can fall silent without a word.
    std::vector<std::function<void(const Account& account)>> hasGone{};
    /// Hear of players who have sent another one's pawn home, before the room does.
    std::vector<std::function<void(const Account& account)>> pawnCaptured{};

    /// Gets a line for each event of note; never a password, a token or what a command carried.
    std::function<void(const std::string& line)> log{};

    /// The server's time as clients know it.
    std::int64_t UnixTime() const { return clockStart + clock().count(); }
    /// The steady clock stands still while the computer sleeps. Clients reckon with the difference that there was at
    /// their login: had it grown by a turn's time, each match would begin without them. Time never runs back.
    void CatchUp(std::int64_t start = StartOfSystemClock()) {
        constexpr std::int64_t Nap = 1'000;
        if (start - clockStart > Nap) clockStart = start;
    }
    /// Whether something is so many milliseconds old. So is what lies ahead: this computer's clock was wrong then.
    bool IsOlder(std::int64_t time, std::int64_t period) const {
        const std::int64_t age = UnixTime() - time;
        return age < 0 || age >= period;
    }
};

}  // namespace sandbox
