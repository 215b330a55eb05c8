#include "sandbox/campaigns/campaigns.h"

#include "engine/culture/culture.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/buying/store.h"
#include "sandbox/campaigns/older_campaigns.h"
#include "sandbox/campaigns/promotions.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

enum ActionType { Native, Html, Command };
constexpr int MostSteps = 100;  ///< of one campaign: its number stands before those of its steps
constexpr std::int64_t Day = 86'400'000;

Object Parse(const std::string& json) { return engine::ParseJsonTable(json).value_or(Object()); }

constexpr const char* CustomiseGuest = "guest.custom_popups";
constexpr const char* GuestPopups = "enable_change_popup";

/// What the backend keeps of a player's campaigns.
Object& KeptOf(PlayerRecord& player) { return Kept(player.more, "campaigns"); }

/// Players write codes as they like.
bool IsSame(const Value& said, const Value& wanted) {
    const auto *const words = said.If<std::string>(), *const code = wanted.If<std::string>();
    const engine::Culture plain = engine::Culture::Invariant();
    return words && code ? plain.ToUpper(*words) == plain.ToUpper(*code) : said == wanted;
}

}  // namespace

/// A campaign while it is being written.
struct Campaigns::Draft {
    std::int64_t campaign;
    std::string language;
    ValueList actions = {};
};

Campaigns::Campaigns(BackendServices& services, GameServer& game, PlayerRecords& players, const Store& store,
                     const Promotions& promotions, const BackendOptions& options)
    : game_(game), players_(players), store_(store), promotions_(promotions), options_(options) {
    AddOlderCampaigns(game, store, options);
    services.AddForPlayer("GET", "/web/campaign/[^/]+/[^/]+", [this](PlayerRecord& player, const auto& request) {
        return BackendReply{.body = Answer(player, request)};
    });
    services.AddForPlayer("POST", "/web/campaign/[^/]+/[^/]+/(?:action|show)/(\\d+)",
                          [this](PlayerRecord& player, const auto& request) {
                              const bool isOffered = Count(player, std::atoll(request.matches[1].str().c_str()));
                              return BackendReply{.status = isOffered ? 200 : 404};
                          });
    services.Add("GET", "/api/campaign/[^/]+/[^/]+/decisionPoints", [this](const auto&, auto& response) {
        ValueList points;
        for (const auto& [name, plan] : ReadJsonTable(options_.data + "/" + options_.campaigns))
            points.push_back(Object{{"value", name}});
        response.set_content(engine::WriteJson(points).value(), "application/json");
    });
    services.Add("GET", "/home/campaign/[^/]+/[^/]+/([a-z_]+)",
                 [this](const auto& request, auto& response) { ShowPage(request, response); });
}

std::int64_t Campaigns::Today() const { return game_.Options().UnixTime() / Day; }

Object Campaigns::Answer(PlayerRecord& player, const httplib::Request& request) {
    if (options_.campaigns.empty()) return {};
    const Object plans = ReadJsonTable(options_.data + "/" + options_.campaigns);
    const std::string moment = request.get_param_value("decisionPoint");
    Object plan = TableOf(plans[moment]);
    const bool isGuest =
        player.secret.find(':') == std::string::npos;  // others come back by the network that knows them
    if (plan.IsEmpty() || (plan["forGuests"] == Value(true) && !isGuest)) return {};
    const Object client = Parse(request.get_param_value("clientData"));
    for (const auto& [key, value] : TableOf(plan["when"]))
        if (!IsSame(client[key], value)) return {};
    std::int64_t number = 1;
    for (const auto& [name, other] : plans) {
        if (name == moment) break;
        ++number;
    }
    const bool isDaily = plan["onceADay"] == Value(true);
    const Object& kept = KeptOf(player);
    if (isDaily && TableOf(kept["shown"])[std::to_string(number)].ToInt64() == Today()) return {};

    if (TextIn(plan, "command") == CustomiseGuest && !AskForWhatIsMissing(player, plan)) return {};
    if (!WouldPay(player, plan)) return {};

    Draft draft{.campaign = number, .language = BackendServices::LanguageOf(request)};
    const Object tree = StepOf(plan, draft);
    KeptOf(player).Set("offered", number);
    return {{"tree", tree}, {"actions", draft.actions}};
}

