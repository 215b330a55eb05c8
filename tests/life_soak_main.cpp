// Lives days of a player's life in minutes, by touch: starts, matches, presents, purchases, pets, talks, settings,
// other accounts and languages; over broken lines, silent and broken servers, pauses and sudden ends of the program.
//     life_soak [--lives 10] [--seed 1] [--days 2] [--calm yes] [--verbose yes]
// Life after life has the next seed, so that one that failed can be lived again alone: --lives 1 --seed 123. Calm lives
// have no faults. After each the game and the servers have to agree on what the player has, and every tab and a match
// have to be within reach. The exit code is 0 when nothing went wrong and every sort of thing has been done.

#include <malloc.h>

#include <cstdio>
#include <cstring>
#include <deque>
#include <optional>

#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/culture/culture.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/ports/system_port.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "engine/tasks/background.h"
#include "sandbox/backend/random_call_mishaps.h"
#include "sandbox/game_server/random_mishaps.h"
#include "sandbox/rewards/gifts.h"
#include "tests/support/easy_pages.h"
#include "tests/support/ledger.h"
#include "tests/support/log_lines.h"
#include "tests/support/player_hands.h"
#include "tests/support/possessions.h"
#include "tests/support/started_game.h"
#include "tests/support/touch_player.h"

namespace {

using test_support::Wish;

struct Settings {
    int lives = 10, days = 2;
    std::uint64_t seed = 1;
    bool isCalm = false, isVerbose = false;
};

/// The screen and the pictures of all lives.
struct Display {
    static constexpr int Width = 270, Height = 480;
    /// Nobody looks at the picture; what is drawn only tells where touches are taken.
    engine::GraphicsDevice device{{.title = "Life", .width = Width / 9, .height = Height / 9, .headless = true}};
    std::optional<engine::SpriteAtlas> atlas;
};

/// Nothing leaves the game.
struct QuietSystem : engine::SystemPort {
    bool OpenUrl(const std::string&) override { return true; }
    void SetClipboard(const std::string&) override {}
    void MoveToBackground() override {}
    void Share(const Shared&) override {}
};

const std::vector<Wish>& Wishes() {
    static const std::vector<Wish> All = {
        {"a match", {"HomeTab/Tables", "Footer/Main/Home", "Rules/", "Room", "Confirm"}, 40},
        {"presents", {"Rewards", "Daily", "Gift", "Collect", "Bonus"}},
        {"the wheel", {"Rewards", "Wheel", "Roulette", "Spin"}},
        {"games", {"Rewards", "Games", "Slot", "MiniGame", "Quiz", "Play"}},
        {"missions", {"Missions", "Season", "Collect", "Pass"}},
        {"the shop", {"Footer/Main/Shop", "ShopTab", "Buy"}},
        {"pets", {"Footer/Main/Pets", "PetsTab", "LevelUp", "Confirm"}},
        {"friends", {"Footer/Main/Social", "SocialTab", "Friend", "Request"}},
        {"talks", {"Footer/Main/Social", "Doors/Chat", "Doors/Messages", "Input", "Send"}},
        {"the cup", {"Footer/Main/Social", "Doors/Cup", "Register", "Confirm", "Play"}},
        {"things", {"Footer/Main/Inventory", "InventoryTab"}},
        {"settings", {"Header/Options", "Options/"}},
        {"another account", {"Header/Options", "logout", "Logins/", "Confirm"}},
        {"anything", {}},
    };
    return All;
}

constexpr const char* Troubles[] = {"lost lines",         "silent servers",         "closed servers", "pauses",
                                    "stumbling backends", "stumbling game servers", "absent backends"};

/// What a player does, by what the servers hear or say of it.
constexpr std::pair<const char*, const char*> Deeds[] = {{"purchases", "POST /api/payment"},
                                                         {"presents of the day", "lobby.dailybonus"},
                                                         {"presents opened", "POST /web/game/gift"},
                                                         {"promotions opened", "/promo/"},
                                                         {"turns of the wheel", "wheel/play"},
                                                         {"turns of slots", "minislots/play"},
                                                         {"answers in the quiz", "quiz/answer"},
                                                         {"missions", "POST /web/missions/status"},
                                                         {"presents of the season", "/milestone/"},
                                                         {"chosen pets", "/active"},
                                                         {"trained pets", "/level-up"},
                                                         {"chosen things", "/equip"},
                                                         {"lines in the chat", "lobby.message"},
                                                         {"wishes of friends", "POST /web/user/friend"},
                                                         {"tournaments", "tournament.next"},
                                                         {"campaigns", "POST /web/campaign"},
                                                         {"settings kept", "POST /web/user/config"},
                                                         {"social logins", "POST /web/login/facebook/"},
                                                         {"guests", "POST /web/login/guest/token"}};

class Life : public test_support::StartedGame {
public:
    Life(Display& display, const Settings& settings, std::uint64_t seed)
        : StartedGame(seed % 3 != 0),
          display_(display),
          settings_(settings),
          random_(seed),
          hands_(seed),
          ledger_(server, backend) {
        server.Options().openGames = 3;
        server.Options().hasTalkativeGuests = true;
        server.Options().hasLivelyFriends = true;
        server.Options().leadsNewGuests = seed % 6 == 0;
        backend.Options().campaigns = "campaigns.json";
        for (auto& [token, table] : server.Options().tables) table.rerollPrices = {10, 20, 30};
        server.Options().matchEnded.push_back([this](const sandbox::Account&, bool) { ++counts_["matches"]; });
        engine::WebEngine::SetCurrent(pages_);
        engine::SystemPort::SetCurrent(std::make_shared<QuietSystem>());
    }
    ~Life() override {
        TakeScreenAway();
        engine::WebEngine::SetCurrent(nullptr);
        engine::SystemPort::SetCurrent(nullptr);
    }

