#include "sandbox/backend/backend.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <future>
#include <map>

#include "client/base/util/text/cipher_ext.h"
#include "engine/data/json.h"
#include "engine/gfx/image.h"
#include "engine/web/web.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/backend/orders.h"
#include "sandbox/battle_pass/battle_pass.h"
#include "sandbox/chat/talks.h"
#include "sandbox/content/bundle_folder.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/minigames/minigames.h"
#include "sandbox/rewards/gifts.h"
#include "tests/support/files.h"
#include "tests/support/web_steps.h"

namespace sandbox {
namespace {

using engine::Value;
using testing::HasSubstr;
using Object = engine::Table;

class BackendTest : public testing::Test {
protected:
    engine::WebAnswer Call(engine::WebRequest request) {
        request.url = backend->Url(request.url);
        if (!token.empty()) request.headers.push_back({"Authorization", "Bearer " + token});
        const auto answer = engine::Web::Current().Send(std::move(request));
        const bool isDone = test_support::StepUntil(
            app, [&] { backend->Update(); }, [&] { return answer.IsDone(); });
        return isDone ? answer.Result() : engine::WebAnswer{.error = "no answer"};
    }
    Object Get(const std::string& path) { return Read(Call({.url = path})); }
    Object Post(const std::string& path, const std::string& body = std::string(1, '\0')) {
        return Read(Call({.url = path, .method = engine::WebMethod::Post, .body = body}));
    }
    static Object Read(const engine::WebAnswer& answer) {
        EXPECT_TRUE(answer.IsSuccess()) << answer.error << answer.body;
        const auto json = engine::ParseJson(answer.body);
        return json && json->IsTable() ? *json->If<Object>() : Object();
    }
    void LogIn(const std::string& secret) {
        token.clear();
        token = *Read(Call({.url = "/web/login/guest/token",
                            .method = engine::WebMethod::Post,
                            .form = {{"secret", secret}}}))["authToken"]
                     .If<std::string>();
    }
    void Restart(const std::string& data = "sandbox/data") {
        backend.reset();
        game = std::make_unique<GameServer>(GameServerOptions{.listens = false, .clock = [this] { return now; }});
        backend =
            std::make_unique<Backend>(*game, BackendOptions{.data = data, .playersFile = app.folder / "players.json"});
    }