bool Campaigns::AskForWhatIsMissing(const PlayerRecord& player, Object& plan) const {
    const Account& account = players_.AccountOf(player);
    const auto isThere = [&](const Value& popup) {
        const std::string name = TextIn(TableOf(popup), "name_popup");
        return (name == "change_nickname" && account.HasChosenName()) ||
               (name == "change_avatar" && promotions_.HasFace(player));
    };
    Object content = TableOf(plan["content"]);
    const auto* const all = content[GuestPopups].If<ValueList>();
    ValueList missing = all ? *all : ValueList();
    std::erase_if(missing, isThere);
    const bool isAnyMissing = !missing.empty();
    content.Set(GuestPopups, std::move(missing));
    plan.Set("content", std::move(content));
    return isAnyMissing;
}

bool Campaigns::WouldPay(const PlayerRecord& player, const Object& plan) const {
    const std::string name = TextIn(TableOf(TableOf(plan["ACCEPT"])["content"]), "periodicAction");
    if (name.empty()) return true;
    const Object actions = ReadJsonTable(options_.data + "/periodic_actions.json");
    const Object &action = TableOf(actions[name]), &done = TableOf(player.actions[name]);
    const std::int64_t limit = NumberIn(action, "givenLimit");
    const bool isTime = game_.Options().IsOlder(NumberIn(done, "lastUpdate"), NumberIn(action, "everyMs"));
    return isTime && (limit == 0 || NumberIn(done, "totalGiven") < limit);
}

/// A step is a page, a question that the game asks by itself, or a command alone.
Object Campaigns::StepOf(const Object& plan, Draft& draft) const {
    const std::int64_t id = draft.campaign * MostSteps + std::int64_t(draft.actions.size());
    const std::string page = TextIn(plan, "page"), question = TextIn(plan, "question");
    const ActionType type = !page.empty() ? Html : !question.empty() ? Native : Command;
    const std::string command = type == Native ? question : TextIn(plan, "command");
    draft.actions.push_back(Object{{"id", id},
                                   {"type", type},
                                   {"actionCommand", Object{{"name", command}}},
                                   {"content", TableOf(plan["content"])}});
    Object step{{"idCampaign", draft.campaign}, {"id", id}, {"idAction", id}};
    if (type == Html)
        step.Set("url", "/home/campaign/{gameName}/{environment}/" + page + (page.find('?') == page.npos ? "?" : "&") +
                            "lang=" + draft.language);
    for (const char* answer : {"ACCEPT", "REJECT", "ALL", "UNDEFINED"})
        if (plan.Contains(answer)) step.Set(answer, StepOf(TableOf(plan[answer]), draft));
    return step;
}

bool Campaigns::Count(PlayerRecord& player, std::int64_t step) {
    const std::int64_t campaign = step / MostSteps;
    Object& kept = KeptOf(player);
    if (campaign == 0 || kept["offered"].ToInt64() != campaign) return false;
    Kept(kept, "shown").Set(std::to_string(campaign), Today());
    players_.Save();
    return true;
}

// Their pages

void Campaigns::ShowPage(const httplib::Request& request, httplib::Response& response) {
    const PlayerRecord* const player = players_.FindByToken(request.get_param_value("kestrowToken"));
    auto page = engine::ReadWholeFile(options_.data + "/content/campaigns/" + request.matches[1].str() + ".html");
    response.status = !player ? 401 : !page ? 404 : 200;
    if (response.status != 200) return;
    constexpr std::string_view Place = "{campaign}";
    std::string content = engine::WriteJson(ContentOf(*player, request)).value();
    for (std::size_t at = content.find('<'); at != content.npos; at = content.find('<', at))
        content.replace(at, 1, "\\u003c");
    if (const std::size_t at = page->find(Place); at != page->npos) page->replace(at, Place.size(), content);
    response.set_content(*page, "text/html;charset=utf-8");
}

Object Campaigns::ContentOf(const PlayerRecord& player, const httplib::Request& request) const {
    const Object client = Parse(request.get_param_value("clientData"));
    const std::int64_t missing =
        std::max<std::int64_t>(0, client["amount_needed"].ToInt64() - client["amount_wallet"].ToInt64());
    const std::int64_t currency = std::atoll(request.get_param_value("currency").c_str());
    const std::string sku = request.get_param_value("pack");
    return {{"name", players_.AccountOf(player).nickname},
            {"missing", missing},
            {"pack", sku.empty() ? store_.PackFor(currency, missing) : store_.Offer(sku)},
            {"present", promotions_.CoinsFor(player, request.get_param_value("promo"))}};
}

}  // namespace sandbox
