#include "sandbox/minigames/quiz.h"

#include <vector>

#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using httplib::Request;

namespace {

constexpr std::int64_t NoRightAnswer = -1;  ///< the first one of the data is right

}  // namespace

Quiz::Quiz(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts, std::string file)
    : game_(game), players_(players), payouts_(payouts), file_(std::move(file)), random_(game.Options().seed) {
    services.AddForPlayer("GET", "/web/game/[^/]+/minigame/quiz/question",
                          [this](PlayerRecord& player, const Request& request) {
                              return BackendReply{.body = Describe(player, BackendServices::LanguageOf(request))};
                          });
    services.AddForPlayer("POST", "/web/game/[^/]+/minigame/quiz/answer",
                          [this](PlayerRecord& player, const Request& request) {
                              const std::string& answer = request.get_param_value("answerIdx");
                              return Answer(player, std::atoll(answer.c_str()), BackendServices::LanguageOf(request));
                          });
}

Quiz::Object Quiz::Data() const { return ReadJsonTable(file_); }

Quiz::Object& Quiz::StateOf(PlayerRecord& player) { return Kept(player.more, "quiz"); }

std::int64_t Quiz::Today() const { return game_.Options().UnixTime() / 86'400'000; }

std::int64_t Quiz::CostFor(PlayerRecord& player) {
    return NumberIn(StateOf(player), "day") == Today() ? NumberIn(Data(), "cost") : 0;
}

ValueList& Quiz::KnownToday(PlayerRecord& player) {
    Object& state = StateOf(player);
    if (NumberIn(state, "day") != Today()) state.Remove("known");
    return Kept<ValueList>(state, "known");
}

/// Not the same one twice in a row, if there is another.
void Quiz::Draw(PlayerRecord& player) {
    Object& state = StateOf(player);
    const Object data = Data();
    const ValueList& questions = ListIn(data, "questions");
    std::vector<std::int64_t> open;
    for (std::int64_t i = 0; i < std::int64_t(questions.size()); ++i)
        if (!Contains(KnownToday(player), i)) open.push_back(i);
    if (open.size() > 1 && state.Contains("question")) std::erase(open, NumberIn(state, "question"));
    state.Remove("order");
    if (open.empty()) return players_.Save();
    const std::int64_t next = open[std::size_t(random_.Below(int(open.size())))];
    state.Set("question", next);
    const int answers = int(ListIn(TableOf(questions[std::size_t(next)]), "es").size()) - 1;
    ValueList order;
    for (int i = 0; i < answers; ++i) order.push_back(i);
    for (int i = 0; i < int(order.size()); ++i)
        std::swap(order[std::size_t(i)], order[std::size_t(random_.Between(i, int(order.size()) - 1))]);
    state.Set("order", order);
    players_.Save();
}

Quiz::Object Quiz::Describe(PlayerRecord& player, const std::string& language) {
    if (!StateOf(player).Contains("order")) Draw(player);
    const Object &state = StateOf(player), data = Data();
    const ValueList& questions = ListIn(data, "questions");
    const auto which = std::size_t(NumberIn(state, "question"));
    const bool isAny = state.Contains("order") && which < questions.size();
    const Object question = isAny ? TableOf(questions[which]) : Object();
    const ValueList& words = ListIn(question, question.Contains(language) ? language : "es");
    ValueList responses;
    for (const Value& place : ListIn(state, "order"))
        if (const auto at = std::size_t(place.ToInt64() + 1); at < words.size()) responses.push_back(words[at]);
    return {{"quiz", Object{{"config", Object{{"timeToAnswer", data["timeToAnswer"]},
                                              {"cost", CostFor(player)},
                                              {"costCurrency", "lobby.coins"}}}}},
            {"question", Object{{"text", words.empty() ? Value("") : words.front()}, {"responses", responses}}}};
}

BackendReply Quiz::Answer(PlayerRecord& player, std::int64_t answer, const std::string& language) {
    constexpr int TooPoor = 402, NothingAsked = 409;
    Object& state = StateOf(player);
    if (!state.Contains("order")) return {.status = NothingAsked};
    const std::int64_t cost = CostFor(player), prize = NumberIn(Data(), "prize");
    if (players_.AccountOf(player).coins < cost) return {.status = TooPoor};
    const ValueList order = ListIn(state, "order");
    const bool isChosen = answer >= 0 && answer < std::int64_t(order.size());
    const bool isValid = (isChosen ? order[std::size_t(answer)].ToInt64() : NoRightAnswer) == 0;
    ValueList& known = KnownToday(player);
    if (isValid) known.push_back(state["question"]);
    state.Set("day", Today());
    payouts_.Pay(player, {{"lobby.coins", (isValid ? prize : 0) - cost}});
    Draw(player);
    Object reply = Describe(player, language);
    reply.Set("valid", isValid);
    reply.Set("benefit", Object{{"description", "lobby.coins"}, {"value", isValid ? prize : 0}});
    return {.body = reply};
}

}  // namespace sandbox
