/*
 * Plays random evenings of five friends on a sandbox server and compares the server's books with a
 * model of its own. Spend draws a friend and a deed, runs it, lets time pass in Live and then
 * calls Check. While time passes, Listen answers the clients' events, and the server's two match
 * callbacks move the coins that the model expects. Deeds, pauses and answers are drawn from one
 * seeded generator, so an added, dropped or reordered draw changes the rest of the evening. The
 * story gathered on the way is printed on failure.
 */
#include <algorithm>
#include <set>

#include "engine/base/random.h"
#include "sandbox/game_server/random_mishaps.h"
#include "tests/sandbox/server_with_players.h"

namespace sandbox {
namespace {

using std::chrono::minutes;
using std::chrono::seconds;

/// Friends sit down, get lost, come back, follow links, invite, leave and play again in any order. The same seed makes
/// the same evening.
class Evenings : public ServerWithPlayers {
protected:
    // What the test expects of one friend, kept apart from the server's account. The player
    // pointer doesn't own: the Player belongs to the fixture's list, and Live destroys those to
    // which no friend points any more.
    struct Friend {
        std::string name;
        Player* player = nullptr;         ///< none while the game is closed
        std::int64_t coins = 10'000;      ///< with those that lie at a table where nobody plays yet
        std::set<std::int64_t> stakes{};  ///< for which they have agreed to play since they were last free
        std::set<std::int64_t> known{};   ///< the same for the whole evening
        std::string code{};               ///< of the last link that they shared
        std::string inviter{};            ///< who has asked them last
        std::int32_t invitedTo = NoTable;
    };
    // The weight is a share of the sum over the table in which the deed stands, not a percentage.
    struct Deed {
        const char* name;
        int weight;
        void (Evenings::*run)(Friend&);
    };
    static constexpr std::int32_t NoTable = -1;

    // One fixture serves several evenings, so the generator, friends, story and starting time are
    // set anew before the server restarts.
    void Spend(std::uint32_t seed) {
        random_ = engine::Random(seed);
        friends_ = {{"ada"}, {"bob"}, {"dan"}, {"eve"}, {"kim"}};
        story_.clear();
        begin_ = now;
        // Odd seeds give 10 s to resume and even ones none; seeds divisible by three add mishaps
        // at 0.1. So 3 has both, 6 has mishaps without time to resume, and 1 has only the time.
        Restart({.seed = seed,
                 .resumeTime = seconds(seed % 2 ? 10 : 0),
                 .turnTime = seconds(5),
                 .botPace = 0,
                 .mishap = RandomMishaps(seed % 3 ? 0 : 0.1, seed),
                 .matchStarted = [this](const Account& account) { OnMatchStarted(account); },
                 .matchReported = [this](const MatchReport& match) { OnMatchReported(match); }});
        for (Friend& each : friends_) Come(each);
        // Stops at the first broken expectation, so that the story ends close to the deed that
        // broke it.
        for (int deed = 0; deed < 60 && !HasFailure(); ++deed) {
            DoSomething(friends_[std::size_t(random_.Below(int(friends_.size())))]);
            // Some pauses are shorter than the turn and resume times set above and some are
            // longer, so a friend may act in the midst of a turn or long after it.
            const milliseconds pauses[] = {milliseconds(50), seconds(1), seconds(5), seconds(30), minutes(3)};
            Live(pauses[std::size_t(random_.Below(int(std::size(pauses))))]);
            Check();
        }
        if (!HasFailure()) End();
        if (!HasFailure()) return;
        std::string story;
        for (const std::string& line : story_) story += "\n" + line;
        FAIL() << "The evening of seed " << seed << ":" << story;
    }

private:
    // Deeds

