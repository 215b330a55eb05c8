#include "sandbox/missions/missions.h"

#include <algorithm>

#include "engine/data/json.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr char PicturePath[] = "graphicsResources/mobile/crossvane/missions/missions_archetype/";
constexpr std::int64_t Minute = 60'000, Day = 24 * 60 * Minute;
/// Of what a player has done; nobody proves anything with older ones.
constexpr std::size_t MostEvents = 300;
/// Rewards that the player can take one by one. Older ones are paid without that.
constexpr std::size_t MostWaiting = 20;

std::int64_t RoundsOf(const Object& definition) { return std::max<std::int64_t>(1, NumberIn(definition, "rounds")); }

/// The way from a state to another, once all these atoms have come in their order.
Object WayTo(const ValueList& atoms, Object destination) {
    ValueList evaluators;
    for (const Value& atom : atoms)
        evaluators.push_back(Object{{"atoms", ValueList{Object{{"uid", atom}}}}, {"amount", 1}});
    return {{"evaluators", evaluators}, {"destination", std::move(destination)}};
}

/// Each step can be reached from the beginning, whatever came before it; of several the last one counts. That of the
/// last step ends the quest.
Object RootOf(const ValueList& steps) {
    const Object& end = TableOf(steps.back());
    const Object wayOut = WayTo(ListIn(end, "after"), Object{{"uid", end["uid"]}});
    ValueList ways;
    for (std::size_t i = 0; i + 1 < steps.size(); ++i) {
        const Object& step = TableOf(steps[i]);
        ways.push_back(WayTo(ListIn(step, "after"), Object{{"uid", step["uid"]}, {"transitions", ValueList{wayOut}}}));
    }
    ways.push_back(wayOut);
    return {{"uid", "begun"}, {"transitions", ways}};
}

/// So many atoms of one kind, whatever else comes; or one step after the other.
Object QuestOf(const Object& definition) {
    Object quest{{"uid", definition["uid"]}, {"timestamp", 1}, {"repeatOnReject", true}};
    if (const ValueList& steps = ListIn(definition, "steps"); !steps.empty()) {
        quest.Set("root", RootOf(steps));
        return quest;
    }
    const Object atom{{"uid", definition["atom"]}, {"metas", TableOf(definition["metas"])}};
    const Object evaluator{
        {"atoms", ValueList{atom}}, {"type", "IGNORE_OTHERS"}, {"amount", NumberIn(definition, "amount")}};
    const Object way{{"evaluators", ValueList{evaluator}}, {"destination", Object{{"uid", "done"}}}};
    quest.Set("root", Object{{"uid", "begun"}, {"transitions", ValueList{way}}});
    return quest;
}

}  // namespace