    /// Answers what went wrong.
    std::vector<std::string> Live() {
        Start();
        for (int day = 0; day < settings_.days; ++day) {
            for (int i = random_.Between(1, 2); i > 0; --i) {
                Play();
                End();
                PassTime(random_.Between(0, 2) * 600);
                Start();
            }
            End();
            PassTime(random_.Between(4, 30) * 3600);
            Start();
        }
        Play();
        Check();
        CheckMatch();
        End();
        Start();
        Check();
        for (const std::string& purchase : test_support::Possessions(*this).FindUndelivered()) Complain(purchase);
        for (const std::string& fault : ledger_.FindFaults()) Complain(fault);
        return problems_;
    }

    const std::vector<std::string>& BeforeProblems() const { return before_; }
    /// What the player has done and met.
    std::map<std::string, int> Counts() const {
        std::map<std::string, int> counts = counts_;
        for (const auto& [what, count] : ledger_.Asked())
            for (const auto& [deed, words] : Deeds)
                if (what.find(words) != what.npos) counts[deed] += count;
        return counts;
    }

private:
    // The program on the device

    void Start() {
        static constexpr const char* Languages[] = {"en-GB", "es-ES", "ar-EG", "de-DE", "fr-FR",
                                                    "nl-NL", "pl-PL", "pt-BR", "it-IT"};
        const char* const language = Languages[random_.Below(9)];
        engine::Culture::SetCurrent(engine::Culture::Find(language).value_or(engine::Culture::Invariant()));
        if (!display_.atlas)
            display_.atlas.emplace(engine::DefaultAssetsFolder() + "/art",
                                   engine::SpriteAtlas::Options{.scale = 0.25f});
        renderer_.emplace(display_.device);
        app->Get<engine::Screen>().Set(Display::Width, Display::Height, 0);
        app->Assets().SetLoader<const engine::Sprite>(
            [this](const std::string& name) { return display_.atlas->Find(name); });
        app->SetDraw([this] {
            if (isLooking_) renderer_->DrawFrame();
        });
        Note(std::string("starts in ") + language);
        ++counts_["starts"];
        StartedGame::Start();
        player_.emplace(std::uint64_t(random_.Below(1 << 30)));
    }
    void End() {
        // A present for the next start.
        const auto me = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        if (auto* const record = backend.Players().FindByAccount(me)) backend.Gifts().Give(*record);
        Note("the program ends");
        const bool isSudden = random_.Below(3) != 0;
        ++counts_[isSudden ? "sudden ends" : "quiet ends"];
        if (!isSudden) app->Shutdown();
        TakeScreenAway();
        Kill();
        app.errors.clear();  // of a program that is gone
        player->question.clear();
        player->covered.clear();
    }
    void TakeScreenAway() {
        player_.reset();
        app->SetDraw({});
        renderer_.reset();
    }