    void DoSomething(Friend& who) {
        // The weights add up to 39, so accepting, with 8, comes about once in five draws. A new
        // deed lowers the share of the others and changes what the known seeds play.
        static constexpr Deed Deeds[] = {{"sits down among strangers", 2, &Evenings::Play},
                                         {"makes a table", 4, &Evenings::Make},
                                         {"joins a friend's open table", 1, &Evenings::Join},
                                         {"invites", 3, &Evenings::Invite},
                                         {"accepts", 8, &Evenings::Accept},
                                         {"declines", 1, &Evenings::Decline},
                                         {"shares a link", 3, &Evenings::Share},
                                         {"plays again", 2, &Evenings::Repeat},
                                         {"and all at the table play again", 2, &Evenings::RepeatTogether},
                                         {"wants to begin", 3, &Evenings::Begin},
                                         {"goes to the lobby", 3, &Evenings::Leave},
                                         {"wants to begin, and leaves at once", 3, &Evenings::LeaveAtOnce},
                                         {"loses the line", 2, &Evenings::LoseLine},
                                         {"closes the game", 2, &Evenings::Close}};
        if (who.player && !who.player->client->IsConnected()) return;  // and will be in a moment
        static constexpr Deed Returns[] = {{"comes back", 2, &Evenings::Come},
                                           {"follows a link", 2, &Evenings::Follow}};
        const std::span<const Deed> possible = who.player ? std::span<const Deed>(Deeds) : Returns;
        int all = 0;
        for (const Deed& deed : possible) all += deed.weight;
        int chosen = random_.Below(all);
        // Takes weights off the draw until it falls below zero. With 7 drawn from the first table:
        // 5, 1, 0, then -3, which is "invites". As the draw is less than the sum, a deed is always
        // found.
        const auto deed = std::ranges::find_if(possible, [&](const Deed& each) { return (chosen -= each.weight) < 0; });
        // Has to come before the deed runs, because deeds add their details to the last line of
        // the story.
        Tell(who, deed->name);
        (this->*deed->run)(who);
    }

    void Come(Friend& who) { LogIn(who, ""); }
    void Follow(Friend& who) {
        const Friend& host = Other(who);
        story_.back() += " of " + host.name;
        LogIn(who, host.code);
        // Both tables are looked up after the login, since time passes in it and matches may begin
        // or end meanwhile.
        MatchRoom *const own = TableOf(who), *const table = TableOf(host);
        // The link can be expected to work at once for a friend who sits nowhere, or who waits at
        // another table that is private and still has room.
        const bool hasTime = !own || (own != table && own->TheTable().isPrivate && HasRoom(own));
        if (host.code.empty() || !who.player || !hasTime) return;
        if (HasRoom(table) && table->Host())
            EXPECT_EQ(who.inviter, host.name) << "is found by the link";
        else
            EXPECT_TRUE(who.player->Answer("room.match")) << "learns what has become of the link";
    }
    void LogIn(Friend& who, const std::string& code) {
        // Cleared before time passes: an invitation that arrives during the login is noted by
        // Listen and must survive.
        who.inviter.clear();
        MatchRoom* const match = TableOf(who);
        // The agreed stakes are kept by a friend whose match is running or who hosts the table, as
        // that stake may still be played for. For others, what they agreed to earlier no longer
        // counts.
        if (!match || (match->Host() != &AccountOf(who) && !match->IsRunning())) who.stakes.clear();
        players.push_back(std::make_unique<Player>(*server, who.name, "guest", GameServerObject{{"kwMatch", code}}));
        who.player = players.back().get();
        Live(milliseconds(100));
        // The line may be lost while time passes, and Lose then clears the pointer.
        if (!who.player) return;
        who.player->Send("lobby.clientready");
        Live(milliseconds(100));
    }

