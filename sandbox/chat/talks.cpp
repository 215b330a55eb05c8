#include "sandbox/chat/talks.h"

#include <algorithm>

#include "engine/culture/unicode.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/chat/small_talk.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr std::size_t kLongestText = 500;
constexpr std::int32_t kUsualPage = 20, kLargestPage = 100;
constexpr std::size_t kMostKept = 50;
constexpr milliseconds kTimeToThink{1'500};
constexpr seconds kTimeBetweenNews{60};

/// Guests of the lobby: they answer whoever speaks to them or to all. In the room everybody sees where they are from.
constexpr struct Guest {
    std::int64_t id;
    const char* name;
    const char* country;
    const char* colors[2];  ///< that she has bought: of her words, and behind them
} kGuests[] = {{900'001, "Ada", "gb", {}}, {900'004, "Ines", "es", {"#7A1FA2", "#F3D9FF"}}};
constexpr const Guest& kWriter = kGuests[1];  ///< to those who are new

constexpr const char* kPhrases[] = {"Chat.Phrase.Thanks", "Chat.Phrase.WellPlayed", "Chat.Phrase.GoodLuck"};
constexpr const char* kStickers[] = {"laugh", "wow", "love", "oops", "cry"};

GameServerArray ShownCountry() { return GameServerArray::Of(GameServerObject{{"t", 0}, {"de", "lobby.chat.country"}}); }

GameServerObject StickerMeta(const std::string& sticker) {
    return {{"type", "Sticker"},
            {"pack", "default"},
            {"url", "stickers/default/" + sticker},
            {"translated_from_sender", false}};
}

template <class T>
T ReadOr(const GameServerObject& params, std::string_view key, T otherwise) {
    const T* const value = params.Find<T>(key);
    return value ? *value : otherwise;
}

GameServerObject MetaIn(const GameServerObject& params) {
    const auto* const meta = params.Find<GameServerObject>("meta");
    return meta ? *meta : GameServerObject(nullptr);
}

}  // namespace

Talks::Talks(GameServer& game) : game_(game), random_(game.Options().seed) {
    using Answer = std::optional<GameServerObject>;
    game.Add("lobby.message", [this](Account& account, const Params& params) -> Answer {
        OnMessage(account, params);
        return std::nullopt;
    });
    game.Add("lobby.privateChat", [this](Account& account, const Params&) -> Answer { return ListOf(account); });
    game.Add("lobby.privateChatHistory",
             [this](Account& account, const Params& params) -> Answer { return HistoryOf(account, params); });
    game.Add("lobby.report", [this](Account& account, const Params& params) -> Answer {
        reports.push_back({account.id, ReadOr<std::string>(params, "m", ""), ReadOr<std::string>(params, "h", "")});
        return std::nullopt;
    });
}

void Talks::Update() {
    if (game_.Options().hasTalkativeGuests && !std::exchange(areGuestsHere_, true)) LetGuestsIn();
    while (!later_.empty() && later_.begin()->first <= game_.Options().clock()) {
        const auto what = std::move(later_.extract(later_.begin()).mapped());
        what();
    }
    if (game_.Options().newsPicture.empty() || game_.Options().clock() < nextNews_) return;
    if (std::exchange(nextNews_, game_.Options().clock() + kTimeBetweenNews) != milliseconds()) TellNews();
}

void Talks::TellNews() {
    const std::string& picture = game_.Options().newsPicture;
    const Params link{{"text", "pic"}, {"expandedURL", picture}, {"displayURL", "a picture"}};
    const Params news{{"id", NextTime()},
                      {"text", "Tonight we play for double coins! pic"},
                      {"user", Params{{"screenName", "Rudivirod"}, {"profileImageURL", picture}}},
                      {"mediaEntities", GameServerArray()},
                      {"urlEntities", GameServerArray::Of(link)}};
    for (const Account* const each : game_.PeopleAt(nullptr)) game_.Tell(*each, "twitter.status", news);
}

void Talks::Later(milliseconds time, std::function<void()> what) {
    later_.emplace(game_.Options().clock() + time, std::move(what));
}

std::int64_t Talks::NextTime() { return lastTime_ = std::max(lastTime_ + 1, game_.Options().UnixTime()); }

// What people say

/// Nobody speaks as the game, and stickers are those of the packs.
bool Talks::IsDecent(const Saying& saying) {
    const std::size_t length = engine::Utf16Length(saying.text);
    if (length == 0 || length > kLongestText) return false;
    const std::string type = ReadOr<std::string>(saying.meta, "type", "");
    if (type != "Sticker") return type != "System";
    const std::string url = ReadOr<std::string>(saying.meta, "url", "");
    const std::string folder = "stickers/" + ReadOr<std::string>(saying.meta, "pack", "") + "/";
    return url.starts_with(folder) && url.find_first_of("/.:", folder.size()) == url.npos;
}