    double Now() { return timeBefore + app->Clock().PreciseTime(); }
    void Step() {
        if (Now() > troubleEnds_) EndTrouble();
        server.Update();
        backend.Update();
        ledger_.Close();
        app.Step(1, FrameSeconds);
        app->Get<engine::BackgroundThreads>().WaitUntilIdle();
        app.wallClock->now += std::int64_t(FrameSeconds * 1000);
        for (const std::string& error : std::exchange(app.errors, {})) HearError(error);
    }
    void Run(double seconds) {
        for (const double end = Now() + seconds; Now() < end;) Step();
    }

    // The player

    void Play() {
        for (int i = random_.Between(2, 5); i > 0; --i) {
            const Wish& wish = Wishes()[std::size_t(random_.Below(int(Wishes().size())))];
            Note("wishes for " + wish.name);
            hands_.SetWish(wish);
            for (const double end = Now() + wish.seconds; Now() < end;) {
                Act(0.5);
                if (!settings_.isCalm && random_.Below(100) == 0) BringTrouble();
            }
            while (IsInMatch() && random_.Below(200) != 0) Act(0.5);
        }
    }
    /// One deed, and so many seconds.
    void Act(double seconds) {
        if (!player->question.empty()) {
            Note("answers: " + player->question);
            player->Answer(random_.Below(int(player->answers.size())));
        } else if (!isOnTheWay_ && IsInMatch() && random_.Below(10) != 0) {
            player_->Tap();
        } else {
            Look();
            Note(hands_.Act());
        }
        Run(seconds);
    }
    /// Older widgets take touches where they are seen.
    void Look() {
        isLooking_ = true;
        app.Step(1, 0.001);
        isLooking_ = false;
    }

    bool IsInMatch() {
        return player_->isPlaying && app->Scenes().Find("match") && !app->Scenes().Find("EndGamePopup");
    }
    /// A line that is about to be given up still counts as one, but then the player is asked.
    bool IsAtHome() {
        return KestrowLib::CurrentScene::Is(Kestrow::SDK::Scenes::SceneType::Lobby) && IsConnected() &&
               KestrowLib::IGameClient::Current().MySelf() && player->question.empty() &&
               !KestrowLib::Traveler::IsTraveling();
    }

    // What happens to a player

    void BringTrouble() {
        using Kind = sandbox::CallMishap::Kind;
        EndTrouble();
        const int kind = random_.Below(int(std::size(Troubles)));
        Note(Troubles[kind]);
        ++counts_[Troubles[kind]];
        auto& network = server.Network();
        troubleEnds_ = Now() + double(random_.Between(1, 60));
        const auto seed = std::uint32_t(random_.Below(1 << 30));
        const auto cut = [&] {
            const auto me = KestrowLib::IGameClient::Current().MySelf();
            if (const auto user = me ? network.FindUser(me->name) : nullptr) network.Cut(*user);
        };
        if (kind == 0) cut();
        if (kind == 1) network.faults.isStalled = true;
        if (kind == 2) network.faults.refusesConnections = true, cut();
        if (kind == 3) {
            app->Pause(true);
            PassTime(random_.Below(2) == 0 ? random_.Between(1, 20) : random_.Between(20, 2000));
            app->Pause(false);
        }
        if (kind == 4) ledger_.callMishap = sandbox::RandomCallMishaps(0.3, seed);
        if (kind == 5) ledger_.commandMishap = sandbox::RandomMishaps(0.1, seed);
        if (kind == 6) ledger_.callMishap = [](const auto&) { return sandbox::CallMishap{.kind = Kind::Dropped}; };
    }
    void EndTrouble() {
        server.Network().faults = {};
        server.Network().faults.delay = ledger_.Listener();
        ledger_.callMishap = {};
        ledger_.commandMishap = {};
    }