Missions::Missions(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts,
                   std::string dataFile)
    : game_(game), players_(players), payouts_(payouts), dataFile_(std::move(dataFile)) {
    using httplib::Request;
    const auto numberIn = [](const Request& request) { return std::atoll(request.matches[1].str().c_str()); };

    services.AddForPlayer(
        "POST", "/web/missions/decisionPoint/([A-Z]+)", [this](PlayerRecord& player, const Request& request) {
            return BackendReply{.body =
                                    DescribeFamily(player, request.matches[1], BackendServices::LanguageOf(request))};
        });
    services.AddForPlayer(
        "POST", "/web/missions/status/(\\d+)/([A-Z]+)", [=, this](PlayerRecord& player, const Request& request) {
            std::string family;
            Object* const mission = Find(player, numberIn(request), &family);
            if (!mission) return BackendReply{.status = 404};
            const Object definition = DefinitionOf(family, *mission);
            const Object proof = engine::ParseJsonTable(request.body).value_or(Object());
            const bool isOver = request.matches[2] != "FAILED" && TextIn(*mission, "status") == "ACTIVE" &&
                                IsProven(player, *mission, definition, proof);
            if (isOver) {
                CountRound(*mission, definition);
                const bool isAsked = request.matches[2] == "COLLECTED";
                if (isAsked && TextIn(*mission, "status") == "COMPLETED") mission->Set("status", "COLLECTED");
                if (isAsked) payouts_.Pay(player, TableOf(definition["prizes"]));
                players_.Save();
            }
            return BackendReply{.body = Object{{"status", (*mission)["status"]},
                                               {"amountOfQuestCompleted", NumberIn(*mission, "completed")}}};
        });
    services.AddForPlayer(
        "POST", "/web/missions/collect/(\\d+)/", [=, this](PlayerRecord& player, const Request& request) {
            std::string family;
            Object* const mission = Find(player, numberIn(request), &family);
            if (!mission || TextIn(*mission, "status") == "ACTIVE") return BackendReply{.status = mission ? 412 : 404};
            if (TextIn(*mission, "status") == "COMPLETED") {
                mission->Set("status", "COLLECTED");
                mission->Set("updated", Now());
                payouts_.Pay(player, TableOf(DefinitionOf(family, *mission)["prizes"]));
            }
            return BackendReply{.body = Describe(family, *mission, BackendServices::LanguageOf(request))};
        });
    services.AddForPlayer(
        "POST", "/web/missions/cancel/(\\d+)/", [=, this](PlayerRecord& player, const Request& request) {
            std::string family;
            Object* const mission = Find(player, numberIn(request), &family);
            if (!mission) return BackendReply{.status = 404};
            Object& state = StateOf(player, family);
            const std::int64_t limit = NumberIn(TableOf(TableOf(Data()[family])["rules"]), "amountOfDiscardsPerPeriod");
            if (TextIn(*mission, "status") != "ACTIVE" || (limit > 0 && NumberIn(state, "canceled") >= limit))
                return BackendReply{.status = 412};
            mission->Set("status", "CANCELED");
            state.Set("canceled", NumberIn(state, "canceled") + 1);
            Fill(state, TableOf(Data()[family]));
            return BackendReply{.body = DescribeFamily(player, family, BackendServices::LanguageOf(request))};
        });

    services.AddOrder("tutorial", [this](const Account& account, const Object&) -> std::string {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        if (!player) return "The backend doesn't know this account.";
        Kept(player->more, "missions").Set("TUTORIAL", Object{{"isLedAgain", true}});
        players_.Save();
        return {};
    });

    game.Options().matchEnded.push_back([this](const Account& account, bool hasWon) {
        Count(account, "gameplayed");
        if (hasWon) Count(account, "gamewon");
    });
    game.Options().pawnCaptured.push_back([this](const Account& account) { Count(account, "pawnkilled"); });
    game.Options().hasCome.push_back([this](const Account& account) { TellMissed(account); });
    game.Options().hasGone.push_back([this](const Account& account) { OnGone(account); });
}

Object Missions::Data() const { return ReadJsonTable(dataFile_); }

std::int64_t Missions::Now() const { return game_.Options().UnixTime(); }

// What the player has

Object& Missions::StateOf(PlayerRecord& player, const std::string& family) {
    Object& state = Kept(Kept(player.more, "missions"), family);
    const Object data = TableOf(Data()[family]);
    const std::int64_t period = PeriodIn(TableOf(data["rules"]), "periodBetweenActivationsMins", Minute);
    const bool isNew = !state.Contains("start");
    if (!isNew && (period == 0 || !game_.Options().IsOlder(NumberIn(state, "start"), period))) return state;
    for (Value& mission : Kept<ValueList>(state, "list"))
        Finish(player, *mission.If<Object>(), DefinitionOf(family, TableOf(mission)),
               NumberIn(state, "start") + period);
    state.Set("start", Now());
    state.Set("canceled", 0);
    // What was earned can still be taken. Where the same one would come again, somebody may just be at it.
    const bool isSameAgain = ListIn(data, "missions").size() == 1;
    std::erase_if(Kept<ValueList>(state, "list"), [isSameAgain](const Value& mission) {
        const std::string status = TextIn(TableOf(mission), "status");
        return status != "COMPLETED" && !(isSameAgain && status == "ACTIVE");
    });
    for (ValueList& list = Kept<ValueList>(state, "list"); list.size() > MostWaiting; list.erase(list.begin()))
        payouts_.Pay(player, TableOf(DefinitionOf(family, TableOf(list.front()))["prizes"]));
    Fill(state, data);
    return state;
}

