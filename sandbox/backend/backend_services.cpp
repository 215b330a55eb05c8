#include "sandbox/backend/backend_services.h"

#include <openssl/evp.h>

#include "engine/culture/culture.h"
#include "engine/culture/time_zone.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/content/bundle_folder.h"
#include "sandbox/content/content_files.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr std::int64_t kTokenLife = std::int64_t(30) * 24 * 3600 * 1000;
constexpr char kJson[] = "application/json;charset=utf-8";

void Send(httplib::Response& response, const Value& answer) {
    response.set_content(engine::WriteJson(answer).value(), kJson);
}

/// As the backend words its errors.
void Refuse(httplib::Response& response, int status) {
    struct Error {
        int code;
        const char* type;
    };
    static const std::map<int, Error> Errors{{400, {3, "INVALID_ARGUMENTS"}},
                                             {401, {1, "UNAUTHORIZED"}},
                                             {402, {4, "INSUFFICIENT_CURRENCY"}},
                                             {403, {1, "FORBIDDEN"}},
                                             {404, {0, "NOT_FOUND"}}};
    const auto known = Errors.find(status);
    const Error error = known == Errors.end() ? Error{2, "UNKNOWN"} : known->second;
    response.status = status;
    Send(response, Object{{"errorCode", error.code},
                          {"errorType", error.type},
                          {"message", "The sandbox answers with status " + std::to_string(status)}});
}

BackendCall ToCall(const httplib::Request& request) {
    BackendCall call{.method = request.method, .path = request.path, .body = request.body};
    for (const auto& [name, value] : request.params) call.query.Set(name, value);
    for (const auto& [name, value] : request.headers)
        call.headers.Set(engine::Culture::Invariant().ToLower(name), value);
    return call;
}

Object BodyOf(const httplib::Request& request) { return engine::ParseJsonTable(request.body).value_or(Object()); }

/// In small letters, as clients send it.
std::string Sha1(const std::string& bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_sha1(), nullptr);
    std::string text;
    for (unsigned i = 0; i < size; ++i) {
        constexpr char Digits[] = "0123456789abcdef";
        text.append({Digits[digest[i] >> 4], Digits[digest[i] & 15]});
    }
    return text;
}

/// What comes of some more actions towards a reward; `state` is what was counted and given so far.
std::string CountAction(const Object& action, Object& state, int increase, const GameServerOptions& options) {
    const auto number = [](const Object& table, const char* key) { return table[key].ToInt64(); };
    const std::int64_t limit = number(action, "givenLimit");
    const std::int64_t given = number(state, "totalGiven");
    if (limit > 0 && given >= limit) return "KO_LIMIT_REACHED";
    if (!options.IsOlder(number(state, "lastUpdate"), number(action, "everyMs"))) return "KO_NEED_MORE_TIME";
    const std::int64_t amount = number(state, "amount") + increase;
    const bool isEnough = amount >= number(action, "amount");
    state.Set("amount", isEnough ? 0 : amount);
    if (!isEnough) return "OK_NEED_MORE_ACTIONS";
    state.Set("lastUpdate", options.UnixTime());
    state.Set("totalGiven", given + 1);
    return "OK_BENEFIT_GRANTED";
}

/// Its picture; empty when there is none.
std::string BenefitOf(const engine::GameServerArray& benefits, std::string_view kind) {
    for (std::size_t i = 0; i < benefits.Size(); ++i)
        if (const auto benefit = benefits.GetObject(i); benefit.GetString("de") == kind) return benefit.GetString("g");
    return "";
}

/// Who vouches for the player.
const char* AuthTypeOf(const PlayerRecord& player) {
    if (player.secret.starts_with("facebook:")) return "FACEBOOK";
    return player.secret.starts_with("google-play:") ? "GOOGLEPLAY" : "KESTROW";
}

}  // namespace