void Talks::OnMessage(const Account& account, const Params& params) {
    const Saying saying{std::string(engine::Trim(ReadOr<std::string>(params, "m", ""))),
                        ReadOr<std::string>(params, "l", "en"), MetaIn(params)};
    if (!IsDecent(saying) || !floods_.Admits(account.id, game_.Options().clock())) return;
    const Speaker speaker{account.id, account.nickname, account.country, game_.BenefitsOf(account)};
    const auto receiver = ReadOr<std::int64_t>(params, "id", 0);
    const auto& mayReach = game_.Options().mayReach;
    if (receiver > 0 && mayReach && !mayReach(account.id, receiver)) return;
    const MatchRoom* const match = game_.FindMatch(account);
    if (receiver > 0)
        SayTo(speaker, saying, receiver);
    else
        SayToAll(speaker, saying, match);
    if (match && receiver == 0)
        LetBotAnswer(account, saying);
    else
        LetGuestsAnswer(account, saying, receiver);
}

void Talks::SayToAll(const Speaker& speaker, const Saying& saying, const MatchRoom* match) {
    lastPublic_[speaker.id] = game_.Options().UnixTime();
    const GameServerArray sender =
        GameServerArray::Of(nullptr, speaker.name, nullptr, nullptr, nullptr, nullptr, speaker.id, speaker.country);
    Params message{{"d", GameServerArray::Of(saying.text, saying.language, nullptr, std::int32_t(-1), sender,
                                             speaker.benefits, std::int64_t(0))},
                   {"z", match ? "GAME" : "LOBBY"}};
    if (saying.meta) message.Put("meta", saying.meta);
    for (const Account* const each : game_.PeopleAt(match)) game_.Tell(*each, "lobby.message", message);
}

void Talks::SayTo(const Speaker& speaker, const Saying& saying, std::int64_t receiver) {
    Between(speaker.id, receiver).push_back({speaker.id, lastWords_ = NextTime(), saying.text, saying.meta});
    const GameServerArray sender =
        GameServerArray::Of(nullptr, speaker.name, nullptr, nullptr, nullptr, nullptr, speaker.id, speaker.country);
    Params message{{"d", GameServerArray::Of(saying.text, saying.language, nullptr, std::int32_t(-1), sender,
                                             speaker.benefits, receiver)},
                   {"z", "LOBBY"}};
    if (saying.meta) message.Put("meta", saying.meta);
    for (const std::int64_t id : {speaker.id, receiver})
        if (const Account* const account = game_.People().Find(id)) game_.Tell(*account, "lobby.message", message);
}

void Talks::Write(std::int64_t from, const std::string& name, const Account& to, const std::string& text,
                  const Params& meta) {
    SayTo({from, name, "", {}}, {text, "en", meta}, to.id);
}

void Talks::Say(const MatchRoom& match, const Account& bot, const std::string& text, const Params& meta) {
    SayToAll({bot.id, bot.nickname, "", {}}, {text, "en", meta}, &match);
}

// What was said

std::deque<Talks::Line>& Talks::Between(std::int64_t one, std::int64_t other) {
    return talks_[std::minmax(one, other)];
}

Talks::Params Talks::ListOf(const Account& account) {
    std::vector<std::pair<const Line*, std::int64_t>> talks;
    for (const auto& [people, talk] : talks_)
        if (!talk.empty() && (people.first == account.id || people.second == account.id))
            talks.emplace_back(&talk.back(), people.first == account.id ? people.second : people.first);
    std::ranges::sort(talks, std::greater(), [](const auto& each) { return each.first->time; });
    if (talks.size() > std::size_t(kLargestPage)) talks.resize(kLargestPage);
    GameServerArray chats;
    for (const auto& [line, other] : talks) {
        const auto* const guest = std::ranges::find(kGuests, other, &Guest::id);
        const Account* const known = game_.FindPerson(other);
        const std::string name = guest != std::end(kGuests) ? guest->name : known ? known->nickname : "";
        chats.Add(GameServerObject{{"timestamp", line->time},
                                   {"withUser", GameServerObject{{"id", other}, {"nickname", name}}},
                                   {"lastMessage", GameServerObject{{"message", line->text}}}});
    }
    Params answer{{"chats", chats}};
    const auto last = lastPublic_.find(account.id);
    if (last != lastPublic_.end()) answer.Put("lastPublicMessage", last->second);
    return answer;
}