void Missions::Finish(PlayerRecord& player, Object& mission, const Object& definition, std::int64_t end) {
    if (TextIn(mission, "status") != "ACTIVE" || definition.Contains("steps")) return;
    ValueList events = ListIn(Kept(player.more, "missions"), "events");
    std::erase_if(events, [&](const Value& event) {
        const std::int64_t time = NumberIn(TableOf(event), "time");
        return time < NumberIn(mission, "created") || time >= end;
    });
    const Object proof{{TextIn(definition, "uid"), events}};
    while (TextIn(mission, "status") == "ACTIVE" && IsProven(player, mission, definition, proof))
        CountRound(mission, definition);
}

void Missions::CountRound(Object& mission, const Object& definition) {
    const std::int64_t completed = NumberIn(mission, "completed") + 1;
    mission.Set("completed", completed);
    mission.Set("updated", Now());
    if (completed >= RoundsOf(definition)) mission.Set("status", "COMPLETED");
}

/// With those that come next in the data. A reward that still waits from an earlier period takes nobody's place, and
/// the same can be earned anew beside it, unless there is no other.
void Missions::Fill(Object& state, const Object& family) {
    const ValueList& all = ListIn(family, "missions");
    ValueList& list = Kept<ValueList>(state, "list");
    std::erase_if(list, [](const Value& mission) { return TextIn(TableOf(mission), "status") == "CANCELED"; });
    const std::int64_t start = NumberIn(state, "start");
    const auto takesPlace = [start](const Value& mission) {
        return TextIn(TableOf(mission), "status") == "ACTIVE" || NumberIn(TableOf(mission), "created") >= start;
    };
    std::int64_t places = NumberIn(TableOf(family["rules"]), "maxActiveNormalMissions");
    places -= std::ranges::count_if(list, takesPlace);
    for (std::size_t tries = all.size(); tries > 0 && places > 0; --tries) {
        const std::int64_t next = NumberIn(state, "next");
        state.Set("next", next + 1);
        const std::string uid = TextIn(TableOf(all[std::size_t(next) % all.size()]), "uid");
        const auto isSame = [&](const Value& known) {
            return TextIn(TableOf(known), "uid") == uid && (all.size() == 1 || takesPlace(known));
        };
        if (std::ranges::any_of(list, isSame)) continue;
        const std::int64_t id = NumberIn(players_.more, "lastMission") + 1;
        players_.more.Set("lastMission", id);
        list.push_back(Object{{"id", id}, {"uid", uid}, {"status", "ACTIVE"}, {"created", Now()}, {"updated", Now()}});
        --places;
    }
    players_.Save();
}

Object* Missions::Find(PlayerRecord& player, std::int64_t mission, std::string* family) {
    for (const auto& [name, data] : Data()) {
        if (!TableOf(data).Contains("missions")) continue;
        for (Value& known : Kept<ValueList>(StateOf(player, name), "list")) {
            if (NumberIn(TableOf(known), "id") != mission) continue;
            if (family) *family = name;
            return known.If<Object>();
        }
    }
    return nullptr;
}

Object Missions::DefinitionOf(const std::string& family, const Object& mission) const {
    const Object data = TableOf(Data()[family]);
    for (const Value& definition : ListIn(data, "missions"))
        if (TextIn(TableOf(definition), "uid") == TextIn(mission, "uid")) return TableOf(definition);
    return {};
}

// What the client hears

