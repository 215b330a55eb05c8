#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/multiplayer_server.h"
#include "sandbox/game_server/accounts.h"
#include "sandbox/game_server/game_server_options.h"
#include "sandbox/game_server/match_payout.h"
#include "sandbox/game_server/match_records.h"
#include "sandbox/game_server/proposal.h"
#include "sandbox/rules/bot.h"

namespace sandbox {

/// One match at the game server: its room, who sits in it, what they ask for and what the clock makes happen.
///
/// The match starts when every seat is taken and every client has loaded its screen; bots take the seats that nobody
/// wants. A player who loses the connection keeps the seat, which is played for him once his time has run out. A player
/// who leaves gives it up to a bot for good.
class MatchRoom {
public:
    /// The mode is what clients call the game, the token that by which they ask for the table.
    MatchRoom(engine::MultiplayerServer& network, const GameServerOptions& options, std::string mode, std::string token,
              Table table, std::uint32_t seed);
    ~MatchRoom();
    MatchRoom(const MatchRoom&) = delete;
    MatchRoom& operator=(const MatchRoom&) = delete;

    static constexpr std::int64_t Nobody = -1;  ///< in place of an account

    const engine::GameServerRoomPtr& Room() const { return room_; }
    rules::Match& TheMatch() { return match_; }
    const rules::Match& TheMatch() const { return match_; }

    const std::string& Mode() const { return mode_; }
    const std::string& Token() const { return token_; }
    const Table& TheTable() const { return table_; }
    bool IsFor(const std::string& mode, const std::string& token) const { return mode_ == mode && token_ == token; }
    bool HasFreeSeat() const;
    /// Anybody may find it among the open games.
    bool IsOpen() const { return HasFreeSeat() && !table_.isPrivate; }
    /// Not only bots, who wait for somebody to play with.
    bool HasPeople() const;
    std::int64_t Bet() const { return table_.bet; }
    /// None at tables of strangers.
    const Account* Host() const;
    /// Whether the account has a seat here, be it present or not.
    bool HasSeatOf(const Account& account) const;
    /// What everybody may know of the player with this id, a bot too; none for a stranger.
    std::optional<Account> FindPlayer(std::int64_t id) const;
    /// Who sits there under this id; none for a stranger, and for somebody who isn't here.
    engine::GameServerUserPtr UserOf(std::int64_t id) const;
    /// Who has played here. Strangers may have no account.
    std::vector<std::int64_t> People() const;
    /// Who sits opposite the account in a match of pairs, or has left that seat; none else.
    std::int64_t PartnerOf(const Account& account) const;
    /// The players whose seats nobody ever had.
    std::vector<Account> Bots() const;
    /// Who takes such seats, by the id that they have at each table; none for that of anybody else.
    static std::optional<Account> FindStranger(std::int64_t id);
    /// It has begun, and isn't over.
    bool IsRunning() const { return HasStarted() && !match_.HasEnded(); }
    /// Somebody is still expected: bots wait as long as if a person had just sat down.
    void KeepBotsAway() { botComesAt_ = options_.clock() + std::max(options_.botDelay, patience_); }
    /// Somebody is called who may need so long to come.
    void Await(std::chrono::milliseconds patience) {
        patience_ = std::max(patience_, patience);
        KeepBotsAway();
    }
    /// Nobody is here or could come back.
    bool IsDeserted() const;

    /// Takes a free seat, or the one that the account has. Former partners sit face to face again.
    void Join(const engine::GameServerUserPtr& user, Account& account, std::int64_t partner = Nobody);
    /// Somebody who isn't connected sits down, and a bot plays for them.
    void Seat(const Account& account);
    /// `isBeforeMatch`: as far as the player knew, whose line may be dead.
    void Leave(const engine::GameServerUser& user, bool isBeforeMatch = false);
    /// Before the match only the host keeps the seat: guests may want to play something else by the time they are back.
    void LoseConnection(const engine::GameServerUser& user);
    /// Who plays with friends writes to them in another program, which may put the game to sleep.
    static constexpr std::chrono::minutes TimeToComeBack{10};
    /// One of the bots leaves, as a person might.
    void LetBotLeave();
    /// Somebody comes to watch and leaves at once.
    void LetSpectatorLookIn();

    /// What to answer a command of the room, if it is answered at all.
    std::optional<engine::GameServerObject> Handle(const engine::GameServerUser& user, const std::string& command,
                                                   const engine::GameServerObject& params);

    /// Does what is due by now.
    void Update();

private:
    using Milliseconds = std::chrono::milliseconds;
    using Params = engine::GameServerObject;
    using Answer = std::optional<engine::GameServerObject>;