    // Once everything works again

    void Check() {
        EndTrouble();
        if (!ReachesLobby()) return;
        for (const std::string tab : {"Shop", "Pets", "Inventory", "Social", "Home"})
            Reaches("the tab " + tab, 60, WaysOut("Footer/Main/" + tab),
                    [&] { return hands_.Sees("Tabs/" + tab + "Screen"); });
        Run(5);
        // What has failed again and again in the trouble is tried again after two minutes.
        test_support::Possessions possessions(*this);
        for (const double end = Now() + 130; Now() < end && !possessions.FindDisagreements().empty();) Run(5);
        if (!ReachesLobby()) return;
        for (const std::string& disagreement : possessions.FindDisagreements()) Complain(disagreement);
    }
    static std::vector<std::string> WaysOut(const std::string& to = "Lobby") {
        return {to,      "Close", "Back",    "ButtonHide", "Beside", "Accept",
                "Guest", "Skip",  "EndGame", "Exit",       "Leave",  "Menu/Open"};
    }
    bool ReachesLobby() {
        return Reaches("the lobby", 300, WaysOut(), [this] { return IsAtHome() && hands_.Sees("Footer/Main"); });
    }
    /// At a table that everybody can pay. Nobody may come to one that the player has opened.
    void CheckMatch() {
        for (int i = 0; i < 3; ++i) {
            if (!ReachesLobby()) return;
            auto& coins = server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId())->coins;
            coins = std::max<std::int64_t>(coins, 1'000);
            if (!Reaches("a table", 120, {"Footer/Main/Home", "Modes/Scroll/Content/TWO", "Room 0/Play", "Confirm"},
                         [this] { return IsIn("GameScene"); }))
                return;
            for (const double end = Now() + 60; Now() < end && !IsInMatch();) Run(0.3);  // others take their seats
            const bool hasBegun = IsInMatch();
            if (!ReachesLobby() || hasBegun) return;
        }
        Complain("no match begins");
    }
    bool Reaches(const std::string& what, double seconds, std::vector<std::string> words,
                 const std::function<bool()>& isThere) {
        hands_.SetWish({.name = what, .words = std::move(words), .goesBackOneIn = 4});
        const double end = Now() + seconds;
        isOnTheWay_ = true;
        while (Now() < end && !isThere()) Act(0.3);
        isOnTheWay_ = false;
        if (isThere()) return true;
        Note("can be tapped:" + hands_.Choice());
        Complain("no way to " + what + " from " + app->Scenes().Active().Name());
        return false;
    }
    /// What goes wrong in troubles may be logged, also when the answer comes later.
    void HearError(const std::string& error) {
        const std::string text(test_support::WithoutCalls(error));
        const bool isForgotten = text.find("A routine of") != text.npos ||
                                 (text.find("nobody awaited") != text.npos && text.find("get ready") == text.npos);
        if (!isForgotten && (Now() < troubleEnds_ + TimeToRecover || IsUsual(text)))
            Note("expected error: " + text);
        else
            Complain("log: " + text);
    }
    /// It may be logged, and nothing is wrong: there is no such friend any more, the money has just been spent, the
    /// player didn't want to log in, the keyboard comes when its field has gone, a screen closes before its answer
    /// comes, a guest who gets an account plays on before its missions have come.
    static bool IsUsual(const std::string& error) {
        static constexpr const char* Usual[] = {":HTTP: Error on",
                                                "status 402",
                                                "status 404",
                                                "status 409",
                                                "status 412",
                                                "Login Error",
                                                "Login probably cancelled",
                                                "Error inviting friends",
                                                "No MobileInputReceiver",
                                                "The operation was canceled",
                                                "KeyNotFoundException in AddAtoms"};
        return std::ranges::any_of(Usual, [&](const char* text) { return error.find(text) != error.npos; });
    }
    void Complain(const std::string& what) {
        if (problems_.empty()) before_ = {notes_.begin(), notes_.end()};
        Note("WRONG " + what);
        if (std::ranges::find(problems_, what) == problems_.end()) problems_.push_back(what);
    }
    void Note(const std::string& what) {
        constexpr std::size_t Kept = 40;
        const std::string line =
            std::to_string(std::int64_t(Now())) + " " + app->Scenes().Active().Name() + ": " + what;
        notes_.push_back(line);
        if (notes_.size() > Kept) notes_.pop_front();
        if (settings_.isVerbose) std::printf("%s\n", line.c_str());
    }