    void Play(Friend& who) {
        Agree(who, 100);
        who.player->Send("room.play", {{"mode", "tandrelRudivirod"},
                                       {"TANDRELRUDIVIROD_ROOM_TOKEN", random_.Below(2) ? "TWO" : "THREE"}});
    }
    void Make(Friend& who) {
        // Two lost stakes of 4,000 leave 2,000 of the first 10,000, so friends can run short.
        // Accept and RepeatTogether look at the money before they expect a meeting.
        const std::int64_t stakes[] = {200, 300, 4'000}, stake = stakes[random_.Below(3)];
        const std::int32_t seats = random_.Between(2, 4);
        const bool isPrivate = random_.Below(2);
        GameServerObject table{{"numUsers", seats}, {"coinsl", stake}, {"private", isPrivate}};
        story_.back() += " for " + std::to_string(seats) + (isPrivate ? ", private" : "");
        if (random_.Below(2)) {
            const std::string& name = Other(who).name;
            table.Put("invitees", Texts{name});
            story_.back() += ", and invites " + name;
        }
        Agree(who, stake);
        who.player->Send("room.new", table);
    }
    void Join(Friend& who) {
        const Friend& host = Other(who);
        MatchRoom* const table = TableOf(host);
        story_.back() += ", that of " + host.name;
        if (!table || !table->IsOpen()) return;
        Agree(who, table->Bet());
        who.player->Send("room.join", {{"nameRoom", table->Room()->name}});
    }
    void Invite(Friend& who) {
        const std::string& name = Other(who).name;
        story_.back() += " " + name;
        who.player->Send("room.invite", {{"invitees", Texts{name}}});
    }
    void Accept(Friend& who) {
        if (who.inviter.empty()) return;
        // The exchange empties the inviter, so one invitation is answered once.
        Friend& host = *std::ranges::find(friends_, std::exchange(who.inviter, ""), &Friend::name);
        story_.back() += " what " + host.name + " has asked";
        const std::int64_t stake = who.player->Answer("room.invite").GetLong("coinsl");
        MatchRoom* const table = CallsTo(host.name);
        const std::int32_t id = table ? table->Room()->id : NoTable;
        MatchRoom* const own = TableOf(who);
        // Worked out before the answer is sent, because the answer changes the tables. The inviter
        // may have moved since the invitation was heard, hence the comparison of ids. If there was
        // no table then and is none now, the ids agree, but HasRoom refuses the null table and no
        // meeting is expected.
        const bool isPossible = (!own || !own->IsRunning()) && id == who.invitedTo && host.player && HasRoom(table) &&
                                std::min(MoneyOf(who), MoneyOf(host)) >= stake;
        Agree(who, stake);
        if (!table) Agree(host, stake);  // who has asked from the lobby, or from the results of a match
        Answer(who, host, true);
        Live(milliseconds(50));
        if (isPossible) EXPECT_TRUE(TableOf(who) && TableOf(who) == TableOf(host)) << "finds the friend";
    }
    void Decline(Friend& who) {
        if (!who.inviter.empty()) Answer(who, *std::ranges::find(friends_, who.inviter, &Friend::name), false);
        who.inviter.clear();
    }
    void Answer(Friend& who, const Friend& inviter, bool accepts) {
        who.player->Send("room.inviteresponse", {{"inviter", inviter.name}, {"response", accepts}});
    }
    // The code stays until the friend shares again, so Follow may come with a link to a table long
    // gone.
    void Share(Friend& who) { who.code = server->CodeFor(AccountOf(who)); }
    void Repeat(Friend& who) {
        // The message names no stake, so whatever the friend has agreed to during the evening
        // counts as agreed again.
        who.stakes = who.known;
        who.player->Send("room.repeat");
    }
    void RepeatTogether(Friend& who) {
        MatchRoom* const before = TableOf(who);
        // Gathered before anybody repeats, since the first one to do so may leave the table by
        // which the others are found. If the friend sits nowhere the list stays empty, and neither
        // loop below touches its first element.
        std::vector<Friend*> all;
        for (Friend& each : friends_)
            if (before && TableOf(each) == before && each.player && MoneyOf(each) >= before->Bet())
                all.push_back(&each);
        for (Friend* const each : all) {
            Repeat(*each);
            Live(milliseconds(50));
        }
        for (const Friend* const each : all)
            EXPECT_TRUE(TableOf(*each) == TableOf(*all[0]) || !HasRoom(TableOf(*all[0]))) << "meets the others again";
    }
    void Begin(Friend& who) {
        if (who.player->IsPlaying()) who.player->Ask("game.start");
    }
    void Leave(Friend& who) { who.player->Send("room.lobby"); }
    /// On a dead line the word that begins the match and the way out come together, and that one twice. Whoever knew of
    /// no match gets the stake back, once.
    void LeaveAtOnce(Friend& who) {
        const std::int64_t stake = AccountOf(who).stake;
        Begin(who);
        for (int i = 0; i < 2; ++i) who.player->Send("room.lobby", {{"notPlaying", true}});
        Live(milliseconds(50));
        // With 10,000 coins and a stake of 300, the start of the match lowers the model to 9,700.
        // If the server then returns the stake, the difference is 300; returned twice it would be
        // 600 and fail.
        const std::int64_t back = MoneyOf(who) - who.coins;
        EXPECT_TRUE(back == 0 || back == stake);
        // The model has to follow the refund, or the next Check would find the coins unequal.
        who.coins += back;
    }
    void LoseLine(Friend& who) {
        if (const auto user = server->Network().FindUser(who.name)) server->Network().Cut(*user);
    }
    void Close(Friend& who) {
        who.player->client->Disconnect();
        who.player = nullptr;
    }

    // What clients do by themselves

    void Live(milliseconds time) {
        // Longer pauses go in coarser steps: 50 ms in steps of 10 ms, 30 s in steps of 1.5 s, and
        // 3 minutes in steps of 5 s, the upper bound.
        step = std::clamp(time / 20, milliseconds(10), milliseconds(5'000));
        const auto end = now + time;
        // The condition also does work: whenever it is asked, the clients hear and answer what has
        // arrived.
        const auto isOver = [&] {
            for (Friend& each : friends_) Listen(each);
            return now >= end;
        };
        // The limit lies 10 s beyond the end, so that the condition and not the limit ends the
        // wait.
        Until(isOver, time + seconds(10));
        // Players are destroyed here and not in Lose, which is called in the midst of a loop over
        // what that same player has heard.
        std::erase_if(players, [this](const auto& player) {
            return std::ranges::find(friends_, player.get(), &Friend::player) == friends_.end();
        });
    }
    void Listen(Friend& who) {
        if (!who.player) return;
        for (const std::string& event : who.player->Heard()) {
            if (event == "connectionLost") return Lose(who);
            if (event == "roomJoin" && who.player->IsPlaying()) who.player->Ask("game.clientReady", {{"id", 1}});
            // Says yes three times out of four.
            if (event == "game.start") who.player->Ask("game.confirm", {{"confirm", random_.Below(4) > 0}});
            if (event == "room.invite") {
                who.inviter = who.player->Answer(event).GetString("inviter");
                const MatchRoom* const table = CallsTo(who.inviter);
                // Remembers where the inviter sits now, for Accept to compare with later.
                who.invitedTo = table ? table->Room()->id : NoTable;
            }
        }
    }
    void Lose(Friend& who) {
        Tell(who, "is lost");
        who.player = nullptr;
    }

    // What must always hold

    void OnMatchStarted(const Account& account) {
        Friend& who = *std::ranges::find(friends_, account.nickname, &Friend::name);
        EXPECT_TRUE(who.stakes.contains(account.stake)) << who.name << " hasn't agreed to play for " << account.stake;
        // From here on MoneyOf no longer counts the stake, so the model gives it up at the same
        // moment.
        who.coins -= account.stake;
        Shorten(server->FindMatch(account)->TheMatch());
    }
    void OnMatchReported(const MatchReport& match) {
        // Winnings are added whole, as the stake went at the start: 10,000 less 200, then 400 won,
        // makes 10,200. Players who are none of the friends match no name and are passed over.
        for (const auto& player : match.players)
            for (Friend& who : friends_)
                if (who.name == player.nickname) who.coins += player.won;
    }

    void Check() {
        for (const Friend& who : friends_) {
            SCOPED_TRACE(who.name);
            const Account& account = AccountOf(who);
            MatchRoom* const match = TableOf(who);
            EXPECT_EQ(MoneyOf(who), who.coins);
            EXPECT_EQ(account.stake, match && !match->TheMatch().HasEnded() ? match->Bet() : 0) << "at one table";
            // What the client believes is compared only while it is connected; a cut one can't
            // have heard the latest.
            if (who.player && who.player->client->IsConnected()) {
                EXPECT_EQ(who.player->IsPlaying(), match != nullptr);
                if (!who.player->IsPlaying() || !match) continue;
                EXPECT_EQ(who.player->client->LastJoinedRoom()->id, match->Room()->id);
                const bool isHost =
                    who.player->Variable<GameServerObject>("r").GetInt("o") == who.player->client->MySelf()->id;
                // The host is compared only while the table waits for its match to begin.
                if (IsWaiting(match)) EXPECT_EQ(isHost, match->Host() == &account);
            }
            if (match) EXPECT_LE(match->People().size(), std::size_t(match->Room()->maxUsers));
        }
    }
    /// Bots finish what has begun, and whoever waits does so among friends who can begin.
    void End() {
        Tell(friends_[0], "and the others do nothing more");
        Live(minutes(25));
        Check();
        for (const Friend& who : friends_) {
            MatchRoom* const match = TableOf(who);
            if (match && IsWaiting(match))
                EXPECT_TRUE(match->TheTable().isPrivate && match->Host()) << who.name << " waits for ever";
        }
        for (Friend& who : friends_)
            if (who.player) Close(who);
        // With the clients closed, the matches have to end by themselves. The last Check then
        // expects no stake held anywhere.
        Until([this] { return server->Matches() == 0; }, minutes(60));
        Check();
    }

    // Who is who

    const Account& AccountOf(const Friend& who) const { return *server->People().Find(who.name); }
    MatchRoom* TableOf(const Friend& who) const { return server->FindMatch(AccountOf(who)); }
    /// None where the match is over: they meet at a new one.
    MatchRoom* CallsTo(const std::string& inviter) const {
        MatchRoom* const match = server->FindMatch(*server->People().FindByNickname(inviter));
        return match && match->TheMatch().HasEnded() ? nullptr : match;
    }
    std::int64_t MoneyOf(const Friend& who) const {
        MatchRoom* const match = TableOf(who);
        // A stake at a waiting table still counts as the friend's: 9,700 coins and 300 staked are
        // 10,000. Once the match runs it is 9,700, as OnMatchStarted has it.
        return AccountOf(who).coins + (match && match->IsRunning() ? 0 : AccountOf(who).stake);
    }
    /// Of those who are there and whoever has made the table.
    bool HasRoom(MatchRoom* table) const {
        // A host whose game is closed still takes up a seat: at a table for three with two present
        // and the host away, 2 + 1 leaves no room.
        const auto awaited = std::ranges::count_if(
            friends_, [&](const Friend& each) { return !each.player && table && table->Host() == &AccountOf(each); });
        return table && IsWaiting(table) &&
               std::int32_t(table->Room()->users.size()) + awaited < table->Room()->maxUsers;
    }
    // Needs a table; callers rule out null first.
    static bool IsWaiting(MatchRoom* match) { return match->TheMatch().Current().state == rules::State::NewGame; }
    // Call it before sending whatever may start a match, because OnMatchStarted looks the stake
    // up.
    static void Agree(Friend& who, std::int64_t stake) {
        who.stakes.insert(stake);
        who.known.insert(stake);
    }
    Friend& Other(const Friend& who) {
        // Draws among the first four; whoever draws themselves gets the last. For dan, third of
        // five, 2 becomes kim and 0, 1 and 3 stand, so the four others are equally likely. The
        // argument must be an element of the list and not a copy, as addresses are compared.
        Friend& other = friends_[std::size_t(random_.Below(int(friends_.size()) - 1))];
        return &other == &who ? friends_.back() : other;
    }
    void Tell(const Friend& who, const std::string& what) {
        story_.push_back(std::to_string((now - begin_).count() / 1'000) + " s: " + who.name + " " + what);
    }

    engine::Random random_{0};
    std::vector<Friend> friends_;
    Texts story_;
    milliseconds begin_{};
};

TEST_F(Evenings, GoWellWhateverFriendsDo) {
    // Seeds 1 to 6 already cover the four settings of resume time and mishaps; the loop ends with
    // the first evening that fails.
    for (std::uint32_t seed = 1; seed <= 8 && !HasFailure(); ++seed) Spend(seed);
}

}  // namespace
}  // namespace sandbox
