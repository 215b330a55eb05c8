#include "tests/life_soak/life.h"

#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "engine/culture/culture.h"
#include "engine/files/program_folders.h"
#include "engine/ports/system_port.h"
#include "engine/render/screen.h"
#include "engine/tasks/background.h"
#include "sandbox/rewards/gifts.h"
#include "sandbox/tournaments/tournaments.h"
#include "tests/support/log_lines.h"
#include "tests/support/possessions.h"

namespace life_soak {
namespace {

using test_support::Wish;

constexpr double FrameSeconds = 0.05;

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
                                                         {"lost rounds of cups", "tournament.loseRound"},
                                                         {"campaigns", "POST /web/campaign"},
                                                         {"settings kept", "POST /web/user/config"},
                                                         {"social logins", "POST /web/login/facebook/"},
                                                         {"guests", "POST /web/login/guest/token"}};

/// Their rounds end within one match.
const sandbox::Tournaments::Times QuickCups{.inscription = std::chrono::seconds(30),
                                            .pause = std::chrono::seconds(10),
                                            .round = std::chrono::seconds(60),
                                            .rest = std::chrono::seconds(20)};

}  // namespace

Life::Life(Display& display, const Settings& settings, std::uint64_t seed)
    : StartedGame(seed % 3 != 0),
      display_(display),
      settings_(settings),
      random_(seed),
      hands_(seed),
      ledger_(server, backend),
      troubles_(*this, ledger_),
      calendar_(*this) {
    server.Options().openGames = 3;
    server.Options().hasTalkativeGuests = true;
    server.Options().hasLivelyFriends = true;
    server.Options().leadsNewGuests = seed % 6 == 0;
    backend.Options().campaigns = "campaigns.json";
    if (seed % 2 == 0) backend.Tournaments().times = QuickCups;
    for (auto& [token, table] : server.Options().tables) table.rerollPrices = {10, 20, 30};
    server.Options().matchEnded.push_back([this](const sandbox::Account&, bool) { ++counts_["matches"]; });
    engine::WebEngine::SetCurrent(pages_);
    engine::SystemPort::SetCurrent(std::make_shared<QuietSystem>());
}

Life::~Life() {
    TakeScreenAway();
    engine::WebEngine::SetCurrent(nullptr);
    engine::SystemPort::SetCurrent(nullptr);
}

std::vector<std::string> Life::Live() {
    Start();
    for (int day = 0; day < settings_.days; ++day) {
        for (int i = random_.Between(1, 2); i > 0; --i) {
            Play();
            End();
            PassTime(TimeAway(random_.Between(0, 2) * 600));
            Start();
        }
        End();
        PassTime(TimeAway(random_.Between(4, 30) * 3600));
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

std::map<std::string, int> Life::Counts() const {
    std::map<std::string, int> counts = counts_;
    for (const char* const trouble : Troubles::Names) counts[trouble];
    for (int i = 0; i < Calendar::Count; ++i) counts[calendar_[i].ends];
    for (const auto& [deed, words] : Deeds) counts[deed];
    for (const auto& [what, count] : ledger_.Asked())
        for (const auto& [deed, words] : Deeds)
            if (what.find(words) != what.npos) counts[deed] += count;
    return counts;
}

// The program on the device

void Life::Start() {
    static constexpr const char* Languages[] = {"en-GB", "es-ES", "ar-EG", "de-DE", "fr-FR",
                                                "nl-NL", "pl-PL", "pt-BR", "it-IT"};
    const char* const language = Languages[random_.Below(9)];
    engine::Culture::SetCurrent(engine::Culture::Find(language).value_or(engine::Culture::Invariant()));
    if (!display_.atlas)
        display_.atlas.emplace(engine::DefaultAssetsFolder() + "/art", engine::SpriteAtlas::Options{.scale = 0.25f});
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
void Life::End() {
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
void Life::TakeScreenAway() {
    player_.reset();
    app->SetDraw({});
    renderer_.reset();
}

void Life::Step() {
    if (Now() > troubleEnds_) EndTrouble();
    server.Update();
    backend.Update();
    ledger_.Close();
    app.Step(1, FrameSeconds);
    app->Get<engine::BackgroundThreads>().WaitUntilIdle();
    app.wallClock->now += std::int64_t(FrameSeconds * 1000);
    for (const std::string& error : std::exchange(app.errors, {})) HearError(error);
}
void Life::Run(double seconds) {
    for (const double end = Now() + seconds; Now() < end;) Step();
}

// The player

void Life::Play() {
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
void Life::Act(double seconds) {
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
void Life::Look() {
    isLooking_ = true;
    app.Step(1, 0.001);
    isLooking_ = false;
}

bool Life::IsInMatch() {
    return player_->isPlaying && app->Scenes().Find("match") && !app->Scenes().Find("EndGamePopup");
}
/// A line that is about to be given up still counts as one, but then the player is asked.
bool Life::IsAtHome() {
    return KestrowLib::CurrentScene::Is(Kestrow::SDK::Scenes::SceneType::Lobby) && IsConnected() &&
           KestrowLib::IGameClient::Current().MySelf() && player->question.empty() &&
           !KestrowLib::Traveler::IsTraveling();
}

double Life::TimeAway(double usual) {
    if (random_.Below(2) == 0) return usual;
    const Calendar::Period& period = calendar_[random_.Below(Calendar::Count)];
    Note(std::string("comes back before one of the ") + period.ends);
    ++counts_[period.ends];
    return std::max(0.0, calendar_.SecondsLeft(period) - random_.Between(5, 120));
}

void Life::BringTrouble() {
    troubleEnds_ = Now() + double(random_.Between(1, 60));
    const auto timeAway = [this] { return TimeAway(random_.Between(1, random_.Below(2) == 0 ? 20 : 2000)); };
    const char* const trouble = troubles_.Begin(random_, timeAway);
    Note(trouble);
    ++counts_[trouble];
}

void Life::EndTrouble() { troubles_.End(); }

void Life::Note(const std::string& what) {
    constexpr std::size_t Kept = 40;
    const std::string line = std::to_string(std::int64_t(Now())) + " " + app->Scenes().Active().Name() + ": " + what;
    notes_.push_back(line);
    if (notes_.size() > Kept) notes_.pop_front();
    if (settings_.isVerbose) std::printf("%s\n", line.c_str());
}

}  // namespace life_soak