    test_support::TestApplication app;
    std::chrono::milliseconds now{1'000};
    std::unique_ptr<GameServer> game;
    std::unique_ptr<Backend> backend;
    std::string token;

    BackendTest() { Restart(); }
};

TEST_F(BackendTest, TellsGlobalPropertiesOnlyOnce) {
    const auto answer = Call({.url = "/api/globalProperties?gameName=x"});
    const Object properties = Read(answer);
    EXPECT_EQ((*properties["endpoints"].If<Object>())["web"], Value(backend->Url("/web")));
    const auto* game = properties["game"].If<Object>();
    const auto* sources = (*game)["sources"].If<Object>();
    const std::string inventory = *(*sources)["bundle_inventory"].If<std::string>();
    EXPECT_TRUE(Call({.url = inventory.substr(backend->Url("").size())}).IsSuccess());

    std::string checksum;
    for (const char c : Kestrow::SDK::Extensions::CipherExt::GenerateSHA1(answer.body))
        checksum += char(std::tolower(c));
    const auto again = Call({.url = "/api/globalProperties?checksum=" + checksum});
    EXPECT_EQ(again.status, 304);
    EXPECT_EQ(again.body, "");
}

TEST_F(BackendTest, HandsOutWhatTheGameServerWantsToSee) {
    EXPECT_EQ(Call({.url = "/web/login/session/new", .method = engine::WebMethod::Post}).status, 401);
    LogIn("device-1");
    const Object session = Post("/web/login/session/new");
    const auto* credentials = session["gameServerCredentials"].If<Object>();
    const Account* account = game->People().Find(*(*credentials)["username"].If<std::string>());
    ASSERT_TRUE(account);
    EXPECT_EQ((*credentials)["password"], Value(account->password));
    EXPECT_EQ((*session["authData"].If<Object>())["idUser"], Value(std::to_string(account->id)));
    EXPECT_EQ(Get("/web/game/server")["zone"], Value("Rudivirod"));
    EXPECT_EQ(backend->Calls().back().headers["authorization"], Value("Bearer " + token));
}

TEST_F(BackendTest, KnowsPlayersByEitherOfTheNetworksThatTheyHaveLinked) {
    const auto logIn = [&](const std::string& network, const std::string& person, const char* step = "token") {
        const auto proof =
            engine::ParseJson(Call({.url = "/web/sandbox/social/token?network=" + network + "&person=" + person}).body);
        const char* const field = network == "facebook" ? "token" : "id_token";
        token = TextIn(Read(Call({.url = "/web/login/" + network + "/" + step,
                                  .method = engine::WebMethod::Post,
                                  .form = {{field, *proof->If<std::string>()}}})),
                       "authToken");
        return TextIn(TableOf(Post("/web/login/session/new")["authData"]), "idUser");
    };
    logIn("google-play", "ada");
    logIn("google-play", "another-ada", "merge");
    EXPECT_EQ(logIn("facebook", "ada", "merge"), "1");
    logIn("facebook", "bea");
    EXPECT_EQ(logIn("google-play", "bea", "merge"), "2");
    Restart();
    for (const char* const network : {"google-play", "facebook"}) {
        EXPECT_EQ(logIn(network, "ada"), "1") << network;
        EXPECT_EQ(logIn(network, "bea"), "2") << network;
    }
    EXPECT_EQ(logIn("google-play", "another-ada"), "1");
}

TEST_F(BackendTest, KeepsEachPlayersSettingsOverARestart) {
    LogIn("device-1");
    const std::string path = "/web/user/config/7/rudivirod";
    EXPECT_TRUE(Get(path + "?property=prefs%232").IsEmpty());
    Post(path, R"({"prefs#2":"packed"})");
    const std::int64_t id = backend->Players().Find("device-1").account;
    game->People().Find(id)->coins = 77;
    LogIn("device-2");
    EXPECT_TRUE(Get(path + "?property=prefs%232").IsEmpty());
    backend->Players().Save();

    Restart();
    LogIn("device-1");
    EXPECT_EQ(Get(path + "?property=prefs%232"), (Object{{"prefs#2", "packed"}}));
    EXPECT_EQ(backend->Players().Find("device-1").account, id);
    EXPECT_EQ(game->People().Find(id)->coins, 77);
}

/// Nobody says so when a match, the game server's store or a level changes an account.
TEST_F(BackendTest, KeepsWhatPlayersWinAndLose) {
    LogIn("device-1");
    const std::int64_t id = backend->Players().Find("device-1").account;
    Account& played = *game->People().Find(id);
    played.coins = 7'900;
    played.experience = 110;
    played.gamesPlayed = 3;
    played.trophies = 7;
    played.stake = 300;
    played.options = {2, 4};
    const Account before = played;
    backend->Update();
    Restart();
    EXPECT_TRUE(*game->People().Find(id) == before);
}

/// No account changes with them, and the match that they belong to may never end.
TEST_F(BackendTest, KeepsCapturedPawns) {
    const auto capture = [&] {
        LogIn("device-1");
        PlayerRecord& player = backend->Players().Find("device-1");
        for (const auto& hear : game->Options().pawnCaptured) hear(backend->Players().AccountOf(player));
        backend->Update();
        return TextIn(TableOf(ListIn(TableOf(player.more["missions"]), "events").back()), "uuid");
    };
    const std::string first = capture();
    Restart();
    EXPECT_NE(capture(), first) << "clients would take it for the same one";
    const Object daily = Post("/web/missions/decisionPoint/DAILY");
    const Object& mission = TableOf(ListIn(daily, "userMissions")[1]);
    ASSERT_EQ(TableOf(mission["mission"])["uid"], Value("capture_one"));
    const std::string path = "/web/missions/status/" + std::to_string(NumberIn(mission, "id")) + "/COMPLETED";
    const Object answer = Post(path, R"({"capture_one": [{"uid": "pawnkilled", "uuid": ")" + first + R"("}]})");
    EXPECT_EQ(answer["status"], Value("COMPLETED"));
}

/// A folder in the file's way is a full disk also for root.
TEST_F(BackendTest, GoesOnWhileTheDiskIsFullAndSavesAllAfterwards) {
    LogIn("device-1");
    int complaints = 0;
    backend->Options().log = [&](const std::string& line) { complaints += line.find("players.json") != line.npos; };
    const std::filesystem::path obstacle = app.folder / "players.json.new";
    std::filesystem::create_directory(obstacle);

    PlayerRecord& player = backend->Players().Find("device-1");
    const std::int64_t id = player.account;
    for (const auto& hear : game->Options().matchEnded) hear(backend->Players().AccountOf(player), true);
    game->Options().matchReported({.players = {{.account = id, .isPerson = true}}});
    const engine::WebRequest reward{.url = "/web/game/7/periodicAction/watchVideo?incAmount=2",
                                    .method = engine::WebMethod::Post,
                                    .headers = {{"Idempotency-Key", "1"}}};
    for (int i = 0; i < 3; ++i, now += std::chrono::seconds(1)) EXPECT_EQ(Call(reward).status, 500);
    EXPECT_EQ(ListIn(Get("/web/user/game"), "values").size(), 1u) << "whoever only reads can go on";
    EXPECT_TRUE(Call({.url = "/web/game/7/ranking"}).IsSuccess());
    EXPECT_EQ(complaints, 1);

    std::filesystem::remove(obstacle);
    now += std::chrono::seconds(1);
    backend->Update();
    const auto all = engine::WriteJson(player.more, true);
    Restart();
    EXPECT_EQ(engine::WriteJson(backend->Players().Find("device-1").more, true), all);
    EXPECT_EQ(game->People().Find(id)->coins, 10'050);
    EXPECT_TRUE(Call(reward).IsSuccess());
    EXPECT_EQ(game->People().Find(id)->coins, 10'050) << "it was given already";
}

TEST_F(BackendTest, KeepsWhatTwoHaveSaidOverARestart) {
    LogIn("a");
    const Account& ada = *game->People().Find(std::int64_t(1));
    const engine::GameServerObject sticker{{"type", "Sticker"}, {"translated_from_sender", false}};
    game->Talks().Write(2, "Bob", ada, "Say \"hi\"!");
    game->Talks().Write(2, "Bob", ada, "Bob", sticker);
    backend->Update();
    const std::int64_t last = game->Talks().LastWords();
    game->Talks().TellNews();
    EXPECT_EQ(game->Talks().LastWords(), last) << "else all players would be written each minute";
    Restart();
    const auto& talk = game->Talks().Between(1, 2);
    ASSERT_EQ(talk.size(), 2u);
    EXPECT_EQ(talk[0].from, 2);
    EXPECT_EQ(talk[0].text, "Say \"hi\"!");
    EXPECT_FALSE(talk[0].meta);
    EXPECT_EQ(talk[1].meta, sticker);
    EXPECT_EQ(talk[1].time, last);
}

/// They can post whatever a form can hold, wherever they come from.
TEST_F(BackendTest, TakesNoOrdersFromPagesOfTheWeb) {
    LogIn("device-1");
    Account& account = *game->People().Find(backend->Players().Find("device-1").account);
    const std::string order = R"({"account": ")" + account.user + R"(", "path": "/web/*", "status": 503})";
    const auto post = [&](const char* path, const std::string& kind) {
        return Call(
                   {.url = path, .method = engine::WebMethod::Post, .headers = {{"Content-Type", kind}}, .body = order})
            .status;
    };
    for (const char* const kind :
         {"text/plain", "text/plain; application/json", "application/x-www-form-urlencoded", ""})
        for (const char* const path : {"/sandbox/faults", "/sandbox/levelup"}) EXPECT_EQ(post(path, kind), 415) << kind;
    EXPECT_EQ(account.Level(), 1);
    EXPECT_EQ(Call({.url = "/web/now"}).status, 200);
    for (const char* const kind : {"application/json", "application/json; charset=utf-8"})
        EXPECT_EQ(post("/sandbox/levelup", kind), 200);
    EXPECT_EQ(account.Level(), 3);
}

TEST_F(BackendTest, KeepsItsFaultsUntilItIsToldToEndThem) {
    const auto order = [&](const std::string& body) {
        return Call({.url = "/sandbox/faults",
                     .method = engine::WebMethod::Post,
                     .headers = {{"Content-Type", "application/json"}},
                     .body = body})
            .status;
    };
    EXPECT_EQ(order(R"({"path": "/web/now", "status": 503})"), 200);
    for (const char* const unclear : {R"({"path": "/web/now", "status": 404)", R"({"paths": "/web/now"})", "[]", " "}) {
        EXPECT_EQ(order(unclear), 400) << unclear;
        EXPECT_EQ(Call({.url = "/web/now"}).status, 503) << unclear;
    }
    EXPECT_EQ(order("{}"), 200);
    EXPECT_EQ(Call({.url = "/web/now"}).status, 200);
}

TEST_F(BackendTest, CarriesOrdersOutForOnePlayer) {
    LogIn("device-1");
    Account& account = *game->People().Find(backend->Players().Find("device-1").account);
    const std::string address = backend->Url("");
    const auto send = [&](const char* order, const std::string& name, const Object& content = {}) {
        const int port = std::atoi(address.substr(address.rfind(':') + 1).c_str());
        auto sent = std::async(std::launch::async, [=] { return SendOrder(port, order, name, content); });
        while (sent.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) backend->Update();
        return sent.get();
    };
    EXPECT_NE(send("gift", "nobody"), "");
    EXPECT_NE(send("unheard", account.nickname), "");
    EXPECT_EQ(send("levelup", account.nickname), "");
    EXPECT_EQ(account.Level(), 2);

    account.coins = 0;
    EXPECT_EQ(send("gift", std::to_string(account.id)), "");
    EXPECT_EQ(send("gift", account.user, {{"description", "lobby.credits"}, {"value", 7}, {"aggregation", 2}}), "");
    for (const Value& value : {Value(-500), Value(0), Value("many"), Value(), Value(3'000'000'000)})
        for (const char* const name : {"value", "aggregation"})
            EXPECT_THAT(send("gift", account.user, {{name, value}}), HasSubstr(name));
    EXPECT_EQ(game->Options().waitingGifts(account), 2);
    Restart();
    const auto gifts = engine::ParseJson(Call({.url = "/web/game/gift/rudivirod/ANDROID/list/"}).body);
    ASSERT_TRUE(gifts && gifts->IsList());
    for (const Value& gift : *gifts->If<engine::ValueList>()) {
        const auto collect = [&] {
            const std::string id = std::to_string((*gift.If<Object>())["id"].ToInt64());
            return Call({.url = "/web/game/gift/rudivirod/ANDROID/collect/?idGift=" + id,
                         .method = engine::WebMethod::Post})
                .status;
        };
        EXPECT_EQ(collect(), 200);
        EXPECT_EQ(collect(), 404) << "it is paid out once";
    }
    const Account& richer = *game->People().Find(backend->Players().Find("device-1").account);
    EXPECT_EQ(richer.coins, Gifts::UsualCoins);
    EXPECT_EQ(richer.credits, 100 + 14);
}

TEST(Packs, CostLessApieceTheLargerTheyAre) {
    const Value packs = engine::ParseJson(test_support::ReadFile("sandbox/data/packs.json")).value();
    std::map<std::int64_t, double> apiece;  // by currency
    for (const Value& each : *packs.If<engine::ValueList>()) {
        const Object& pack = *each.If<Object>();
        if (!pack.Contains("amount")) continue;
        const double price = pack["price"].ToDouble() / pack["amount"].ToDouble();
        const auto [smaller, isFirst] = apiece.emplace(pack["currency"].ToInt64(), price);
        EXPECT_TRUE(isFirst || price < smaller->second) << *pack["sku"].If<std::string>();
        smaller->second = price;
    }
}

TEST_F(BackendTest, DeliversWhatWasPaidForAlsoWhenItIsSoldNoMore) {
    LogIn("device-1");
    const std::int64_t id = backend->Players().Find("device-1").account;
    const std::string packs = app.folder / "packs.json";
    test_support::WriteFile(packs, R"([{"id": 1, "sku": "pile", "currency": 0, "amount": 3000, "price": 1.99}])");
    Restart(app.folder / "");

    const std::string payer = "%7B%22userid%22:%22" + std::to_string(id) + "%22%7D";
    const Object receipt = Get("/sandbox/store/receipt?product=pile&payload=" + payer);
    test_support::WriteFile(packs, "[]");
    const auto redeem = [&] {
        return Call({.url = "/api/payment/PLAYSTORE/ANDROID/",
                     .method = engine::WebMethod::Post,
                     .form = {{"idUser", std::to_string(id)},
                              {"data",
                               Kestrow::SDK::Extensions::CipherExt::ToBase64(*receipt["Payload"].If<std::string>())},
                              {"transactionId", *receipt["TransactionID"].If<std::string>()}}})
            .status;
    };
    EXPECT_EQ(redeem(), 200);
    EXPECT_EQ(redeem(), 409) << "once";
    EXPECT_EQ(game->People().Find(id)->coins, 13'000);

    std::filesystem::create_directory(app.folder / "players.json.new");  // as if the disk were full
    backend->Players().SaveSoon();
    EXPECT_EQ(redeem(), 500) << "it may still be lost";
}

TEST_F(BackendTest, GoesOnWhileSomebodyChangesItsData) {
    const std::string folder = app.folder / "data";
    std::filesystem::copy("sandbox/data", folder, std::filesystem::copy_options::recursive);
    Restart(folder);
    LogIn("device-1");
    test_support::WriteFile(folder + "/help_desk.json", "");  // before anybody has asked for it
    EXPECT_TRUE(Get("/help/en-us/categories").Contains("categories"));
    app.errors.clear();
    constexpr auto Posted = engine::WebMethod::Post;
    const std::pair<const char*, engine::WebRequest> readers[] = {
        {"battle_pass", {.url = "/mc-minigames/battle-pass/current", .method = Posted}},
        {"missions", {.url = "/web/missions/decisionPoint/TUTORIAL", .method = Posted}},
        {"periodic_actions", {.url = "/web/game/1/periodicAction/none", .method = Posted}},
        {"gameui/LOBBY", {.url = "/web/gameui/x/y/preferences?zone=LOBBY"}},
        {"bundles/winter/bundle", {.url = "/content/bundle_inventory.json"}},
        {"global_properties", {.url = "/api/globalProperties"}}};
    for (const auto& [file, request] : readers) {
        const std::string path = folder + "/" + file + ".json", text = test_support::ReadFile(path);
        const std::string before = Call(request).body;
        test_support::WriteFile(path, text.substr(0, text.rfind('}')) + ",\n}");
        for (int i = 0; i < 2; ++i) EXPECT_EQ(Call(request).body, before) << file;
        const auto lines = std::ranges::count(text, '\n') + 1;
        EXPECT_THAT(std::exchange(app.errors, {}),
                    testing::ElementsAre(HasSubstr(path + ", line " + std::to_string(lines))));
    }

    // What can be read, but makes no sense.
    test_support::WriteFile(folder + "/battle_pass.json", "{}");
    test_support::WriteFile(folder + "/help_desk.json", R"({"en-us": [{"id": 1, "name": "New"}, 2]})");
    test_support::WriteFile(folder + "/missions.json",
                            R"({"DAILY": {"rules": {"maxActiveNormalMissions": 3}, "missions":
        [{"uid": "play"}, {"uid": "play"}, {"uid": "win", "steps": []}]}})");
    test_support::WriteFile(folder + "/minigames.json",
                            R"({"games": [{"uid": "slots", "availableBets": [10], "payTable": [7], "chances": [1]}]})");
    Post("/mc-minigames/battle-pass/current");
    backend->Minigames().nextResults = {0};
    EXPECT_TRUE(Post("/web/game/minigame/x/y/slots/play?bet=10").Contains("spin"));
    EXPECT_TRUE(Get("/help/en-us/sections/1/articles.json").Contains("articles"));
    const Object missions = Post("/web/missions/decisionPoint/DAILY");
    EXPECT_EQ(missions["userMissions"].If<engine::ValueList>()->size(), 2u);

    // What never was right is as good as none.
    const std::string bundle = folder + "/new/bundles/half";
    std::filesystem::create_directories(bundle + "/sprites");
    test_support::WriteFile(bundle + "/sprites/half.svg", "<svg");
    test_support::WriteFile(folder + "/new/global_properties.json", "{");
    backend->Options().data = folder + "/new";
    EXPECT_EQ(Call({.url = "/api/globalProperties"}).status, 404);
    EXPECT_NE(BundleFolder(bundle).Pack("@2x"), "");
    EXPECT_THROW(Restart(folder + "/new"), std::runtime_error) << "new players would lack their things for ever";
}

/// Players would lose their way through it. The next one is as long as the data says by then.
TEST_F(BackendTest, LetsASeasonEndWhenItWasToldTo) {
    const std::string data = app.folder / "data", file = data + "/battle_pass.json";
    std::filesystem::create_directory(data);
    const auto setDays = [&, text = test_support::ReadFile("sandbox/data/battle_pass.json")](const std::string& days) {
        test_support::WriteFile(file, std::string(text).replace(text.find("14"), 2, days));
        Restart(data);
        game->Options().clockStart = 0;
    };
    struct Pass {
        std::int64_t season, milestone;
        std::string start, end;
    };
    const auto read = [&] {
        const Object active = TableOf(Post("/mc-minigames/battle-pass/current")["activeBattlePass"]);
        const Object& season = TableOf(active["battlePass"]);
        return Pass{NumberIn(season, "id"), NumberIn(TableOf(active["userBattlePass"]), "currentMilestone"),
                    TextIn(season, "startDate"), TextIn(season, "endDate")};
    };
    setDays("14");
    LogIn("device-1");
    Pass last = read();
    for (const char* const days : {"7", "15", "14"}) {
        Post("/mc-minigames/battle-pass/" + std::to_string(last.season) + "/path/unlock");
        setDays(days);
        const Pass pass = read();
        EXPECT_EQ(pass.season, last.season) << days;
        EXPECT_EQ(pass.milestone, last.milestone + 1) << days;
        EXPECT_EQ(pass.end, last.end) << days;
        last = pass;
    }
    setDays("7");
    now += std::chrono::days(14);
    const Pass next = read();
    EXPECT_EQ(next.season, last.season + 1);
    EXPECT_EQ(next.start, last.end);
    EXPECT_EQ(next.milestone, 0);
    backend->Season().EndSeason(0, true);
    setDays("14");
    EXPECT_EQ(read().season, next.season + 1) << "also when an order has ended one early";
}

/// As somebody may write who wants none of it.
TEST_F(BackendTest, KnowsPeriodsThatAreLongerThanAnyLife) {
    const std::string data = app.folder / "data", never = "99999999999999999999";
    std::filesystem::create_directory(data);
    test_support::WriteFile(data + "/missions.json", R"({"DAILY": {"rules": {"maxActiveNormalMissions": 1,
        "periodBetweenActivationsMins": )" + never + R"(}, "missions": [{"uid": "play"}, {"uid": "win"}]}})");
    test_support::WriteFile(data + "/battle_pass.json", R"({"days": )" + never + R"(, "milestones": [{}]})");
    const auto turnWheel = [&](const std::string& period) {
        test_support::WriteFile(data + "/minigames.json", R"({"games": [{"uid": "wheel", "everyMs": )" + period +
                                                              R"(, "prizes": [{"chance": 1}]}]})");
        return Call({.url = "/web/game/minigame/rudivirod/ANDROID/wheel/play", .method = engine::WebMethod::Post})
            .status;
    };
    Restart(data);
    LogIn("device-1");
    const auto missions = [&] { return Post("/web/missions/decisionPoint/DAILY")["userMissions"]; };
    EXPECT_EQ(missions(), missions());
    const Object pass = TableOf(Post("/mc-minigames/battle-pass/current")["activeBattlePass"]);
    const Object& season = TableOf(pass["battlePass"]);
    EXPECT_LT(TextIn(season, "startDate"), TextIn(season, "endDate"));
    EXPECT_EQ(turnWheel("1000"), 200);
    EXPECT_EQ(turnWheel(never), 409);
}

/// The steady clock stood still meanwhile, and nobody has started the servers anew.
TEST_F(BackendTest, KnowsWhatDayItIsAfterTheComputerHasSlept) {
    LogIn("device-1");
    const auto mission = [&] {
        return TableOf(ListIn(Post("/web/missions/decisionPoint/DAILY"), "userMissions")[0])["id"];
    };
    GameServerOptions& options = game->Options();
    const Value first = mission();
    const std::int64_t start = options.clockStart;
    for (const std::int64_t little : {1'000, -86'400'000}) options.CatchUp(start + little);
    EXPECT_EQ(options.clockStart, start) << "time doesn't run back, and isn't set for each second";
    options.CatchUp(start + 5'000);
    EXPECT_EQ(options.clockStart, start + 5'000) << "clients would have that much less time for their turns";
    options.CatchUp(start + 86'400'000);
    EXPECT_NE(mission(), first);
}

TEST_F(BackendTest, HasTextsForEveryCulture) {
    const auto help = [&](const char* culture) {
        const std::string table = std::string("/api/translations/rudivirod/texts_") + culture;
        EXPECT_NE(Call({.url = table + "/lastUpdate"}).body, "0") << culture;
        const std::string texts = Call({.url = table + ".properties"}).body;
        const std::size_t at = texts.find("help.html?lang=");
        return at == texts.npos ? "none" : texts.substr(at + 15, 2);
    };
    const std::pair<const char*, const char*> cultures[] = {
        {"es_ES", "es"}, {"es_MX", "es"}, {"en_US", "en"}, {"ar", "ar"}, {"de_AT", "de"}, {"ru_RU", "en"}, {"C", "en"}};
    for (const auto& [culture, language] : cultures) EXPECT_EQ(help(culture), language) << culture;
    EXPECT_EQ(Call({.url = "/api/translations/unheard/texts_en_GB.properties"}).status, 404);
}

TEST_F(BackendTest, GrantsRewardsAsOftenAsTheyAreDue) {
    LogIn("device-1");
    const std::string path = "/web/game/7/periodicAction/watchVideo?idBenefit=1&giftForce=true&incAmount=";
    const auto statusOf = [&](const char* amount) { return Post(path + amount)["status"]; };
    EXPECT_EQ(statusOf("1"), Value("OK_NEED_MORE_ACTIONS"));
    EXPECT_EQ(statusOf("1"), Value("OK_BENEFIT_GRANTED"));
    EXPECT_EQ(statusOf("2"), Value("KO_NEED_MORE_TIME"));
    // Between them lies an evening with a clock that was a month ahead.
    for (const int minutes : {1, 43'200, -43'199, 1}) {
        now += std::chrono::minutes(minutes);
        EXPECT_EQ(statusOf("2"), Value("OK_BENEFIT_GRANTED"));
    }
    now += std::chrono::minutes(1);
    EXPECT_EQ(statusOf("2"), Value("KO_LIMIT_REACHED"));
    EXPECT_EQ(game->People().Find(backend->Players().Find("device-1").account)->coins, 10'000 + 5 * 50);
}

TEST_F(BackendTest, DrawsOneFaceForEachPlayer) {
    const auto face = [&](const char* path) { return Call({.url = path}).body; };
    const std::string ada = face("/mc-avatar/user/7?width=64&height=64");
    const auto picture = engine::Image::Decode(ada, "face");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 64);
    EXPECT_EQ(face("/api/game/1/user/7/picture?width=64&height=64"), ada);
    EXPECT_NE(face("/mc-avatar/user/8?width=64&height=64"), ada);
    EXPECT_EQ(Call({.url = "/mc-avatar/user/0?width=64"}).status, 404);
}

TEST_F(BackendTest, AnswersTheRestOfItsCalls) {
    EXPECT_EQ(Get("/home/game/rudivirod/maintenance?environment=ANDROID"), (Object{{"maintenance", false}}));
    EXPECT_TRUE(Get("/web/now").Contains("cet"));
    EXPECT_TRUE(Get("/web/gameui/rudivirod/ANDROID/preferences?zone=../x").Contains("components"));
    EXPECT_EQ(Post("/web/device/refresh", R"({"deviceIds":{"androidId":"a"}})"),
              Post("/web/device/refresh", R"({"deviceIds":{"androidId":"a"}})"));
    const auto missing = Call({.url = "/nothing"});
    EXPECT_EQ(missing.status, 404);
    EXPECT_THAT(missing.body, HasSubstr("NOT_FOUND"));
    for (const char* path : {"/content/missing", "/content/..%2F..%2Fmain.cpp"})
        EXPECT_EQ(Call({.url = path}).status, 403) << path;
}

/// Everybody has one, also those who don't exist.
TEST_F(BackendTest, NamesAPetForWhateverAccountIsAskedFor) {
    LogIn("device-1");
    for (const char* account : {"7", "0", "-1", "-9223372036854775808", "nobody"})
        EXPECT_THAT(Call({.url = std::string("/mc-pets/pets/users?idUsers=") + account}).body, HasSubstr("uid"));
}

/// By size, and in each by stake; what a player can't enter yet is there, too.
TEST_F(BackendTest, OffersTheTablesOfTheGameServer) {
    LogIn("device-1");
    const auto modes = Get("/mc-tandrelrudivirod/game/modes")["modes"];
    ASSERT_TRUE(modes.IsList());
    std::vector<std::string> names, open;
    for (const Value& mode : *modes.If<engine::ValueList>())
        names.push_back(*(*mode.If<Object>())["name"].If<std::string>());
    EXPECT_THAT(names, testing::ElementsAre("TWO", "FOUR", "PAIRS"));
    const auto rooms = Get("/mc-tandrelrudivirod/rooms/validate-user-access?rookie=false")["rooms"];
    for (const Value& entry : *rooms.If<engine::ValueList>()) {
        const Object& room = *entry.If<Object>();
        if (room["mode"] == Value("TWO") && room["locked"] == Value(false))
            open.push_back(*room["token"].If<std::string>());
    }
    EXPECT_THAT(open, testing::ElementsAre("TWO", "TWO_HARBOUR", "TWO_PALACE"));
}

}  // namespace
}  // namespace sandbox