bool Missions::IsFor(PlayerRecord& player, const Object& family) {
    if (family["forNewGuests"] != Value(true)) return true;
    const bool isNew = game_.Options().leadsNewGuests && players_.AccountOf(player).gamesPlayed == 0;
    return isNew || TableOf(TableOf(player.more["missions"])["TUTORIAL"])["isLedAgain"] == Value(true);
}

Object Missions::DescribeFamily(PlayerRecord& player, const std::string& family, const std::string& language) {
    const Object& state = StateOf(player, family);
    const Object data = TableOf(Data()[family]);
    Object rules = TableOf(data["rules"]);
    rules.Set("uid", family);
    const bool isForPlayer = IsFor(player, data);
    ValueList missions;
    for (const Value& mission : ListIn(state, "list"))
        if (isForPlayer && IsWorthShowing(player, family, TableOf(mission)))
            missions.push_back(Describe(family, TableOf(mission), language));
    return {{"decisionPoint", rules},
            {"userMissions", missions},
            {"currentPeriodStartDate", state["start"]},
            {"canceledMissions", NumberIn(state, "canceled")}};
}

/// Nobody is led to a video that would bring nothing before tomorrow.
bool Missions::IsWorthShowing(PlayerRecord& player, const std::string& family, const Object& mission) const {
    const std::string status = TextIn(mission, "status"), atom = TextIn(DefinitionOf(family, mission), "atom");
    if (status != "ACTIVE" || !atom.starts_with("watchad")) return status != "COLLECTED";
    const Object& claimed = TableOf(TableOf(player.more["missions"])["claims"]);
    const bool isOfToday = NumberIn(claimed, "day") == Now() / Day;
    return !isOfToday || NumberIn(claimed, atom) < NumberIn(TableOf(Data()["claims"]), atom);
}

/// Clients take only newer versions of what they know.
Object Missions::Describe(const std::string& family, const Object& mission, const std::string& language) const {
    const Object definition = DefinitionOf(family, mission);
    const std::string name = InLanguage(TableOf(definition["name"]), language);
    const std::string category = TextIn(definition, "category");
    const Object described{{"id", mission["id"]},
                           {"uid", definition["uid"]},
                           {"type", "NORMAL"},
                           {"cancelable", true},
                           {"amountOfQuestToComplete", RoundsOf(definition)},
                           {"graphicResources", Object{{"path", PicturePath + category}}},
                           {"category", Object{{"id", 1}, {"uid", category}}},
                           {"parallelQuests", ValueList{QuestOf(definition)}},
                           {"benefits", payouts_.Describe(TableOf(definition["prizes"]), language)},
                           {"translated", Object{{"shortDescription", name}, {"description", name}}},
                           {"timestamp", Now()}};
    return {{"id", mission["id"]},
            {"status", mission["status"]},
            {"created", mission["created"]},
            {"updated", mission["updated"]},
            {"expired", false},
            {"expirationDate", 0},
            {"amountOfQuestCompleted", NumberIn(mission, "completed")},
            {"mission", described}};
}

// What the player has done

void Missions::Count(const Account& account, const std::string& what) {
    PlayerRecord* const player = players_.FindByAccount(account.id);
    if (!player) return;
    const MatchRoom* const match = game_.FindMatch(account);
    const std::string mode = match ? match->Mode() : "";
    const std::int64_t number = NumberIn(players_.more, "lastAtom") + 1;
    players_.more.Set("lastAtom", number);
    const std::string uuid = "sandbox-" + std::to_string(number);
    const Object event{{"uuid", uuid}, {"uid", what}, {"mode", mode}, {"time", Now()}};
    Object& kept = Kept(player->more, "missions");
    ValueList& events = Kept<ValueList>(kept, "events");
    events.push_back(event);
    if (events.size() > MostEvents) events.erase(events.begin());
    if (!Tell(account, event)) Kept<ValueList>(kept, "missed").push_back(event);
    players_.SaveSoon();  // else the next start would give its number to something else
}

