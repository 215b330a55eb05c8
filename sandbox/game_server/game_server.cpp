#include "sandbox/game_server/game_server.h"

#include <algorithm>
#include <random>

#include "sandbox/chat/talks.h"
#include "sandbox/game_server/account_records.h"
#include "sandbox/lobby/lobby_news.h"
#include "sandbox/lobby/small_payments.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::GameServerUser;
using engine::GameServerUserPtr;

namespace {

/// Clients give a request up after five seconds.
constexpr std::chrono::milliseconds kTooLate{6'000};
constexpr std::int32_t kLobbyPlaces = 10'000;

/// What the store has. A change of the name is used up, an option of own rooms stays.
struct StoreItem {
    std::int32_t id;
    const char* kind;
    std::int32_t coins, credits;
};
constexpr StoreItem StoreItems[] = {{1, "changenickname", 500, 20},
                                    {2, "lobby.private.game", 1000, 10},
                                    {3, "lobby.pair.game", 600, 6},
                                    {4, "lobby.fast.game", 800, 8}};
constexpr std::int32_t NameItemId = 1;

std::string TextOf(const GameServerObject& params, std::string_view key) {
    const auto* text = params.Find<std::string>(key);
    return text ? *text : std::string();
}

/// Whether clients wait for the answer. The others are answered by events, which can't go wrong alone.
bool IsAwaited(std::string_view command) {
    return command.starts_with("tandrelRudivirod.") || command == "game.manualAbsent" || command == "game.acceptWin" ||
           command == "room.play" || command == "room.lobby";
}

/// For players who don't name one.
const char* TableFor(const GameServerObject& params) {
    const auto* pairs = params.Find<bool>("pairs");
    const auto* players = params.Find<std::int32_t>("numUsers");
    if (pairs && *pairs) return "PAIRS";
    return !players || *players == 2 ? "TWO" : *players == 3 ? "THREE" : "FOUR";
}

constexpr char UsualGame[] = "tandrelRudivirod";
bool IsGame(std::string_view mode) { return mode == UsualGame || mode == "tandrelLudo"; }
/// Clients that know no such choice name none.
std::string GameOf(const GameServerObject& params) {
    const std::string mode = TextOf(params, "gameMode");
    return IsGame(mode) ? mode : UsualGame;
}

GameServerObject Error(const GameServerObject& content) { return {{"error", content}}; }

}  // namespace

GameServer::GameServer(GameServerOptions options)
    : options_(std::move(options)),
      network_(*this, {.listens = options_.listens,
                       .port = options_.port,
                       .clock = options_.clock,
                       .resumeTime = options_.resumeTime,
                       .log = [this](const std::string& line) { Log(line); }}),
      lobby_(network_.CreateRoom("lobby", "lobby", false, kLobbyPlaces)),
      lastMatch_(options_.seed) {
    for (const char* group : {"game", "chats"}) network_.AddGroup(group);
    AddLobbyNews(*this);
    AddSmallPayments(*this);
    talks_ = std::make_unique<sandbox::Talks>(*this);
}

GameServer::~GameServer() = default;

void GameServer::Update() {
    network_.Pump();
    for (MatchRoom& match : matches_) match.Update();
    CloseDeserted();
    KeepGamesOpen();
    TellChangedProfiles();
    talks_->Update();
}

void GameServer::CloseDeserted() {
    matches_.remove_if([](const MatchRoom& match) { return match.IsDeserted(); });
}

void GameServer::Log(const std::string& line) const {
    if (options_.log) options_.log(line);
}

// Users

engine::LoginAnswer GameServer::OnLogin(const engine::LoginAttempt& attempt) {
    if (attempt.zone != options_.zone) return {404, "There is no such zone"};
    Account* account = accounts_.Find(attempt.user);
    const bool isBot = !account && network_.FindUser(attempt.user);
    if (!account && !isBot && options_.guestPassword && attempt.KnowsPassword(*options_.guestPassword)) {
        account = &accounts_.Add(attempt.user, *options_.guestPassword);
    }
    if (!account || !attempt.KnowsPassword(account->password)) return {401, "Wrong user or password"};
    // Clients name it at their first login alone; a new player may lose the line before following it.
    if (const std::string code = TextOf(attempt.params, "kwMatch"); !code.empty()) KeepLink(*account, FindHost(code));
    engine::GameServerObject data{{"t", options_.UnixTime()},
                                  {"mc", 100},
                                  {"rls", std::vector<std::int32_t>{1, 3, 10, 25}},
                                  {"liveBased", false}};
    if (options_.greetsNewPlayers && account->gamesPlayed == 0) data.Put("new", std::int32_t(account->coins));
    return {.data = data, .isAdmin = IsAdmin(*account), .name = account->nickname};
}

bool GameServer::IsAdmin(const Account& account) {
    return account.isAdmin || std::ranges::any_of(options_.admins, [&](const std::string& name) {
               return accounts_.FindByAnyName(name) == &account;
           });
}

void GameServer::OnUserLoggedIn(const GameServerUserPtr& user) {
    Account& account = *accounts_.FindByNickname(user->name);
    if (account.country.empty()) account.country = options_.country;
    users_[user->id] = {.user = user, .account = &account, .told = account};
    Log(user->name + " has logged in");
    network_.SetUserVariables(*user, PublicVariables(account.id, account.avatar, BenefitsOf(account)));
    if (MatchRoom* match = FindMatch(account))
        match->Join(user, account);
    else
        account.TakeStakeBack();  // the servers ended before that match
}

void GameServer::OnUserGone(const GameServerUserPtr& user) {
    Log(user->name + " has gone");
    const Account& account = AccountOf(*user);
    const MatchRoom* const match = FindMatch(account);
    for (MatchRoom& each : matches_) each.LoseConnection(*user);
    if (match && match->HasFreeSeat()) AskBack(account, match->Host());
    users_.erase(user->id);
    for (const auto& hear : options_.hasGone) hear(account);
}

GameServerUserPtr GameServer::UserOf(const Account& account) const {
    for (const auto& [id, guest] : users_)
        if (guest.account->id == account.id) return guest.user;
    return nullptr;
}

void GameServer::TellChangedProfiles() {
    for (auto& [id, guest] : users_) {
        // Clients hear of a level before they see its points.
        while (options_.levelReached && guest.account->celebratedLevel < guest.account->Level())
            options_.levelReached(*guest.account);
        guest.told.energyTime = guest.account->energyTime;  // in no profile, and moves whenever the energy is asked for
        if (guest.told != *guest.account) TellProfile(*guest.user);
    }
}

WeekOfPlayer GameServer::WeekOf(const Account& account) const {
    return options_.thisWeek
               ? options_.thisWeek(account)
               : WeekOfPlayer{account.experience, account.gamesPlayed, account.gamesWon, account.trophies};
}

void GameServer::TellProfile(const GameServerUser& user, const Params& more) {
    Guest& guest = users_.at(user.id);
    guest.told = *guest.account;
    Params profile = Profile(guest.told, WeekOf(guest.told), user.id, "-1", NextProfileVersion());
    // Clients take only those that are newer than what they know.
    profile.Put("currencyUpdates", Balances(guest.told)).Put("currencyUpdatesDate", profileVersion_);
    for (const auto& [key, value] : more) profile.Put(key, value);
    network_.Send(user, "lobby.userVariables", profile);
}

bool GameServer::TellProfile(const Account& account, const GameServerObject& more) {
    const GameServerUserPtr user = UserOf(account);
    if (user) TellProfile(*user, more);
    return user != nullptr;
}

GameServerArray GameServer::BenefitsOf(const Account& account) const {
    return options_.benefits ? options_.benefits(account) : GameServerArray();
}

void GameServer::TellBenefits(const Account& account) {
    if (const GameServerUserPtr user = UserOf(account))
        network_.SetUserVariables(*user, {{"ben", BenefitsOf(account)}});
}

/// Clients take only newer ones, also after this server was started anew.
std::int64_t GameServer::NextProfileVersion() {
    return profileVersion_ = std::max(profileVersion_ + 1, options_.UnixTime());
}

MatchRoom* GameServer::FindMatch(const Account& account) {
    const auto found = std::find_if(matches_.begin(), matches_.end(),
                                    [&account](const MatchRoom& match) { return match.HasSeatOf(account); });
    return found == matches_.end() ? nullptr : &*found;
}

bool GameServer::CanPay(const Account& account, std::int64_t bet) {
    const MatchRoom* const match = FindMatch(account);
    return account.coins + (match && match->IsRunning() ? 0 : account.stake) >= bet;
}

Account* GameServer::FindPerson(std::int64_t id) {
    if (Account* const known = accounts_.Find(id)) return known;
    std::optional<Account> met = MatchRoom::FindStranger(id);
    if (!met) return nullptr;
    met->user = "resident-" + std::to_string(id);
    met->password = std::to_string(std::random_device()());
    if (accounts_.FindByNickname(met->nickname)) met->nickname += " " + std::to_string(id % 1'000);
    return &accounts_.Add(std::move(*met));
}

bool GameServer::IsPlaying(std::int64_t account) const {
    return std::ranges::any_of(matches_, [account](const MatchRoom& match) {
        return match.HasPeople() && !match.TheMatch().HasEnded() && match.FindPlayer(account);
    });
}

std::vector<const Account*> GameServer::ConnectedPeople() const {
    std::vector<const Account*> people;
    for (const auto& [id, guest] : users_) people.push_back(guest.account);
    return people;
}

std::vector<const Account*> GameServer::PeopleAt(const MatchRoom* match) {
    std::vector<const Account*> people;
    for (const auto& [id, guest] : users_)
        if (FindMatch(*guest.account) == match) people.push_back(guest.account);
    return people;
}

MatchRoom* GameServer::FindMatch(const engine::GameServerRoom& room) {
    const auto found = std::find_if(matches_.begin(), matches_.end(),
                                    [&room](const MatchRoom& match) { return match.Room()->id == room.id; });
    return found == matches_.end() ? nullptr : &*found;
}

// Requests

void GameServer::OnRequest(const GameServerUserPtr& user, const std::string& command, const Params& params,
                           const engine::GameServerRoomPtr& room) {
    static const std::map<std::string_view, Handler> handlers{
        {"lobby.ping", &GameServer::OnPing},
        {"lobby.timeserver", &GameServer::OnTimeServer},
        {"lobby.clientready", &GameServer::OnClientReady},
        {"lobby.listRanges", &GameServer::OnListRanges},
        {"lobby.profile", &GameServer::OnProfile},
        {"lobby.userVariables", &GameServer::OnUserVariables},
        {"lobby.basicVariables", &GameServer::OnUserVariables},
        {"lobby.haveRewardAction", &GameServer::OnHaveRewardAction},
        {"store.inventory", &GameServer::OnInventory},
        {"store.itemsByEquipmentType", &GameServer::OnItems},
        {"store.buy", &GameServer::OnBuy},
        {"lobby.changeNickname", &GameServer::OnChangeNickname},
        {"room.play", &GameServer::OnPlay},
        {"room.new", &GameServer::OnNewRoom},
        {"room.join", &GameServer::OnJoinRoom},
        {"room.guest", &GameServer::OnVisitRoom},
        {"room.invite", &GameServer::OnInvite},
        {"room.inviteresponse", &GameServer::OnInviteResponse},
        {"room.repeat", &GameServer::OnRepeat},
        {"room.match", &GameServer::OnMatch},
        {"room.playTournament", &GameServer::OnPlaceUnknown},
        {"room.lobby", &GameServer::OnLobby}};

    Request request{user, command, params, room};
    if (options_.mishap && IsAwaited(command)) request.mishap = options_.mishap(command);
    if (request.mishap == Mishap::Refused) return Refuse(request, "Not now");
    if (request.mishap == Mishap::RefusedWithoutReason) return Answer(request, Error({}));
    if (request.mishap == Mishap::Ignored) return;

    if (MatchRoom* match = room ? FindMatch(*room) : nullptr) {
        if (request.mishap == Mishap::StepIsOld) request.params.Put("sp", -1);
        const auto answer = match->Handle(*user, command, request.params);
        if (answer) Answer(request, *answer);
        if (request.mishap == Mishap::OpponentLeaves) match->LetBotLeave();
        if (request.mishap == Mishap::SpectatorLeaves) match->LetSpectatorLookIn();
        return;
    }
    if (const auto added = commands_.find(command); added != commands_.end()) {
        if (const auto answer = added->second(AccountOf(*user), params)) Answer(request, *answer);
        return;
    }
    const auto handler = handlers.find(command);
    if (handler == handlers.end()) return Log("Nothing is known of the command " + command);
    (this->*handler->second)(request);
}

bool GameServer::Tell(const Account& account, const std::string& event, const GameServerObject& params) {
    const GameServerUserPtr user = UserOf(account);
    if (user) network_.Send(*user, event, params);
    return bool(user);
}

void GameServer::Answer(const Request& request, const Params& params) {
    const auto send = [&](const Params& content, const engine::GameServerRoomPtr& room) {
        network_.Send(*request.user, request.command, content, room);
    };
    switch (request.mishap) {
        case Mishap::AnswerIsLost:
            return;
        case Mishap::AnswerIsLate: {
            const auto usual = std::exchange(network_.faults.delay, [](const auto&, const auto&) { return kTooLate; });
            send(params, request.room);
            network_.faults.delay = usual;
            return;
        }
        case Mishap::AnswerLacksParams:
            return send(nullptr, request.room);
        case Mishap::AnswerNamesOtherRoom:
            return send(params, lobby_);
        case Mishap::ConnectionBreaks:
            return network_.Cut(*request.user);
        default:
            return send(params, request.room);
    }
}

void GameServer::Refuse(const Request& request, const std::string& reason) {
    Answer(request, Error({{"message", reason}}));
}

void GameServer::OnPing(const Request& request) {
    network_.Send(*request.user, "lobby.pong", NumbersFor(AccountOf(*request.user)));
}

GameServerObject GameServer::NumbersFor(const Account& account) const {
    return {{"u", static_cast<std::int32_t>(users_.size())},
            {"r", static_cast<std::int32_t>(matches_.size())},
            {"cg", static_cast<std::int32_t>(options_.waitingGifts ? options_.waitingGifts(account) : 0)}};
}

void GameServer::TellNumbers(const Account& account) { Tell(account, "lobby.pong", NumbersFor(account)); }

void GameServer::OnTimeServer(const Request& request) { Answer(request, {{"t", options_.UnixTime()}}); }
/// Special games pay the loyal more. The factor is that of the game with the number 1.
void GameServer::OnListRanges(const Request& request) {
    const auto ranges = GameServerArray::Of(GameServerObject(), GameServerObject{{"1.multiplier.special", 1.5}});
    Answer(request, {{"loyalty", ranges}, {"status", GameServerArray()}});
}

/// Without benefits there is no reward.
void GameServer::OnHaveRewardAction(const Request& request) { Answer(request, {{"d", TextOf(request.params, "d")}}); }

GameServerObject GameServer::ProfileOf(const Request& request) {
    const auto* id = request.params.Find<std::int64_t>("id");
    const Account& own = AccountOf(*request.user);
    const Account* const asked = id ? FindPerson(*id) : nullptr;
    const MatchRoom* const match = FindMatch(own);
    const Account& account = asked ? *asked : own;
    GameServerUserPtr user = UserOf(account);
    if (!user && match) user = match->UserOf(account.id);  // a bot, be it for somebody or for nobody
    const std::string zone = TextOf(request.params, "z");
    return Profile(account, WeekOf(account), user ? user->id : -1, zone.empty() ? "-1" : zone, NextProfileVersion());
}

void GameServer::OnUserVariables(const Request& request) {
    Answer(request, ProfileOf(request).Put("lastPayment", AccountOf(*request.user).lastPayment));
}

void GameServer::OnProfile(const Request& request) {
    Answer(request, ProfileOf(request).Put("zone", TextOf(request.params, "zone")));
}

// The store

void GameServer::OnInventory(const Request& request) {
    GameServerArray items;
    const Account& account = AccountOf(*request.user);
    const std::string wanted = TextOf(request.params, "et");
    for (const StoreItem& item : StoreItems) {
        const std::int32_t uses =
            item.id == NameItemId ? account.PossibleNameChanges() : std::int32_t(account.options.count(item.id));
        if (uses > 0 && (wanted.empty() || wanted == item.kind))
            items.Add(
                GameServerObject{{"item", GameServerObject{{"equipmentTypes", std::vector<std::string>{item.kind}},
                                                           {"maxUses", uses}}}});
    }
    const auto* const number = request.params.Find<std::int32_t>("c");
    Answer(request, {{"c", number ? *number : 0}, {"inventory", items}});
}

void GameServer::OnItems(const Request& request) {
    GameServerArray items;
    for (const StoreItem& item : StoreItems)
        if (TextOf(request.params, "et") == item.kind)
            items.Add(GameServerObject{{"id", item.id},
                                       {"scope", std::int32_t(1)},  // the lobby
                                       {"equipmentTypes", std::vector<std::string>{item.kind}},
                                       {"costCoins", item.coins},
                                       {"costCredits", item.credits}});
    Answer(request, {{"et", TextOf(request.params, "et")}, {"items", items}});
}

void GameServer::OnBuy(const Request& request) {
    const auto* id = request.params.Find<std::int32_t>("id");
    const auto* currency = request.params.Find<std::int32_t>("type");
    Account& account = AccountOf(*request.user);
    const bool isInCoins = currency && *currency == 0;
    const auto item = std::ranges::find_if(StoreItems, [id](const StoreItem& each) { return id && each.id == *id; });
    if (item == std::end(StoreItems) || !currency) return Refuse(request, "There is no such item");
    if (account.options.contains(item->id)) return Answer(request, {{"id", item->id}});  // bought on another device
    if (isInCoins ? account.coins < item->coins : account.credits < item->credits)
        return Refuse(request, "Not enough money");
    if (isInCoins)
        account.coins -= item->coins;
    else
        account.credits -= item->credits;
    if (item->id == NameItemId)
        ++account.nameChanges;
    else
        account.options.insert(item->id);
    Answer(request, {{"id", item->id}});
}

void GameServer::OnChangeNickname(const Request& request) {
    Account& account = AccountOf(*request.user);
    const std::string name = TextOf(request.params, "nickname");
    const auto* isTest = request.params.Find<bool>("test");
    const bool isFirst = !account.HasChosenName(), isBought = account.PossibleNameChanges() > 0;
    const bool isTaken = accounts_.IsTaken(account, name);
    const bool isValid = Accounts::IsName(name) && !isTaken;
    const bool isWished = isTest && !*isTest, hasIt = account.nickname == name;
    const bool isRenamed = isWished && !hasIt && isBought && accounts_.Rename(account, name);
    if (isRenamed && !isFirst) --account.nameChanges;
    Answer(request, {{"nickname", name},
                     {"valid", isValid},
                     {"bought", isBought},
                     {"repeated", isTaken},
                     {"completed", isRenamed || (isWished && hasIt)},  // who asks twice pays once
                     {"test", isTest && *isTest}});
}

// Rooms

/// Who came back into a match at the login stays there.
void GameServer::OnClientReady(const Request& request) {
    const Account& account = AccountOf(*request.user);
    FindMatch(account) ? TellProfile(*request.user) : EnterLobby(request.user);
    FollowLink(account);
    for (const auto& hear : options_.hasCome) hear(account);
}

void GameServer::OnLobby(const Request& request) {
    const auto* const isBeforeMatch = request.params.Find<bool>("notPlaying");
    Answer(request, {});
    EnterLobby(request.user, isBeforeMatch && *isBeforeMatch);
}

void GameServer::EnterLobby(const GameServerUserPtr& user, bool isBeforeMatch) {
    LeaveRooms(user, isBeforeMatch);
    network_.JoinRoom(*user, *lobby_);
    TellProfile(*user);
    network_.Send(*user, "lobby.benefits", {{"ben", BenefitsOf(AccountOf(*user))}});
    FollowLink(AccountOf(*user));
}

void GameServer::AddLobbyGuest(const std::string& name, std::int64_t account) {
    const GameServerUserPtr guest = network_.AddBot(name);
    network_.SetUserVariables(*guest, PublicVariables(account, ""));
    network_.JoinRoom(*guest, *lobby_);
}

void GameServer::LeaveRooms(const GameServerUserPtr& user, bool isBeforeMatch) {
    network_.LeaveRoom(*user, *lobby_);
    for (MatchRoom& match : matches_) match.Leave(*user, isBeforeMatch);
}

void GameServer::OnPlay(const Request& request) {
    std::string mode = TextOf(request.params, "mode");
    std::string token = TextOf(request.params, "TANDRELRUDIVIROD_ROOM_TOKEN");
    if (token.empty()) {  // a quick match
        token = TableFor(request.params);
        mode = GameOf(request.params);
    }
    const auto table = options_.tables.find(token);
    if (!IsGame(mode)) return Refuse(request, "There is no such game");
    if (table == options_.tables.end()) return Refuse(request, "There is no such table");
    if (AccountOf(*request.user).Level() < table->second.level) return Refuse(request, "Not open for this player yet");
    if (!CanPay(AccountOf(*request.user), table->second.bet)) return Refuse(request, "Not enough coins");

    Answer(request, {});
    if (request.mishap == Mishap::TableIsGone) return EnterLobby(request.user);
    MatchRoom* const waiting = FindFreeTable(mode, token);
    Sit(request.user, waiting ? *waiting : AddMatch(mode, table->second, token));
}

MatchRoom* GameServer::SitDown(const Account& account, const Table& table, const std::string& token) {
    const GameServerUserPtr user = UserOf(account);
    if (!user) return nullptr;
    MatchRoom* const waiting = FindFreeTable(UsualGame, token);
    MatchRoom& match = waiting ? *waiting : AddMatch(UsualGame, table, token);
    Sit(user, match);
    return &match;
}

MatchRoom* GameServer::FindFreeTable(const std::string& mode, const std::string& token) {
    const auto waiting = std::ranges::find_if(
        matches_, [&](const MatchRoom& match) { return match.IsFor(mode, token) && match.HasFreeSeat(); });
    return waiting == matches_.end() ? nullptr : &*waiting;
}

/// As a player wants it.
void GameServer::OnNewRoom(const Request& request) {
    const auto flag = [&](const char* key) {
        const auto* value = request.params.Find<bool>(key);
        return value && *value;
    };
    const auto* seats = request.params.Find<std::int32_t>("numUsers");
    const auto* bet = request.params.Find<std::int64_t>("coinsl");
    if (!seats || *seats < 2 || *seats > 4) return Refuse(request, "Two to four can play");
    if (!bet || *bet < 1 || !CanPay(AccountOf(*request.user), *bet)) return Refuse(request, "Not enough coins");
    Table table{.seats = *seats, .pairs = flag("pairs") && *seats == 4, .bet = *bet};
    table.hasHost = true;
    table.isPrivate = flag("private");
    table.isFast = flag("fast");
    Answer(request, {});
    Sit(request.user, AddMatch(GameOf(request.params), std::move(table)));
    OnInvite(request);
    AskEarlyFriends(AccountOf(*request.user));
}

MatchRoom& GameServer::AddMatch(const std::string& mode, Table table, std::string token) {
    if (token.empty()) token = "room " + std::to_string(lastMatch_);
    return matches_.emplace_back(network_, options_, mode, std::move(token), std::move(table), lastMatch_++);
}

void GameServer::KeepGamesOpen() {
    auto open = std::count_if(matches_.begin(), matches_.end(), [](const MatchRoom& match) { return match.IsOpen(); });
    const std::vector<Table> tables = open < options_.openGames ? OpenTables() : std::vector<Table>();
    for (; open < options_.openGames; ++open) AddMatch(UsualGame, tables[nextOpenTable_++ % tables.size()]);
}

void GameServer::Sit(const GameServerUserPtr& user, MatchRoom& match) {
    Account& account = AccountOf(*user);
    const MatchRoom* const before = FindMatch(account);
    const std::int64_t partner = before ? before->PartnerOf(account) : MatchRoom::Nobody;
    LeaveRooms(user);
    lastGames_[account.id] = {match.Mode(), match.Token(), match.TheTable()};
    Log(user->name + " sits down at " + match.Room()->name);
    match.Join(user, account, partner);
}

void GameServer::OnJoinRoom(const Request& request) {
    const auto room = network_.FindRoom(TextOf(request.params, "nameRoom"));
    MatchRoom* match = room ? FindMatch(*room) : nullptr;
    if (room == lobby_) return EnterLobby(request.user);
    if (match && (match->TheTable().isPrivate || !CanPay(AccountOf(*request.user), match->Bet()))) match = nullptr;
    if (!match || !match->HasFreeSeat()) return network_.SendRoomJoinError(*request.user, 409, "There is no free seat");
    Sit(request.user, *match);
}

void GameServer::OnVisitRoom(const Request& request) {
    const auto room = network_.FindRoom(TextOf(request.params, "nameRoom"));
    const MatchRoom* const match = room ? FindMatch(*room) : nullptr;
    if (!room || (match && match->TheTable().isPrivate))
        return network_.SendRoomJoinError(*request.user, 404, "There is no such room");
    LeaveRooms(request.user);
    network_.JoinRoom(*request.user, *room, true);
}

}  // namespace sandbox
