#include "sandbox/community/friends.h"

#include <algorithm>

#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Value;
using engine::ValueList;
using httplib::Request;
using Entry = engine::Table;

using Place = Residents::Place;

constexpr std::chrono::milliseconds kTimeToThink{2'000};
constexpr std::chrono::seconds kTimeBetweenRequests{45};
constexpr const char* kOtherGame = "Ludo";

std::int64_t NumberInPath(const Request& request) { return std::atoll(request.matches[1].str().c_str()); }
std::int64_t NumberIn(const Request& request, const char* name, std::int64_t otherwise) {
    return request.has_param(name) ? std::atoll(request.get_param_value(name).c_str()) : otherwise;
}
bool IsTrue(const Request& request, const char* name) {
    const std::string value = request.get_param_value(name);
    return value == "true" || value == "True";
}
/// All calls that change something arrive as POST.
std::string MethodOf(const Request& request) {
    const std::string method = request.get_header_value("X-HTTP-Method-Override");
    return method.empty() ? "POST" : method;
}
std::string ForHtml(std::string name) {
    for (std::size_t i = name.find('&'); i != name.npos; i = name.find('&', i + 1)) name.insert(i + 1, "amp;");
    return name;
}

}  // namespace

Friends::Friends(BackendServices& services, GameServer& game, PlayerRecords& players)
    : game_(game), ties_(players), people_(game), nextRequest_(game.Options().clock() + kTimeBetweenRequests) {
    game.Options().mayReach = [this](std::int64_t from, std::int64_t to) { return !ties_.HasBlocked(to, from); };
    AddLists(services);
    AddWishes(services);
    game.Add("lobby.listUsers", [this](Account& asker, const GameServerObject&) {
        return std::optional(GameServerObject{{"ud", ListPresent(asker.id)}});
    });
}

// The lists

void Friends::Welcome(PlayerRecord& player) {
    constexpr const char* Met = "hasMetFriendsOfAll";
    if (player.more.Contains(Met)) return;
    player.more.Set(Met, true);
    for (const std::int64_t resident : people_.FriendsOfAll()) ties_.Befriend(player.account, resident);
    ties_.Save();
}

Entry Friends::Describe(std::int64_t account) {
    const Account* const known = people_.Find(account);
    const std::string name = ForHtml(known ? known->nickname : "");
    return {{"id", account}, {"nickname", name}, {"realName", name}};
}

/// With "server": null for those who aren't here. "r" is the room, as the game server tells it.
Entry Friends::DescribeFriend(std::int64_t account, std::int64_t theFriend, const Request& request) {
    const Account* const known = people_.Find(theFriend);
    const Place place = PlaceOf(theFriend);
    const bool isElsewhere = place == Place::OtherGame;
    const std::int64_t game = NumberIn(request, "idVideoGame", 0);
    const auto seen = lastSeen_.find(theFriend);
    const std::int64_t lastLogin = Residents::IsOne(theFriend) ? people_.LastSeen(theFriend)
                                   : seen != lastSeen_.end()   ? seen->second
                                                               : game_.Options().clockStart;
    return {{"relationship", Entry{{"friend", Describe(theFriend)},
                                   {"authType", "Kestrow"},
                                   {"favourite", ties_.FriendsOf(account).at(theFriend)}}},
            {"videoGame", Entry{{"id", game + (isElsewhere ? 1 : 0)}}},
            {"videoGameType", isElsewhere ? Entry{{"uid", kOtherGame}} : Entry()},
            {"server", place == Place::Away ? Value() : Value(Entry{{"id", 1}})},
            {"r", place == Place::Match ? Value(Entry{{"g", true}}) : Value()},
            {"lastLogin", lastLogin},
            {"level", known ? known->Level() : 1}};
}

BackendReply Friends::Page(std::vector<Value> entries, const Request& request) const {
    const auto count = std::int64_t(entries.size());
    const std::int64_t start = std::clamp<std::int64_t>(NumberIn(request, "start", 0), 0, count);
    const std::int64_t end = std::min(count, start + NumberIn(request, "max", count));
    return {.body = Entry{{"values", ValueList(entries.begin() + start, entries.begin() + std::max(start, end))}}};
}

/// Everybody else who is here, as rows without names for their columns.
GameServerArray Friends::ListPresent(std::int64_t asker) const {
    GameServerArray rows;
    const auto add = [&](const Account& one) {
        if (one.id != asker)
            rows.Add(GameServerArray::Of(0, one.nickname, 0, 0, 0, 0, one.id, 0, std::int32_t(one.Level())));
    };
    for (const Account* const player : game_.ConnectedPeople()) add(*player);
    for (const std::int64_t resident : people_.Lively())
        if (people_.PlaceOf(resident) != Place::Away) add(*game_.People().Find(resident));
    return rows;
}