BackendServices::BackendServices(GameServer& game, PlayerRecords& players, PathFaults& faults,
                                 const BackendOptions& options, std::string address, Receiver receive)
    : game_(game),
      players_(players),
      faults_(faults),
      options_(options),
      address_(std::move(address)),
      receive_(std::move(receive)) {
    const struct {
        bool isGet;
        const char* path;
        Service service;
    } routes[] = {
        {true, "/api/globalProperties", &BackendServices::GlobalProperties},
        {true, "/content/(.+)", &BackendServices::Content},
        {true, "/api/translations/([^/]+/[^/]+)/lastUpdate", &BackendServices::TranslationTime},
        {true, "/api/translations/([^/]+/[^/]+)\\.properties", &BackendServices::Translation},
        {true, "(?:/mc-avatar)?/(?:api/game/[^/]+/)?user/(\\d+)(?:/picture)?", &BackendServices::Avatar},
        {true, "/home/game/[^/]+/maintenance", &BackendServices::Maintenance},
        {true, "(?:/api)?/country", &BackendServices::Country},
        {true, "/web/now", &BackendServices::Now},
        {false, "/web/login/guest/token", &BackendServices::GuestToken},
        {false, "/web/login/(facebook|google-play)/(token|mergeType|merge|refreshToken)",
         &BackendServices::SocialLogin},
        {false, "/web/login/cancel", &BackendServices::CancelDeletion},
        {true, "/web/sandbox/social/token", &BackendServices::SocialToken},
        {false, "/web/login/session/(new|status)", &BackendServices::Session},
        {true, "/web/game/server", &BackendServices::Server},
        {false, "/web/device/refresh", &BackendServices::Device},
        {true, "/web/user/config/(\\d+/[^/]+)", &BackendServices::ReadSettings},
        {false, "/web/user/config/(\\d+/[^/]+)", &BackendServices::StoreSettings},
        {true, "/web/user/changenicknameguest/[^/]+/[^/]+", &BackendServices::ChangeGuestName},
        {true, "/web/gameui/[^/]+/[^/]+/preferences", &BackendServices::ButtonsPreferences},
        {false, "/web/game/\\d+/periodicAction/([^/]+)", &BackendServices::PeriodicAction},
    };
    for (const auto& [isGet, path, service] : routes)
        Add(isGet ? "GET" : "POST", path, [this, service = service](const Request& request, Response& response) {
            (this->*service)(request, response);
        });
    Get("/sandbox/requests", [this](const Request& request, Response& response) { CountRequests(request, response); });
    TakeOrders("faults", [this](const Request& request, Response& response) { SetFault(request, response); });
    set_error_handler([](const Request&, Response& response) {
        if (response.status == 404 && response.body.empty()) Refuse(response, 404);
    });
    set_logger([this](const Request& request, const Response& response) {
        const int status = players_.problem ? 500 : response.status;  // as the backend sends it
        if (options_.log) options_.log(request.method + " " + request.path + ": " + std::to_string(status));
    });
}

void BackendServices::Add(const std::string& method, const std::string& path, Handler answer) {
    const auto handle = [this, answer = std::move(answer)](const Request& request, Response& response) {
        const CallMishap mishap = receive_(ToCall(request));
        switch (mishap.kind) {
            case CallMishap::Kind::Refused:
                return Refuse(response, mishap.status);
            case CallMishap::Kind::RefusedWithoutBody:
                response.status = mishap.status;
                return;
            case CallMishap::Kind::WebPage:
                return response.set_content("<!DOCTYPE html><html><body>Welcome to our network</body></html>",
                                            "text/html");
            case CallMishap::Kind::Redirected:
                return response.set_redirect(mishap.url);
            case CallMishap::Kind::Failed:
                AnswerOnce(answer, request, response);
                return Refuse(response, mishap.status);
            case CallMishap::Kind::Odd:
                return response.set_content(mishap.body, kJson);
            default:
                AnswerOnce(answer, request, response);
        }
    };
    method == "GET" ? Get(path, handle) : Post(path, handle);
}

void BackendServices::AnswerOnce(const Handler& answer, const Request& request, Response& response) {
    constexpr std::size_t MostKept = 50;
    const std::string key = request.get_header_value("Idempotency-Key");
    PlayerRecord* const player = key.empty() ? nullptr : players_.FindByToken(TokenOf(request));
    if (!player) return answer(request, response);
    if (const Value* const known = Kept(player->more, "answers").Find(key)) {
        players_.SaveAccounts();  // the disk may have been full the first time
        response.status = int(NumberIn(TableOf(*known), "status"));
        return response.set_content(TextIn(TableOf(*known), "body"), kJson);
    }
    answer(request, response);
    Object& answers = Kept(player->more, "answers");
    answers.Set(key, Object{{"status", response.status}, {"body", response.body}});
    if (answers.Size() > MostKept) answers.Remove(std::string(answers.begin()->first));
    players_.Save();
}

