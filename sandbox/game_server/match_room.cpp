#include "sandbox/game_server/match_room.h"

#include <algorithm>
#include <map>

#include "sandbox/game_server/account_records.h"
#include "sandbox/game_server/match_pace.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using rules::Refusal;

namespace {

/// Clients say themselves when their time is up. This long after it the server no longer waits for them to.
constexpr std::chrono::milliseconds kMercy{5'000};
/// Bots think about a higher bet for so long.
constexpr std::chrono::milliseconds kTimeToThink{1'500};
/// People are shown the question for so long.
constexpr std::chrono::milliseconds kTimeToAgree{180'000};

constexpr const char* kBotNames[] = {"Nia",   "Timo",   "Ruth",  "Otto",  "Amira", "Joris", "Paula",  "Kwame",
                                     "Selma", "Edwin",  "Livia", "Tarek", "Greta", "Mateo", "Yuki",   "Anton",
                                     "Carla", "Idris",  "Signe", "Pavel", "Leyla", "Luca",  "Halina", "Samir",
                                     "Elif",  "Gaspar", "Maren", "Tomas", "Zofia", "Rafael"};
/// Accounts of people stay far below.
constexpr std::int64_t kFirstBotId = 1'000'000'000;

rules::MatchOptions MatchOptionsOf(const std::string& mode, const Table& table, std::uint32_t seed) {
    return {.game = mode == "tandrelLudo" ? rules::Game::Ludo : rules::Game::Rudivirod,
            .seats = table.seats,
            .pairs = table.pairs,
            .firstSeat = static_cast<int>(seed % 4),
            .rerollPrices = table.rerollPrices};
}

GameServerObject Refuse(const std::string& reason) { return {{"error", GameServerObject{{"message", reason}}}}; }

const char* ReasonOf(Refusal refusal) {
    switch (refusal) {
        case Refusal::NotOnTurn:
            return "It is another player's turn";
        case Refusal::WrongState:
            return "This is not possible now";
        case Refusal::NoSuchRoll:
            return "There is no such roll";
        case Refusal::NotOffered:
            return "This pawn can't move like that";
        case Refusal::None:
            break;
    }
    return "";
}

int IntOf(const GameServerObject& params, std::string_view key) {
    const auto* value = params.Find<std::int32_t>(key);
    return value ? *value : -1;
}

}  // namespace

MatchRoom::MatchRoom(engine::MultiplayerServer& network, const GameServerOptions& options, std::string mode,
                     std::string token, Table table, std::uint32_t seed)
    : network_(network),
      options_(options),
      mode_(std::move(mode)),
      token_(std::move(token)),
      table_(std::move(table)),
      match_(MatchOptionsOf(mode_, table_, seed), rules::Dice(seed)),
      seed_(seed),
      bot_(seed, BotSkillFor(table_.bet)),
      luck_(~std::uint64_t(seed)),  // not that of the dice, here or at the next table
      records_(match_) {
    KeepBotsAway();
    // Clients read them in this order.
    room_ = network_.CreateRoom(
        mode_ + " " + std::to_string(seed), table_.isPrivate ? "private" : "game", true, table_.seats,
        {{"r", RoomRecord()},
         {"$GS", "NEW"},
         {"config", GameServerObject{{"pairs", table_.pairs}, {"rerollEnabled", !table_.rerollPrices.empty()}}},
         {"step", match_.Current().step},
         {"board", records_.Board()},
         {"status", records_.Status()},
         {"lastTurnTimer", TimerRecord(TurnTime())},
         {"autoMove", isAutoMove_}});
    if (table_.waitsForPeople) AddBot();
}

bool MatchRoom::HasPeople() const {
    return std::any_of(players_.begin(), players_.end(), [](const Player& player) { return player.IsPerson(); });
}

MatchRoom::~MatchRoom() {
    for (const Player& player : players_) {
        if (!player.account && player.user) network_.RemoveUser(*player.user);
    }
    network_.RemoveRoom(*room_);
}

// Seats

bool MatchRoom::HasFreeSeat() const { return !HasStarted() && static_cast<int>(players_.size()) < table_.seats; }

bool MatchRoom::HasSeatOf(const Account& account) const {
    return std::any_of(players_.begin(), players_.end(),
                       [&account](const Player& player) { return player.account == &account && player.IsPerson(); });
}

bool MatchRoom::IsDeserted() const {
    if (table_.waitsForPeople && !HasStarted()) return false;
    return std::none_of(players_.begin(), players_.end(), [this](const Player& player) {
        return player.IsPerson() && (player.user || !match_.HasEnded());
    });
}

MatchRoom::Player* MatchRoom::FindPlayer(const engine::GameServerUser& user) {
    const auto found = std::find_if(players_.begin(), players_.end(), [&user](const Player& player) {
        return player.user && player.user->id == user.id;
    });
    return found == players_.end() ? nullptr : &*found;
}

std::optional<Account> MatchRoom::FindPlayer(std::int64_t id) const {
    for (const Player& player : players_) {
        if (player.id != id) continue;
        return player.account ? *player.account
                              : Account{.id = id, .user = player.nickname, .nickname = player.nickname};
    }
    return std::nullopt;
}

engine::GameServerUserPtr MatchRoom::UserOf(std::int64_t id) const {
    const auto player = std::ranges::find(players_, id, &Player::id);
    return player == players_.end() ? nullptr : player->user;
}

std::vector<std::int64_t> MatchRoom::People() const {
    std::vector<std::int64_t> people;
    for (const Player& player : players_) people.push_back(player.id);
    return people;
}

std::int64_t MatchRoom::PartnerOf(const Account& account) const {
    const auto own = std::ranges::find(players_, &account, &Player::account);
    const auto zone = own == players_.end() ? std::nullopt : match_.SeatOf(own->zone)->partner;
    const auto partner = zone ? std::ranges::find(players_, *zone, &Player::zone) : players_.end();
    return partner == players_.end() ? Nobody : partner->id;
}

std::vector<Account> MatchRoom::Bots() const {
    std::vector<Account> bots;
    for (const Player& player : players_)
        if (!player.account) bots.push_back(*FindPlayer(player.id));
    return bots;
}

/// Earlier versions gave them other ids at each table, however high: whoever is a friend by one has a name, too.
std::optional<Account> MatchRoom::FindStranger(std::int64_t id) {
    if (id < kFirstBotId) return std::nullopt;
    const std::string name = kBotNames[std::size_t(id - kFirstBotId) % std::size(kBotNames)];
    return Account{.id = id, .user = name, .nickname = name};
}

MatchRoom::Player& MatchRoom::OnTurn() {
    return *std::find_if(players_.begin(), players_.end(), [this](const Player& player) { return IsOnTurn(player); });
}

void MatchRoom::Join(const engine::GameServerUserPtr& user, Account& account, std::int64_t partner) {
    const auto seat = std::find_if(players_.begin(), players_.end(),
                                   [&account](const Player& player) { return player.account == &account; });
    if (seat == players_.end())
        return TakeSeat(
            {.id = account.id, .nickname = account.nickname, .account = &account, .user = user, .partner = partner});
    seat->user = user;
    if (seat->isHost) network_.SetRoomVariables(*room_, {{"r", RoomRecord()}});
    Welcome(*seat);
    if (!HasStarted()) return StartWhenReady();
    if (IsOnTurn(*seat)) TellOffers(*seat, true, true);
    if (results_) network_.Send(*user, "winners", results_, room_);
}

const Account* MatchRoom::Host() const {
    const auto host = std::ranges::find(players_, true, &Player::isHost);
    return host == players_.end() ? nullptr : host->account;
}

void MatchRoom::ChooseHost() {
    const auto next = std::ranges::find_if(players_, [](const Player& each) { return each.account && each.user; });
    if (!table_.hasHost || Host() || next == players_.end()) return;
    next->isHost = true;
    network_.SetRoomVariables(*room_, {{"r", RoomRecord()}});
}

int MatchRoom::ChooseZone(const Player& player) const {
    std::vector<rules::Seat> seats(match_.Seats().begin(), match_.Seats().end());
    std::rotate(seats.begin(), seats.begin() + options_.firstSeat % int(seats.size()), seats.end());
    std::erase_if(seats, [this](const rules::Seat& seat) {
        return std::ranges::find(players_, seat.zone, &Player::zone) != players_.end();
    });
    const auto rank = [&](const rules::Seat& seat) {
        const auto opposite = std::ranges::find(players_, seat.partner.value_or(Nobody), &Player::zone);
        if (opposite == players_.end()) return 1;  // for the partner who may come, or for nobody yet
        if (opposite->id == player.partner || opposite->partner == player.id) return 0;
        return opposite->partner == Nobody ? 2 : 3;
    };
    return std::ranges::min_element(seats, {}, rank)->zone;
}

void MatchRoom::TakeSeat(Player player) {
    player.zone = ChooseZone(player);
    earlyStart_ = {};
    if (player.account) player.account->PayStake(table_.bet);  // else it could be spent before the match begins
    players_.push_back(std::move(player));
    ChooseHost();
    KeepBotsAway();
    Welcome(players_.back());
    network_.SendToRoom(room_, "newPlayer", PlayerRecord(players_.back()));
}

void MatchRoom::Welcome(const Player& player) {
    network_.JoinRoom(*player.user, *room_);
    PublishPlayers();
    network_.SetUserVariables(*player.user, {{"playerZone", player.zone}}, engine::MultiplayerServer::Audience::Owner);
}

/// Others at each table, and nobody twice at one.
void MatchRoom::AddBot() {
    constexpr std::size_t Step = 7;
    std::size_t number = seed_ * Step + players_.size();
    const auto next = [&number] { return *FindStranger(kFirstBotId + std::int64_t(number % std::size(kBotNames))); };
    const auto isHere = [&](const Player& player) {
        return player.id == next().id || player.nickname == next().nickname;
    };
    while (std::ranges::any_of(players_, isHere)) ++number;
    Seat(next());
}

void MatchRoom::FillWithBots() {
    while (HasFreeSeat()) AddBot();
}

void MatchRoom::Seat(const Account& account) {
    const auto user = network_.AddBot(account.nickname);
    network_.SetUserVariables(*user, PublicVariables(account.id, ""));
    TakeSeat({.id = account.id, .nickname = account.nickname, .level = account.Level(), .user = user, .isReady = true});
    PublishReady();
    StartWhenReady();
}

void MatchRoom::Leave(const engine::GameServerUser& user, bool isBeforeMatch) {
    network_.LeaveRoom(user, *room_);
    if (Player* const player = FindPlayer(user)) GiveUp(*player, isBeforeMatch);
}

void MatchRoom::LoseConnection(const engine::GameServerUser& user) {
    Player* const player = FindPlayer(user);
    const bool isKept = player && (IsRunning() || (player->isHost && !HasStarted()));
    if (!isKept) return Leave(user);
    player->user = nullptr;
    if (IsRunning()) return;
    hostAwaitedUntil_ = options_.clock() + (table_.isPrivate ? TimeToComeBack : patience_);
    KeepBotsAway();  // nobody could play with them, and a friend could no longer sit down
    PublishWhoWaits();
}

void MatchRoom::LetBotLeave() {
    const auto bot = std::find_if(players_.begin(), players_.end(),
                                  [](const Player& player) { return !player.account && player.user; });
    if (!IsRunning() || bot == players_.end()) return;
    network_.RemoveUser(*bot->user);
    GiveUp(*bot);
}

void MatchRoom::LetSpectatorLookIn() {
    const auto spectator = network_.AddBot("Ivo");
    network_.JoinRoom(*spectator, *room_, true);
    network_.RemoveUser(*spectator);
}

/// Whoever left the table before the match may be heard only when it runs. They get their stake back, but no longer
/// once they could know how it goes, whatever their client says; and nobody wins that stake.
void MatchRoom::GiveUp(Player& leaving, bool isBeforeMatch) {
    if (!HasStarted()) {
        if (leaving.account) leaving.account->TakeStakeBack();
        players_.erase(players_.begin() + (&leaving - players_.data()));
        return PublishWhoWaits();
    }
    leaving.hasLeft = true;
    leaving.user = nullptr;
    if (isBeforeMatch && IsRunning() && !leaving.hasPlayed) {
        missing_ += leaving.account->stake;
        leaving.account->TakeStakeBack();
        network_.SetRoomVariables(*room_, {{"r", RoomRecord()}});
    }
    if (leaving.account) leaving.account->stake = 0;
    if (!IsRunning()) return;
    if (players_.size() == 2) players_[&leaving == &players_[0] ? 1 : 0].canAcceptWin = true;
    if (betRaise_.IsWaiting() && betRaise_.Creator() == leaving.id) EndBetRaise();
    PublishPlayers();
    PublishAutoMove(false);
}

// Commands

std::optional<GameServerObject> MatchRoom::Handle(const engine::GameServerUser& user, const std::string& command,
                                                  const GameServerObject& params) {
    static const std::map<std::string_view, Command> commands{
        {"game.clientReady", {&MatchRoom::OnClientReady, false}},
        {"game.start", {&MatchRoom::OnStart, false}},
        {"game.confirm", {&MatchRoom::OnConfirmStart, false}},
        {"game.partner", {&MatchRoom::OnPartner, false}},
        {"game.manualAbsent", {&MatchRoom::OnManualAbsent, false}},
        {"game.acceptWin", {&MatchRoom::OnAcceptWin, false}},
        {"game.increaseBet", {&MatchRoom::OnIncreaseBet, false}},
        {"game.increaseBetResponse", {&MatchRoom::OnIncreaseBetResponse, false}},
        {"doubleOrNothing.status", {&MatchRoom::OnDoubleOrNothingStatus, false}},
        {"doubleOrNothing.execute", {&MatchRoom::OnDoubleOrNothing, false}},
        {"tandrelRudivirod.rolledDice", {&MatchRoom::OnRolledDice}},
        {"tandrelRudivirod.acceptDice", {&MatchRoom::OnAcceptDice}},
        {"tandrelRudivirod.move", {&MatchRoom::OnMove}},
        {"tandrelRudivirod.endTurn", {&MatchRoom::OnEndTurn}},
        {"tandrelRudivirod.destroyRookie", {&MatchRoom::OnDestroyRookie}}};
    const auto found = commands.find(command);
    if (found == commands.end()) return Refuse("There is no such command");
    Player* player = FindPlayer(user);
    if (!player) return Refuse("You are not playing here");
    if (found->second.needsStep && IntOf(params, "sp") != match_.Current().step) return Refuse("The match has gone on");
    player->hasPlayed = IsRunning();  // not by the word that begins it
    return (this->*found->second.run)(*player, params);
}

/// Answered by an event for the whole room.
MatchRoom::Answer MatchRoom::OnClientReady(Player& player, const Params&) {
    player.isReady = true;
    PublishReady();
    StartWhenReady();
    return std::nullopt;
}

void MatchRoom::StartWhenReady() {
    const bool areReady =
        std::all_of(players_.begin(), players_.end(), [](const Player& p) { return p.isReady && p.user; });
    if (HasStarted() || HasFreeSeat() || !areReady) return;
    for (const Player& player : players_) {
        if (player.account && options_.matchStarted) options_.matchStarted(*player.account);
    }
    network_.MoveRoom(*room_, "running");
    match_.Start();
    PublishAction();
}

/// The second roll is for sale until the timer runs out.
MatchRoom::Answer MatchRoom::OnRolledDice(Player& player, const Params&) {
    const bool isWaiting = IsOnTurn(player) && match_.Current().state == rules::State::PreparingMove;
    if (table_.rerollPrices.empty() || !isWaiting) return Refuse(ReasonOf(Refusal::WrongState));
    if (match_.Available().size() > 1) {
        network_.SetRoomVariables(*room_, {{"lastTurnTimer", TimerRecord(options_.rerollTime, true)}});
        turnEndsAt_ += options_.rerollTime;
    }
    return Params();
}

MatchRoom::Answer MatchRoom::OnAcceptDice(Player& player, const Params& params) {
    const int index = IntOf(params, "diceIndex");
    const std::size_t taken = match_.SeatOf(player.zone)->rerollsTaken;
    const int price = index > 0 && taken < table_.rerollPrices.size() ? table_.rerollPrices[taken] : 0;
    if (player.account->credits < price) return Refuse("Not enough credits");
    const Refusal refusal = match_.AcceptDice(player.zone, index);
    if (refusal == Refusal::None) player.account->credits -= price;
    return AnswerAction(player, refusal);
}

MatchRoom::Answer MatchRoom::OnMove(Player& player, const Params& params) {
    const auto* values = params.Find<std::vector<std::int32_t>>("diceValues");
    if (!values) return Refuse(ReasonOf(Refusal::NotOffered));
    const rules::PawnId pawn{IntOf(params, "pawnId"), IntOf(params, "zone")};
    return AnswerAction(player, match_.Move(player.zone, pawn, *values));
}

MatchRoom::Answer MatchRoom::OnEndTurn(Player& player, const Params&) {
    return AnswerAction(player, match_.EndTurn(player.zone));
}

MatchRoom::Answer MatchRoom::AnswerAction(const Player& player, Refusal refusal) {
    if (refusal != Refusal::None) return Refuse(ReasonOf(refusal));
    const rules::Status& status = match_.Current();
    const bool hasCaptured = status.killed && status.lastMovement && status.lastMovement->kills == status.killed;
    if (hasCaptured)
        for (const auto& hear : options_.pawnCaptured) hear(*player.account);
    PublishAction();
    return Params();
}

MatchRoom::Answer MatchRoom::OnManualAbsent(Player& player, const Params& params) {
    const auto* isAbsent = params.Find<bool>("manualAbsent");
    if (!isAbsent) return Refuse("Absent or not?");
    SetAbsent(player, *isAbsent);
    return Params();
}

MatchRoom::Answer MatchRoom::OnAcceptWin(Player& player, const Params& params) {
    if (!player.canAcceptWin || !IsRunning()) return Refuse("Nobody has left");
    const auto* accepts = params.Find<bool>("accept");
    player.canAcceptWin = false;
    if (accepts && *accepts) {
        match_.WinByDefault(player.zone);
        PublishAction();
    } else {
        PublishPlayers();
    }
    return Params();
}

/// Clients don't say that they are ready for a tutorial match, only that its tutorial is over.
MatchRoom::Answer MatchRoom::OnDestroyRookie(Player& player, const Params& params) {
    if (!table_.isTutorial) return Refuse("This is no tutorial");
    table_.isTutorial = false;
    network_.SetRoomVariables(*room_, {{"r", RoomRecord()}});
    OnClientReady(player, params);
    return Params();
}

// The bet

MatchRoom::Answer MatchRoom::OnIncreaseBet(Player& player, const Params& params) {
    const auto* coins = params.Find<std::int64_t>("coins");
    if (!IsRunning() || betRaise_.IsWaiting()) return Refuse(ReasonOf(Refusal::WrongState));
    if (!coins || *coins != table_.bet) return Refuse("The bet is another one");
    if (player.account->coins < table_.bet) return Refuse("Not enough coins");
    betRaise_ = Proposal(player.id, VoicesBeside(player, true));
    botsAnswerAt_ = options_.clock() + std::chrono::duration_cast<Milliseconds>(kTimeToThink * options_.botPace);
    betRaiseEndsAt_ = options_.clock() + kTimeToAgree;
    PublishBetRaise();
    return Params();
}

std::vector<Proposal::Voice> MatchRoom::VoicesBeside(const Player& player, bool alsoBots) const {
    std::vector<Proposal::Voice> others;
    for (const Player& other : players_)
        if (&other != &player && (alsoBots || other.IsPerson())) others.push_back({other.id, other.nickname});
    return others;
}

MatchRoom::Answer MatchRoom::OnIncreaseBetResponse(Player& player, const Params& params) {
    const auto* accepts = params.Find<bool>("accept");
    if (!accepts || !IsRunning() || !betRaise_.IsWaiting()) return Refuse(ReasonOf(Refusal::WrongState));
    AnswerBetRaise(player, *accepts && player.account->coins >= table_.bet);
    return Params();
}

void MatchRoom::AnswerBetRaise(const Player& player, bool accepts) {
    if (!betRaise_.Answer(player.id, accepts)) return;
    if (betRaise_.IsAccepted()) RaiseBet();
    PublishBetRaise();
}

void MatchRoom::RaiseBet() {
    const auto isShort = [this](const Player& each) { return each.IsPerson() && each.account->coins < table_.bet; };
    if (std::ranges::any_of(players_, isShort)) return betRaise_.Lapse();
    for (const Player& each : players_) {
        if (each.IsPerson()) each.account->PayStake(table_.bet);
        if (each.hasLeft) missing_ += table_.bet;
    }
    table_.bet *= 2;
    network_.SetRoomVariables(*room_, {{"r", RoomRecord()}});
}

void MatchRoom::EndBetRaise() {
    betRaise_.Lapse();
    PublishBetRaise();
}

void MatchRoom::PublishBetRaise() { network_.SetRoomVariables(*room_, {{"increaseBet", betRaise_.Record()}}); }

MatchRoom::Answer MatchRoom::OnDoubleOrNothingStatus(Player& player, const Params&) {
    return Params{{"nextWinl", player.winnings.Stake()}};
}

MatchRoom::Answer MatchRoom::OnDoubleOrNothing(Player& player, const Params& params) {
    const auto* const plays = params.Find<bool>("play");
    if (plays && !*plays) player.winnings.Stop();
    if (!plays || !*plays) return std::nullopt;
    const auto hasWon = player.winnings.Play(IntOf(params, "attempts"), *player.account, luck_);
    if (!hasWon) return Refuse("There is nothing to win");
    return Params{{"result", *hasWon}, {"winl", player.winnings.Stake()}, {"nextWinl", player.winnings.Stake()}};
}

// The course of the match

void MatchRoom::Update() {
    const Milliseconds now = options_.clock();
    const auto host = std::ranges::find(players_, true, &Player::isHost);
    if (!HasStarted() && host != players_.end() && !host->user && now >= hostAwaitedUntil_) GiveUp(*host);
    if (HasFreeSeat() && !table_.isPrivate && now >= botComesAt_ && HasPeople()) AddBot();
    if (!IsRunning()) return;
    if (betRaise_.IsWaiting() && now >= botsAnswerAt_)
        for (const Player& bot : players_)
            if (!bot.IsPerson()) AnswerBetRaise(bot, rules::Bot::HasHope(match_, bot.zone));
    if (betRaise_.IsWaiting() && now >= betRaiseEndsAt_) EndBetRaise();
    Player& player = OnTurn();
    if (player.IsPlayedByServer()) {
        if (now < botActsAt_) return;
        player.hasPlayed = true;
        bot_.Play(match_);
        PublishAction();
    } else if (now >= turnEndsAt_) {
        SetAbsent(player, true);
        if (player.user) network_.Send(*player.user, "game.manualAbsent", AbsenceRecord(player), room_);
    }
}

void MatchRoom::SetAbsent(Player& player, bool isAbsent) {
    if (std::exchange(player.isAbsent, isAbsent) == isAbsent) return;
    PublishPlayers();
    for (const Player& other : players_) {
        if (other.user && &other != &player) {
            network_.Send(*other.user, "game.manualAbsent", AbsenceRecord(player), room_);
        }
    }
    if (!IsRunning() || !IsOnTurn(player)) return;
    if (!isAbsent) {
        network_.SetRoomVariables(*room_, {{"lastTurnTimer", TimerRecord(TurnTime())}});
        turnEndsAt_ = options_.clock() + TurnTime() + kMercy;
    }
    PublishAutoMove(false);
}

void MatchRoom::PublishAction() {
    const rules::Status& status = match_.Current();
    const bool turnStarts = status.action == rules::Action::StartGame || status.action == rules::Action::EndTurn;
    const bool choice = status.state == rules::State::PreparingMove || status.state == rules::State::Moving;
    const bool hasMoved = status.action == rules::Action::Move ||
                          (status.action == rules::Action::AcceptDice && status.killed.has_value());

    GameServerObject changes;
    if (status.action == rules::Action::StartGame) changes.Put("$GS", "STARTED");
    changes.Put("step", status.step);
    if (hasMoved) changes.Put("board", records_.Board());
    changes.Put("status", records_.Status());
    if (choice) changes.Put("lastTurnTimer", TimerRecord(TurnTime()));
    network_.SetRoomVariables(*room_, changes);
    PublishAutoMove(turnStarts);
    TellOffers(OnTurn(), status.state == rules::State::PreparingMove, !turnStarts);

    const Milliseconds now = options_.clock();
    botActsAt_ = now + std::chrono::duration_cast<Milliseconds>(TimeToWatch(status) * options_.botPace);
    turnEndsAt_ = now + TurnTime() + kMercy;
    if (match_.HasEnded()) PayWinners();
}

/// Repeated at each turn of an absent player, whose client may have come back since the last one.
void MatchRoom::PublishAutoMove(bool turnStarts) {
    const bool isAutoMove = OnTurn().IsPerson() && OnTurn().isAbsent;
    const bool isNews = isAutoMove != isAutoMove_ || (isAutoMove && turnStarts);
    isAutoMove_ = isAutoMove;
    if (isNews) network_.SetRoomVariables(*room_, {{"autoMove", isAutoMove}});
}

void MatchRoom::TellOffers(const Player& player, bool available, bool remaining) {
    if (!player.user || (!player.account && !options_.tellsVariablesToAll)) return;
    GameServerObject variables;
    if (available) variables.Put("availableDiceRollToMovements", records_.Available());
    if (remaining) variables.Put("currentDiceRollToMovement", records_.Remaining());
    if (variables.IsEmpty()) return;
    using Audience = engine::MultiplayerServer::Audience;
    network_.SetUserVariables(*player.user, variables,
                              options_.tellsVariablesToAll ? Audience::Rooms : Audience::Owner);
}

void MatchRoom::PublishPlayers() {
    GameServerArray players;
    for (const Player& player : players_) players.Add(PlayerRecord(player));
    network_.SendToRoom(room_, "playerStatus", {{"players", players}});
}

/// Clients take it as the end of the question whether to begin early.
void MatchRoom::PublishWhoWaits() {
    earlyStart_ = {};
    ChooseHost();
    PublishPlayers();
}

/// Never with an empty list: it sends clients away.
void MatchRoom::PublishReady() {
    GameServerArray ready;
    for (const Player& player : players_) {
        if (player.isReady) ready.Add(player.id);
    }
    network_.SendToRoom(room_, "game.clientReady", {{"userCRList", ready}});
}

/// Whoever has left gets nothing.
void MatchRoom::PayWinners() {
    const bool isByDefault = match_.Current().action == rules::Action::RemovePlayer;
    GameServerArray results;
    MatchReport report{.id = room_->id, .table = table_};
    for (Player& player : players_) {
        const bool isWinner = match_.IsWinner(player.zone);
        Gain gain = player.hasLeft ? Gain() : Gain::At(Prize(), isWinner, player.account, options_);
        // Else two could make coins: one who leaves, and one whose pet raises the own stake.
        if (missing_ > 0) gain.coins.total = gain.coins.base;
        GameServerObject result = gain.Record();
        result.Put("idUser", player.id)
            .Put("isWinner", isWinner)
            .Put("reason", isWinner && isByDefault && player.account ? EverybodyHasLeft(player.account->language) : "");
        results.Add(result);
        report.players.push_back({player.id, player.nickname, gain.coins.total, player.IsPerson()});
        if (!player.account) continue;
        if (!player.hasLeft) player.account->stake = 0;
        player.account->gamesPlayed += 1;
        player.account->gamesWon += isWinner ? 1 : 0;
        gain.PayTo(*player.account);
        player.winnings = DoubleOrNothing(isWinner ? gain.coins.total : 0);
    }
    results_ = {{"matchResult", results}};
    network_.SendToRoom(room_, "winners", results_);
    for (const Player& player : players_)
        for (const auto& hear : options_.matchEnded)
            if (player.IsPerson()) hear(*player.account, match_.IsWinner(player.zone));
    if (options_.matchReported) options_.matchReported(report);
}

// Records

GameServerObject MatchRoom::RoomRecord() const {
    const Account* const host = Host();
    const auto user = host ? UserOf(host->id) : nullptr;
    return {{"mode", mode_},
            {"type", mode_},
            {"pairs", table_.pairs},
            {"rookie", table_.isTutorial},
            {"fast", table_.isFast},
            {"private", table_.isPrivate},
            {"o", user ? user->id : -1},
            {"ro", 0},
            {"mp", 0},
            {"bel", table_.bet},
            {"bal", Pot()}};
}

GameServerObject MatchRoom::PlayerRecord(const Player& player) const {
    return {{"playerId", player.user ? player.user->id : 0},
            {"position", static_cast<std::uint8_t>(player.zone)},
            {"kwId", player.id},
            {"nickname", player.nickname},
            {"level", static_cast<std::int16_t>(player.account ? player.account->Level() : player.level)},
            {"isNpc", !player.IsPerson()},
            {"canAcceptWin", player.canAcceptWin},
            {"manualAbsent", player.isAbsent}};
}

GameServerObject MatchRoom::AbsenceRecord(const Player& player) const {
    return {{"kwId", player.id}, {"manualAbsent", player.isAbsent}};
}

GameServerObject MatchRoom::TimerRecord(Milliseconds duration, bool isReroll) const {
    return {{"lastTurnTimer", options_.UnixTime()},
            {"timerDuration", static_cast<std::int32_t>(duration.count())},
            {"isReroll", isReroll}};
}

}  // namespace sandbox