void Friends::AddLists(BackendServices& services) {
    services.AddForPlayer("GET", "/web/user/friend", [this](PlayerRecord& player, const Request& request) {
        Welcome(player);
        std::vector<Value> friends;
        for (const auto& [id, isFavourite] : ties_.FriendsOf(player.account))
            if (request.get_param_value("type") != "online" || PlaceOf(id) != Place::Away)
                friends.push_back(DescribeFriend(player.account, id, request));
        return Page(std::move(friends), request);
    });
    services.AddForPlayer("GET", R"(/web/user/friend/(\d+))", [this](PlayerRecord& player, const Request& request) {
        const std::int64_t id = NumberInPath(request);
        if (!ties_.AreFriends(player.account, id)) return BackendReply();  // nobody
        return BackendReply{.body = DescribeFriend(player.account, id, request)};
    });
    // "user" gets the request, "friend" has sent it.
    services.AddForPlayer("GET", "/web/user/friend/request", [this](PlayerRecord& player, const Request& request) {
        const std::string type = request.get_param_value("type");
        std::vector<Value> entries;
        int received = 0;
        for (const Friendships::Note& note : ties_.RequestsOf(player.account)) {
            const bool isSent = note.from == player.account;
            received += isSent ? 0 : 1;
            if (type != (isSent ? "received" : "send"))
                entries.push_back(
                    Entry{{"user", Describe(note.to)}, {"friend", Describe(note.from)}, {"lastUpdate", note.time}});
        }
        BackendReply reply = Page(std::move(entries), request);
        reply.body.If<Entry>()->Set("totalAmount", received);
        return reply;
    });
    services.AddForPlayer("GET", "/web/user/friend/banned", [this](PlayerRecord& player, const Request& request) {
        std::vector<Value> entries;
        for (const Friendships::Note& note : ties_.BlockedBy(player.account)) {
            Entry entry = Describe(note.to);
            entry.Set("lastUpdate", note.time);
            entries.push_back(std::move(entry));
        }
        return Page(std::move(entries), request);
    });
}

// What players want

BackendReply Friends::Reply(Friendships::Answer answer, const char* problem) {
    ties_.Save();
    if (answer == Friendships::Answer::Done) return {};
    const char* const message = answer == Friendships::Answer::TooMany ? problem : "This isn't possible";
    return {.body = Entry{{"errorCode", 2}, {"errorType", "NOT_POSSIBLE"}, {"message", message}}, .status = 409};
}

void Friends::AddWishes(BackendServices& services) {
    using Wish = BackendReply (Friends::*)(const PlayerRecord&, const Request&);
    const std::pair<const char*, Wish> wishes[] = {{R"(/web/user/friend/(\d+))", &Friends::Change},
                                                   {R"(/web/user/friend/request/(\d+))", &Friends::ChangeRequest},
                                                   {R"(/web/user/friend/banned/(\d+))", &Friends::ChangeBlocked}};
    for (const auto& [path, wish] : wishes)
        services.AddForPlayer("POST", path, [this, wish = wish](PlayerRecord& player, const Request& request) {
            return game_.FindPerson(NumberInPath(request)) ? (this->*wish)(player, request)
                                                           : BackendReply{.status = 404};
        });
    services.AddForPlayer("POST", "/web/user/friend/link/[^/]+/[^/]+", [this](PlayerRecord& player, const Request&) {
        const std::string url = "https://game.example/?kwFriendLink=" + ties_.MakeLink(player.account);
        return BackendReply{.body = Entry{{"url", url}}};
    });
    services.AddForPlayer("POST", R"(/web/user/friend/link/(\w+))",
                          [this](PlayerRecord& player, const Request& request) {
                              const std::int64_t maker = ties_.UseLink(request.matches[1], player.account);
                              if (maker == 0) return BackendReply{.status = 409};
                              ties_.Save();
                              Tell(maker, "friend.accept", player.account);
                              return BackendReply();
                          });
}

BackendReply Friends::Change(const PlayerRecord& player, const Request& request) {
    const std::int64_t id = NumberInPath(request);
    if (MethodOf(request) != "DELETE")
        return Reply(ties_.SetFavourite(player.account, id, IsTrue(request, "favourite")));
    const auto answer = ties_.Part(player.account, id);
    if (answer == Friendships::Answer::Done) Tell(id, "friend.offline", player.account);
    return Reply(answer);
}