bool Missions::Tell(const Account& account, const Object& event) {
    const GameServerObject atom{{"uuid", TextIn(event, "uuid")},
                                {"uid", TextIn(event, "uid")},
                                {"metas", GameServerObject{{"mode", TextIn(event, "mode")}}},
                                {"timestamp", Now()}};
    if (!game_.TellProfile(account, {{"$atoms$", GameServerArray::Of(atom)}})) return false;
    std::erase_if(lastTold_, [this](const Told& told) { return IsSurelyHeard(told); });
    lastTold_.push_back({account.id, Now(), event});
    return true;
}

/// What players were told so long before the server saw that they had gone may have reached nobody.
bool Missions::IsSurelyHeard(const Told& told) const { return Now() - told.time > Minute; }

/// Clients count only once what they are told twice, unless they have used it up.
void Missions::OnGone(const Account& account) {
    PlayerRecord* const player = players_.FindByAccount(account.id);
    if (!player) return;
    for (const Told& told : lastTold_)
        if (told.account == account.id && !IsSurelyHeard(told) && !HasProvenBy(*player, told.event["uuid"]))
            Kept<ValueList>(Kept(player->more, "missions"), "missed").push_back(told.event);
    std::erase_if(lastTold_, [&](const Told& told) { return told.account == account.id; });
    players_.SaveSoon();
}

bool Missions::HasProvenBy(PlayerRecord& player, const Value& uuid) const {
    for (const auto& [family, state] : TableOf(player.more["missions"]))
        for (const Value& mission : ListIn(TableOf(state), "list"))
            if (Contains(ListIn(TableOf(mission), "used"), uuid)) return true;
    return false;
}

/// A match may end without the player, who has played it all the same.
void Missions::TellMissed(const Account& account) {
    PlayerRecord* const player = players_.FindByAccount(account.id);
    if (!player) return;
    for (const Value& event : std::exchange(Kept<ValueList>(Kept(player->more, "missions"), "missed"), {}))
        Tell(account, TableOf(event));
}

bool Missions::IsProven(PlayerRecord& player, Object& mission, const Object& definition, const Object& proof) {
    // Nobody but the client knows what it saw of the tutorial, which leads through a match.
    if (definition.Contains("steps")) return players_.AccountOf(player).gamesPlayed > 0;
    ValueList& used = Kept<ValueList>(mission, "used");
    ValueList counted;
    for (const Value& atom : ListIn(proof, TextIn(definition, "uid"))) {
        const Value& uuid = TableOf(atom)["uuid"];
        if (std::int64_t(counted.size()) < NumberIn(definition, "amount") && !Contains(used, uuid) &&
            IsKnown(player, TableOf(atom), definition))
            counted.push_back(uuid);
    }
    if (std::int64_t(counted.size()) < NumberIn(definition, "amount")) return false;
    const bool isClaimed = TableOf(Data()["claims"]).Contains(TextIn(definition, "atom"));
    if (!isClaimed) used.insert(used.end(), counted.begin(), counted.end());
    return true;
}

/// What only the client can know is believed so many times a day.
bool Missions::IsKnown(PlayerRecord& player, const Object& atom, const Object& definition) {
    const std::string kind = TextIn(definition, "atom");
    if (TextIn(atom, "uid") != kind) return false;
    Object& kept = Kept(player.more, "missions");
    if (const Object claims = TableOf(Data()["claims"]); claims.Contains(kind)) {
        Object& today = Kept(kept, "claims");
        if (NumberIn(today, "day") != Now() / Day) today = Object{{"day", Now() / Day}};
        const std::int64_t count = NumberIn(today, kind) + 1;
        today.Set(kind, count);
        return count <= NumberIn(claims, kind);
    }
    const std::string mode = TextIn(TableOf(definition["metas"]), "mode");
    return std::ranges::any_of(ListIn(kept, "events"), [&](const Value& event) {
        return TableOf(event)["uuid"] == atom["uuid"] && TextIn(TableOf(event), "uid") == kind &&
               (mode.empty() || TextIn(TableOf(event), "mode") == mode);
    });
}

}  // namespace sandbox