void BackendServices::AddForPlayer(const std::string& method, const std::string& path, PlayerService service) {
    Add(method, path, [this, service = std::move(service)](const Request& request, Response& response) {
        PlayerRecord* const player = FindPlayer(request, response);
        if (!player) return;
        player->more.Set("language", LanguageOf(request));  // the game server isn't told it
        const BackendReply reply = service(*player, request);
        response.status = reply.status;
        if (reply.status >= 400 && reply.body == Value(Object())) return Refuse(response, reply.status);
        Send(response, reply.body);
    });
}

std::string BackendServices::Field(const Request& request, const std::string& name) {
    return request.has_file(name) ? request.get_file_value(name).content : request.get_param_value(name);
}

std::string BackendServices::TokenOf(const Request& request) {
    constexpr std::string_view Scheme = "Bearer ";
    const std::string header = request.get_header_value("Authorization");
    return header.starts_with(Scheme) ? header.substr(Scheme.size()) : std::string();
}

PlayerRecord* BackendServices::FindPlayer(const Request& request, Response& response) {
    PlayerRecord* const player = players_.FindByToken(TokenOf(request));
    if (!player) Refuse(response, 401);
    return player;
}

std::optional<std::string> BackendServices::ReadData(const std::string& path) const {
    const auto file = engine::PathInside(options_.data, path);
    const auto text = file ? ReadJsonFile(*file) : std::nullopt;
    return text ? std::optional(WithAddress(*text)) : std::nullopt;
}