    struct Player {
        int zone = -1;
        std::int64_t id = -1;
        std::string nickname{};
        std::int64_t level = 1;            ///< of a bot
        Account* account = nullptr;        ///< none for a bot
        engine::GameServerUserPtr user{};  ///< none while the connection is lost, and when the player has left
        bool isReady = false;
        bool isAbsent = false;
        bool hasLeft = false;
        bool hasPlayed = false;  ///< has been heard since the match began, or was played for
        bool canAcceptWin = false;
        bool isHost = false;
        DoubleOrNothing winnings{};
        std::int64_t partner = Nobody;  ///< in the match before

        bool IsPerson() const { return account && !hasLeft; }
        bool IsPlayedByServer() const { return !IsPerson() || isAbsent; }
    };
    struct Command {
        Answer (MatchRoom::*run)(Player&, const Params&);
        bool needsStep = true;
    };

    bool HasStarted() const { return match_.Current().state != rules::State::NewGame; }
    Player* FindPlayer(const engine::GameServerUser& user);
    bool IsOnTurn(const Player& player) const { return player.zone == match_.Current().zoneOnTurn; }
    Player& OnTurn();

    void TakeSeat(Player player);
    /// The seat opposite somebody whose former partner may still come is the last that others take.
    int ChooseZone(const Player& player) const;
    void Welcome(const Player& player);
    void AddBot();
    void FillWithBots();
    void GiveUp(Player& player, bool isBeforeMatch = false);
    /// When there is none, it is whoever has waited for longest.
    void ChooseHost();
    void StartWhenReady();

    Answer OnClientReady(Player& player, const Params& params);
    Answer OnStart(Player& player, const Params& params);
    Answer OnConfirmStart(Player& player, const Params& params);
    Answer OnPartner(Player& player, const Params& params);
    Answer OnRolledDice(Player& player, const Params& params);
    Answer OnAcceptDice(Player& player, const Params& params);
    Answer OnMove(Player& player, const Params& params);
    Answer OnEndTurn(Player& player, const Params& params);
    Answer OnManualAbsent(Player& player, const Params& params);
    Answer OnAcceptWin(Player& player, const Params& params);
    Answer OnDestroyRookie(Player& player, const Params& params);
    Answer OnIncreaseBet(Player& player, const Params& params);
    Answer OnIncreaseBetResponse(Player& player, const Params& params);
    Answer OnDoubleOrNothingStatus(Player& player, const Params& params);
    Answer OnDoubleOrNothing(Player& player, const Params& params);
    Answer AnswerAction(const Player& player, rules::Refusal refusal);

    void SetAbsent(Player& player, bool isAbsent);
    /// The players who have to agree to what this one proposes.
    std::vector<Proposal::Voice> VoicesBeside(const Player& player, bool alsoBots) const;
    void AnswerBetRaise(const Player& player, bool accepts);
    /// Everybody who is still here pays, or nobody: some may have spent their coins meanwhile.
    void RaiseBet();
    /// Not everybody has answered, and nobody will any more.
    void EndBetRaise();
    void PublishBetRaise();
    void PublishAction();
    void PublishAutoMove(bool turnStarts);
    void PublishPlayers();
    void PublishWhoWaits();
    void PublishReady();
    void TellOffers(const Player& player, bool available, bool remaining);
    std::int64_t Pot() const { return table_.bet * table_.seats - missing_; }
    std::int64_t Prize() const { return Pot() / (table_.pairs ? 2 : 1); }
    void PayWinners();
    engine::GameServerObject RoomRecord() const;
    engine::GameServerObject PlayerRecord(const Player& player) const;
    engine::GameServerObject AbsenceRecord(const Player& player) const;
    /// Who learns gets more time.
    Milliseconds TurnTime() const {
        return table_.isTutorial ? options_.turnTime * 3 : table_.isFast ? options_.turnTime / 2 : options_.turnTime;
    }
    engine::GameServerObject TimerRecord(Milliseconds duration, bool isReroll = false) const;

    engine::MultiplayerServer& network_;
    const GameServerOptions& options_;
    std::string mode_;
    std::string token_;
    Table table_;
    rules::Match match_;
    std::uint32_t seed_;
    rules::Bot bot_;
    engine::Random luck_;  ///< of those who stake their winnings
    MatchRecords records_;
    engine::GameServerRoomPtr room_;
    std::vector<Player> players_;
    engine::GameServerObject results_ = nullptr;  ///< none until the match has ended
    bool isAutoMove_ = false;
    Proposal earlyStart_;       ///< to begin before all seats are taken
    Proposal betRaise_;         ///< to play for twice the bet
    std::int64_t missing_ = 0;  ///< in the pot, of those who have left
    Milliseconds botsAnswerAt_{0}, betRaiseEndsAt_{0};
    Milliseconds patience_{0}, botComesAt_;
    Milliseconds hostAwaitedUntil_{0};  ///< who was lost before the match
    Milliseconds botActsAt_{0};
    Milliseconds turnEndsAt_{0};
};

}  // namespace sandbox