    static constexpr double FrameSeconds = 0.05, TimeToRecover = 60;

    Display& display_;
    const Settings settings_;
    engine::Random random_;
    test_support::PlayerHands hands_;
    test_support::Ledger ledger_;
    const std::shared_ptr<test_support::EasyPages> pages_ = std::make_shared<test_support::EasyPages>();
    std::optional<engine::RenderSystem> renderer_;
    std::optional<test_support::TouchPlayer> player_;
    bool isLooking_ = false;
    bool isOnTheWay_ = false;  ///< somewhere else, so the match isn't played
    double troubleEnds_ = -TimeToRecover;
    std::vector<std::string> problems_;
    std::deque<std::string> notes_;    ///< the latest
    std::vector<std::string> before_;  ///< what came before the first problem
    std::map<std::string, int> counts_;
};

bool Read(int argc, char** argv, Settings& settings) {
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string name = argv[i];
        if (name == "--lives")
            settings.lives = std::atoi(argv[i + 1]);
        else if (name == "--days")
            settings.days = std::atoi(argv[i + 1]);
        else if (name == "--seed")
            settings.seed = std::strtoull(argv[i + 1], nullptr, 10);
        else if (name == "--calm")
            settings.isCalm = true;
        else if (name == "--verbose")
            settings.isVerbose = true;
        else
            return false;
    }
    return argc % 2 == 1;
}

}  // namespace

int main(int argc, char** argv) {
    Settings settings;
    if (!Read(argc, argv, settings)) {
        std::fprintf(stderr, "life_soak [--lives 10] [--seed 1] [--days 2] [--calm yes] [--verbose yes]\n");
        return 2;
    }
    engine::SetTerminalOutput(false);
    setenv("LP_NUM_THREADS", "0", 0);  // several of these programs share the processor
    Display display;
    std::map<std::string, int> counts;
    for (const auto& [deed, words] : Deeds) counts[deed] = 0;
    for (const char* const trouble : Troubles) counts[trouble] = 0;
    int failures = 0;
    for (int i = 0; i < settings.lives; ++i) {
        const std::uint64_t seed = settings.seed + std::uint64_t(i);
        Life life(display, settings, seed);
        const std::vector<std::string> problems = life.Live();
        failures += !problems.empty();
        std::printf("life %llu: %s, %zu MB\n", static_cast<unsigned long long>(seed), problems.empty() ? "good" : "BAD",
                    mallinfo2().uordblks >> 20);
        for (const std::string& problem : problems) std::printf("    %s\n", problem.c_str());
        for (const std::string& note : life.BeforeProblems()) std::printf("        %s\n", note.c_str());
        std::fflush(stdout);
        for (const auto& [what, count] : life.Counts()) counts[what] += count;
    }
    constexpr int EnoughForAll = 100;
    for (const auto& [what, count] : counts) {
        std::printf("%6d %s\n", count, what.c_str());
        if (count == 0 && settings.lives >= EnoughForAll) ++failures;
    }
    return failures ? 1 : 0;
}