Talks::Params Talks::HistoryOf(const Account& account, const Params& params) {
    const auto other = ReadOr<std::int64_t>(params, "id", 0);
    const auto from = ReadOr<std::int64_t>(params, "from", -1), until = ReadOr<std::int64_t>(params, "until", -1);
    const auto limit = std::size_t(std::clamp(ReadOr<std::int32_t>(params, "limit", kUsualPage), 1, kLargestPage));
    std::vector<const Line*> lines;
    for (const Line& line : Between(account.id, other))
        if (line.time > from && (until == -1 || line.time < until)) lines.push_back(&line);
    if (lines.size() > limit) {
        if (from == -1)
            lines.erase(lines.begin(), lines.end() - std::ptrdiff_t(limit));
        else
            lines.resize(limit);
    }
    GameServerArray history;
    for (const Line* const line : lines) {
        GameServerObject entry{{"from", line->from}, {"message", line->text}, {"timestamp", line->time}};
        if (line->meta) entry.Put("meta", line->meta);
        history.Add(entry);
    }
    Params answer{{"id", other}, {"history", history}};
    if (from != -1) answer.Put("from", from);
    return answer;
}

engine::ValueList Talks::Keep() const {
    engine::ValueList kept;
    for (const auto& [people, talk] : talks_)
        for (std::size_t i = talk.size() - std::min(talk.size(), kMostKept); i < talk.size(); ++i)
            kept.push_back(engine::Table{{"one", people.first},
                                         {"other", people.second},
                                         {"from", talk[i].from},
                                         {"time", talk[i].time},
                                         {"text", talk[i].text},
                                         {"meta", engine::GameServerValue(talk[i].meta).ToValue()}});
    return kept;
}

void Talks::Recall(const engine::ValueList& kept) {
    for (const engine::Value& entry : kept) {
        const engine::Table& line = TableOf(entry);
        Params meta = line["meta"].IsTable() ? Params() : nullptr;
        for (const auto& [key, value] : TableOf(line["meta"]))  // words and switches
            value.If<bool>() ? meta.Put(key, *value.If<bool>()) : meta.Put(key, TextIn(TableOf(line["meta"]), key));
        const std::int64_t time = NumberIn(line, "time");
        Between(NumberIn(line, "one"), NumberIn(line, "other"))
            .push_back({NumberIn(line, "from"), time, TextIn(line, "text"), meta});
        lastTime_ = lastWords_ = std::max(lastTime_, time);
    }
}

// Who answers

void Talks::LetGuestsIn() {
    for (const Guest& guest : kGuests) game_.AddLobbyGuest(guest.name, guest.id);
}

void Talks::LetGuestsAnswer(const Account& account, const Saying& saying, std::int64_t receiver) {
    if (!game_.Options().hasTalkativeGuests) return;
    const std::int64_t player = account.id;
    for (const Guest& guest : kGuests) {
        if (receiver != 0 && receiver != guest.id) continue;
        if (receiver == 0 && random_() % 2 == 0) continue;
        const Speaker speaker{guest.id, guest.name, guest.country, receiver == 0 ? ShownCountry() : GameServerArray()};
        const bool sendsSticker = random_() % 4 == 0;
        Saying answer{SmallTalk(saying.language, said_[{guest.id, receiver == 0 ? 0 : player}]++),
                      saying.language,
                      {{"type", "User"}}};
        if (guest.colors[0]) answer.meta.Put("color_text", guest.colors[0]).Put("color_bg", guest.colors[1]);
        if (sendsSticker)
            answer = {guest.name, saying.language, StickerMeta(kStickers[random_() % std::size(kStickers)])};
        Later(kTimeToThink + seconds(&guest - kGuests), [this, speaker, answer, receiver, player] {
            receiver == 0 ? SayToAll(speaker, answer, nullptr) : SayTo(speaker, answer, player);
        });
    }
    // Whoever is new in the lobby gets a letter.
    if (receiver != 0 || !Between(player, kWriter.id).empty()) return;
    Later(seconds(4), [this, player, language = saying.language] {
        SayTo({kWriter.id, kWriter.name, kWriter.country, {}}, {SmallTalk(language, 0), language, nullptr}, player);
    });
}

/// To a phrase of the older scenes they say the same.
void Talks::LetBotAnswer(const Account& account, const Saying& saying) {
    const std::string older = saying.text.starts_with("[ic]:") ? saying.text : "";
    if (random_() % 4 == 0 && older.empty()) return;
    const std::size_t words = random_();
    Later(kTimeToThink, [this, player = account.id, words, older] {
        const Account* const known = game_.People().Find(player);
        const MatchRoom* const match = known ? game_.FindMatch(*known) : nullptr;
        const std::vector<Account> bots = match ? match->Bots() : std::vector<Account>();
        if (bots.empty()) return;
        const Account& bot = bots[words % bots.size()];
        if (!older.empty()) return Say(*match, bot, older, nullptr);
        const std::string phrase = kPhrases[words / 2 % std::size(kPhrases)];
        if (words % 2 == 0)
            return Say(*match, bot, bot.nickname, StickerMeta(kStickers[words / 2 % std::size(kStickers)]));
        Say(*match, bot, phrase, {{"type", "Instant"}, {"locale_key", phrase}, {"translated_from_sender", false}});
    });
}

}  // namespace sandbox