std::string BackendServices::WithAddress(std::string text) const {
    const auto fill = [&text](std::string_view place, const std::string& value) {
        for (std::size_t at = text.find(place); at != text.npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    };
    fill("{backend}", address_);
    if (text.find("{catalog}") != text.npos) fill("{catalog}", EditionOf(BundleFolders(options_.data + "/bundles")));
    return text;
}

// Of the game's host

void BackendServices::GlobalProperties(const Request& request, Response& response) {
    const auto properties = ReadData("global_properties.json");
    if (!properties) return Refuse(response, 404);
    if (request.get_param_value("checksum") == Sha1(*properties))
        response.status = 304;
    else
        response.set_content(*properties, kJson);
}

void BackendServices::Content(const Request& request, Response& response) {
    const std::string path = request.matches[1];
    const auto file = ContentFiles(options_.data).Find(path);
    // As content servers answer it. A client that gets a 404 expects the file to come and asks again and again.
    if (!file) return Refuse(response, 403);
    response.set_content(path.ends_with(".json") ? WithAddress(file->bytes) : file->bytes, file->kind);
}

void BackendServices::Avatar(const Request& request, Response& response) {
    const std::int64_t player = std::atoll(request.matches[1].str().c_str());
    const int size = std::atoi(request.get_param_value("width").c_str());
    const Account* const account = game_.People().Find(player);
    const std::string chosen = account ? BenefitOf(game_.BenefitsOf(*account), "lobby.avatar") : "";
    const auto picture = ContentFiles(options_.data).Avatar(player, size, chosen);
    if (!picture) return Refuse(response, 404);
    response.set_content(picture->bytes, picture->kind);
}

void BackendServices::TranslationTime(const Request& request, Response& response) {
    constexpr std::string_view Stamp = "__last_update__=";
    const std::string text = ContentFiles(options_.data).Texts(request.matches[1]).value_or("");
    const std::size_t at = text.find(Stamp);
    const std::size_t start = at == text.npos ? text.size() : at + Stamp.size();
    const std::string time = text.substr(start, text.find('\n', start) - start);
    response.set_content(time.empty() ? "0" : time, "text/plain");
}

void BackendServices::Translation(const Request& request, Response& response) {
    const auto texts = ContentFiles(options_.data).Texts(request.matches[1]);
    if (!texts) return Refuse(response, 404);
    response.set_content(WithAddress(*texts), "text/plain;charset=utf-8");
}

void BackendServices::Maintenance(const Request&, Response& response) {
    Send(response, Object{{"maintenance", options_.isInMaintenance}});
}

void BackendServices::Country(const Request&, Response& response) {
    Send(response, Object{{"country_code", "ES"}, {"dialingCode", "34"}});
}

// Of the sandbox itself

void BackendServices::SetFault(const Request& request, Response& response) {
    const auto told = engine::ParseJsonTable(request.body);
    if (told && told->IsEmpty()) {
        faults_.Clear();
        return Send(response, Object());
    }
    const Object fault = told.value_or(Object());
    const auto* path = fault["path"].If<std::string>();
    if (!path) return Refuse(response, 400);
    using Kind = CallMishap::Kind;
    static const std::pair<const char*, Kind> kinds[] = {{"cut", Kind::Cut},
                                                         {"stall", Kind::Stalled},
                                                         {"length", Kind::Misstated},
                                                         {"status", Kind::Refused},
                                                         {"failure", Kind::Failed}};
    CallMishap mishap;
    for (const auto& [name, kind] : kinds) {
        if (!fault.Contains(name)) continue;
        mishap.kind = kind;
        const std::int64_t number = fault[name].ToInt64();
        if (kind == Kind::Refused || kind == Kind::Failed)
            mishap.status = int(number);
        else
            mishap.bytes = std::size_t(std::max<std::int64_t>(0, number));
    }
    mishap.delay = std::chrono::milliseconds(std::int64_t(fault["delay"].ToDouble() * 1000));
    faults_.Set(*path, mishap, int(fault["times"].ToInt64()));
    Send(response, Object());
}

void BackendServices::CountRequests(const Request&, Response& response) {
    Object counts;
    for (const auto& [path, calls] : faults_.Requests()) counts.Set(path, calls);
    Send(response, counts);
}

// Of the service "web"

void BackendServices::Now(const Request&, Response& response) {
    const auto utc = engine::DateTime::FromUnixTime(std::chrono::milliseconds(game_.Options().UnixTime()));
    const auto zone = engine::TimeZone::Find("Europe/Madrid").value_or(engine::TimeZone::Utc());
    const auto write = [](const engine::DateTime& time) {
        return engine::Culture::Invariant().Format(time, "yyyy-MM-dd'T'HH:mm:ss");
    };
    Send(response, Object{{"utc", write(utc) + "Z"}, {"cet", write(zone.FromUtc(utc))}, {"backend", write(utc) + "Z"}});
}

void BackendServices::GuestToken(const Request& request, Response& response) {
    const std::string secret = Field(request, "secret");
    if (secret.empty() || secret.find(':') != secret.npos)
        return Refuse(response, 400);  // those are of social accounts
    SendToken(response, players_.Find(secret));
}

void BackendServices::SendToken(Response& response, const PlayerRecord& player) const {
    Send(response, Object{{"authToken", player.token},
                          {"validUntil", game_.Options().UnixTime() + kTokenLife},
                          {"expiresIn", kTokenLife},
                          {"tokenType", "Bearer"}});
}

void BackendServices::SocialToken(const Request& request, Response& response) {
    const std::string person = request.get_param_value("person");
    if (person.empty() || person.find_first_of(".:") != person.npos) return Refuse(response, 400);
    Send(response, social_.Sign(request.get_param_value("network"), person));
}

/// A guest's account can go over to the person who vouches for it; one that the person has already stays theirs.
/// Whoever came by one network, and has linked the other, comes back by either.
void BackendServices::SocialLogin(const Request& request, Response& response) {
    const std::string network = request.matches[1], step = request.matches[2];
    std::string key = social_.Check(network, Field(request, network == "facebook" ? "token" : "id_token"));
    if (key.empty()) return Refuse(response, 401);
    Object& linked = Kept(players_.more, "linked");
    while (linked.Contains(key)) key = TextIn(linked, key);
    if (step == "refreshToken") return Send(response, true);
    if (step == "token") return SendToken(response, players_.Find(key));
    PlayerRecord* const player = FindPlayer(request, response);
    if (!player) return;
    const bool isKnown = players_.Has(key);
    if (step == "mergeType" && !options_.mergeVerdict.empty()) return Send(response, options_.mergeVerdict);
    if (step == "mergeType")
        return Send(response, player->secret == key ? "NOTHING_TO_MERGE" : isKnown ? "EXIST_USER" : "NEW_USER");
    if (!isKnown) {
        if (player->secret.find(':') != std::string::npos) linked.Set(player->secret, key);
        players_.Rename(player->secret, key, true);
    }
    SendToken(response, players_.Find(key));
}

void BackendServices::CancelDeletion(const Request& request, Response& response) {
    if (FindPlayer(request, response)) Send(response, true);
}

void BackendServices::Session(const Request& request, Response& response) {
    const PlayerRecord* player = FindPlayer(request, response);
    if (!player) return;
    Account& account = players_.AccountOf(*player);
    account.language = LanguageOf(request);
    Send(response,
         Object{{"gameServerCredentials", Object{{"username", account.user}, {"password", account.password}}},
                {"authData", Object{{"idUser", std::to_string(account.id)}, {"authType", AuthTypeOf(*player)}}}});
}

void BackendServices::Server(const Request&, Response& response) {
    const int port = game_.Network().Port();
    Send(response, Object{{"id", 1},
                          {"ip", "127.0.0.1"},
                          {"host", "127.0.0.1"},
                          {"zone", game_.Options().zone},
                          {"port", port},
                          {"webSocketPort", port},
                          {"webSocketPortSSL", port}});
}

void BackendServices::Device(const Request& request, Response& response) {
    const Object body = BodyOf(request);
    const auto* ids = body["deviceIds"].If<Object>();
    const auto* device = ids ? (*ids)["androidId"].If<std::string>() : nullptr;
    Send(response, Object{{"device", Object{{"id", std::to_string(players_.DeviceId(device ? *device : ""))}}}});
}

void BackendServices::ChangeGuestName(const Request& request, Response& response) {
    PlayerRecord* player = FindPlayer(request, response);
    if (!player) return;
    const std::string name = request.get_param_value("nickname");
    Account& account = players_.AccountOf(*player);
    Send(response, Object{{"nickname", name}, {"valid", game_.People().Rename(account, name)}});
}

void BackendServices::ReadSettings(const Request& request, Response& response) {
    PlayerRecord* player = FindPlayer(request, response);
    if (!player) return;
    const auto* settings = player->settings[request.matches[1].str()].If<Object>();
    const std::string property = request.get_param_value("property");
    const Value* value = settings ? settings->Find(property) : nullptr;
    // Settings of early versions lie open, and are the whole answer.
    if (const Object* open = value ? value->If<Object>() : nullptr) return Send(response, *open);
    Send(response, value ? Object{{property, *value}} : Object());
}

void BackendServices::StoreSettings(const Request& request, Response& response) {
    PlayerRecord* player = FindPlayer(request, response);
    if (!player) return;
    const Object changes = BodyOf(request);
    if (changes.IsEmpty()) return Refuse(response, 400);
    Object& stored = Kept(player->settings, request.matches[1].str());
    for (const auto& [name, value] : changes) stored.Set(name, value);
    players_.Save();
    Send(response, Object());
}

void BackendServices::ButtonsPreferences(const Request& request, Response& response) {
    const std::string zone = engine::SafeFileName(request.get_param_value("zone"));
    Value answer = Object{{"preferences", Object()}, {"components", ValueList()}};
    if (const auto text = ReadData("gameui/" + zone + ".json")) answer = engine::ParseJson(*text).value_or(answer);
    Send(response, answer);
}

void BackendServices::PeriodicAction(const Request& request, Response& response) {
    PlayerRecord* player = FindPlayer(request, response);
    if (!player) return;
    const std::string name = request.matches[1];
    const Object actions = engine::ParseJsonTable(ReadData("periodic_actions.json").value_or("")).value_or(Object());
    const auto* action = actions[name].If<Object>();
    if (!action) return Refuse(response, 404);

    const int increase = std::max(1, std::atoi(request.get_param_value("incAmount").c_str()));
    const auto* known = player->actions[name].If<Object>();
    Object state = known ? *known : Object{{"amount", 0}, {"lastUpdate", 0}, {"totalGiven", 0}};
    const std::string status = CountAction(*action, state, increase, game_.Options());
    const bool isGranted = status == "OK_BENEFIT_GRANTED";
    if (isGranted) players_.AccountOf(*player).coins += (*action)["coins"].ToInt64();
    player->actions.Set(name, state);
    players_.Save();

    state.Set("isGranted", isGranted);
    state.Set("status", status);
    state.Set("periodicAction", *action);
    Send(response, state);
}

}  // namespace sandbox