BackendReply Friends::ChangeRequest(const PlayerRecord& player, const Request& request) {
    const std::int64_t id = NumberInPath(request), own = player.account;
    const std::string method = MethodOf(request);
    if (method == "DELETE") return Reply(ties_.AnswerRequest(own, id, false));
    if (method == "PUT") {
        const bool isAccepted = IsTrue(request, "accept");
        const auto answer = ties_.AnswerRequest(id, own, isAccepted);
        if (answer == Friendships::Answer::Done && isAccepted) Tell(id, "friend.accept", own);
        return Reply(answer);
    }
    const auto answer = ties_.Ask(own, id, game_.Options().UnixTime());
    if (answer == Friendships::Answer::Done) {
        const bool areFriends = ties_.AreFriends(own, id);
        Tell(id, areFriends ? "friend.accept" : "friend.request", own);
        if (areFriends) Tell(own, "friend.accept", id);
        if (Residents::IsOne(id)) thinking_.emplace_back(own, game_.Options().clock() + kTimeToThink);
    }
    return Reply(answer, "FRIENDS_MAX");
}

BackendReply Friends::ChangeBlocked(const PlayerRecord& player, const Request& request) {
    const std::int64_t id = NumberInPath(request);
    if (MethodOf(request) == "DELETE") return Reply(ties_.Unblock(player.account, id));
    const bool wereFriends = ties_.AreFriends(player.account, id);
    const auto answer = ties_.Block(player.account, id, game_.Options().UnixTime());
    if (wereFriends && answer == Friendships::Answer::Done) Tell(id, "friend.offline", player.account);
    return Reply(answer, "FRIENDS_MAX_BANNED");
}

// What happens meanwhile

void Friends::Tell(std::int64_t account, const std::string& event, std::int64_t about) const {
    const Account* const known = game_.People().Find(account);
    if (known) game_.Tell(*known, event, about ? GameServerObject{{"idUser", about}} : GameServerObject());
}

Place Friends::PlaceOf(std::int64_t account) const {
    if (Residents::IsOne(account)) return people_.PlaceOf(account);
    const auto known = known_.find(account);
    return known == known_.end() ? Place::Away : known->second.place;
}

void Friends::Update() {
    people_.Update();
    TellWhoMoved();
    const auto now = game_.Options().clock();
    for (auto& [asker, until] : std::exchange(thinking_, {})) {
        if (now < until) {
            thinking_.emplace_back(asker, until);
            continue;
        }
        for (const Friendships::Note& note : ties_.RequestsOf(asker)) {
            if (note.from != asker || !Residents::IsOne(note.to)) continue;
            ties_.Befriend(asker, note.to);
            Tell(asker, "friend.accept", note.to);
        }
        ties_.Save();
    }
    if (!game_.Options().hasLivelyFriends || now < nextRequest_) return;
    nextRequest_ = now + kTimeBetweenRequests;
    LetSomebodyAsk();
}

void Friends::TellWhoMoved() {
    std::map<std::int64_t, Known> people;
    for (const Account* const each : game_.ConnectedPeople()) {
        const MatchRoom* const match = game_.FindMatch(*each);
        people[each->id] = {match ? Place::Match : Place::Lobby, each->nickname};
        // Who lives here plays along, and is free again once the others have left.
        for (const std::int64_t other : match ? match->People() : std::vector<std::int64_t>())
            if (Residents::IsOne(other)) people[other].place = Place::Match;
    }
    for (const std::int64_t each : people_.Lively()) people[each].place = people_.PlaceOf(each);
    const std::map<std::int64_t, Known> before = std::exchange(known_, people);
    for (const auto& [account, known] : before) people.try_emplace(account);
    for (const auto& [account, known] : people) {
        const auto former = before.find(account);
        if ((former == before.end() ? Known() : former->second) == known) continue;
        const bool isAway = PlaceOf(account) == Place::Away;
        if (isAway) lastSeen_[account] = game_.Options().UnixTime();
        for (const auto& [other, isFavourite] : ties_.FriendsOf(account))
            if (!Residents::IsOne(other)) Tell(other, isAway ? "friend.offline" : "friend.online", account);
    }
}

void Friends::LetAsk(std::int64_t who, std::int64_t account) {
    if (ties_.Ask(who, account, game_.Options().UnixTime()) != Friendships::Answer::Done) return;
    ties_.Save();
    Tell(account, "friend.request");
}

void Friends::LetSomebodyAsk() {
    for (const Account* const player : game_.ConnectedPeople()) {
        const auto isNew = [&](std::int64_t each) {
            const auto requests = ties_.RequestsOf(player->id);
            return !ties_.AreFriends(each, player->id) && !ties_.HasBlocked(player->id, each) &&
                   std::ranges::none_of(requests,
                                        [&](const auto& note) { return note.from == each || note.to == each; });
        };
        const auto newcomer = std::ranges::find_if(people_.Lively(), isNew);
        if (newcomer != people_.Lively().end()) LetAsk(*newcomer, player->id);
    }
}

}  // namespace sandbox
