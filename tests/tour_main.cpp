#include <cstdio>
#include <cstring>
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "client/features/admin/admin_menu.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/footer.h"
#include "client/features/lobby/popup_door.h"
#include "client/screens/legacy_ui/menus/widget_toast.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/traveler.h"
#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/input/button.h"
#include "engine/ports/system_port.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/web_view.h"
#include "tests/support/drawn_game.h"

// Goes by touch wherever a player can go, keeps a picture of every screen and says what is wrong with it.

namespace {

using engine::SceneObject;
using engine::TextRenderer;
using engine::TouchArea;
using engine::Vec2;

struct TourOptions {
    int width = 720, height = 1280;
    std::string pictures, locale = "en-GB";
    std::string first;          ///< the door behind which a known guest begins, such as "post"
    int taps = 250;             ///< after which it has seen enough
    bool isLobbyOlder = false;  ///< "--lobby older"
    /// "--thorough 1": taps beside the middle of buttons, and opens each screen over each other one.
    bool isThorough = false;

    bool Read(int argc, char** argv) {
        for (int i = 1; i + 1 < argc; i += 2) {
            const std::string name = argv[i];
            const char* value = argv[i + 1];
            if (name == "--pictures")
                pictures = value;
            else if (name == "--locale")
                locale = value;
            else if (name == "--lobby")
                isLobbyOlder = std::strcmp(value, "older") == 0;
            else if (name == "--thorough")
                isThorough = std::strcmp(value, "1") == 0;
            else if (name == "--first")
                first = value;
            else if (name == "--taps")
                taps = std::atoi(value);
            else if (name != "--size" || std::sscanf(value, "%dx%d", &width, &height) != 2)
                return false;
        }
        return argc % 2 == 1 && width > 0 && height > 0;
    }
};

class Tour : test_support::DrawnGame {
public:
    explicit Tour(const TourOptions& options)
        : DrawnGame(options.width, options.height, options.locale, !options.first.empty()), options_(options) {}

    int Run() {
        if (options_.isLobbyOlder) ChooseOlderLobby();
        if (options_.first.empty()) backend.Options().campaigns = "campaigns.json";
        backend.Options().log = [this](const std::string&) { ++requests_; };
        server.Options().mishap = [this](const std::string&) {
            ++requests_;
            return sandbox::Mishap::None;
        };
        engine::SystemPort::SetCurrent(std::make_shared<System>(requests_));
        Start();
        Until([this] { return IsIn("LoginScene") || IsIn("LobbyScene"); }, 30);
        Settle();
        if (!options_.first.empty()) {
            Settle();
            KestrowLib::Doors::Current().Open(options_.first);
            Settle();
        }
        // Where no way leads back, such as out of a match, it goes on from there.
        for (int before = -1; std::exchange(before, taps_) != taps_;) Visit(0);
        if (!options_.isLobbyOlder) {
            if (options_.first.empty()) VisitOtherDoors();
            if (options_.isThorough) OpenOneOverTheOther();
            SeeTools();
            SeeOffer();
        }
        engine::SystemPort::SetCurrent(nullptr);
        for (const std::string& error : app.errors)  // the player doesn't accept every question
            if (error.find("Login probably cancelled") == error.npos) Complain("log", error);
        std::printf("%zu screens, %d taps, %d faults\n", seen_.size(), taps_, faults_);
        return faults_ ? 1 : 0;
    }

private:
    /// No browser opens here and nothing is shared, but whoever wanted that has done something.
    struct System : engine::SystemPort {
        explicit System(int& requests) : wishes(requests) {}
        bool OpenUrl(const std::string&) override { return ++wishes; }
        void Share(const Shared&) override { ++wishes; }
        void MoveToBackground() override { ++wishes; }
        int& wishes;
    };

    /// All that can be tapped now, from the top of the scenes to the bottom.
    std::vector<TouchArea*> Offers() {
        std::vector<TouchArea*> offers;
        for (TouchArea* area : app->Scenes().FindAll<TouchArea>()) {
            const Vec2 place = PlaceOf(*area);
            const bool isOnScreen =
                place.x >= 0 && place.y >= 0 && place.x < float(options_.width) && place.y < float(options_.height);
            if (isOnScreen && app->Get<engine::TouchSystem>().FindUnder(place) == area) offers.push_back(area);
        }
        return offers;
    }
    static Vec2 PlaceOf(const TouchArea& area, Vec2 fromMiddle = {}) {
        const auto* rectangle = dynamic_cast<const engine::RectTransform*>(&area.Transform());
        const Vec2 middle = rectangle ? rectangle->LocalRect().Center() : Vec2();
        const auto* camera = engine::Camera::Main();
        return camera ? camera->WorldToScreen(area.Transform().TransformPoint(middle + fromMiddle)) : Vec2(-1, -1);
    }
    static std::string PathOf(const TouchArea& area) { return area.Object().Path(); }

    /// What tells one screen from another.
    std::string Place() {
        // Pages of campaigns all have the same objects.
        const auto* const knock =
            Kestrow::SDK::Services::Campaign::CampaignManagerService::Get().Manager().CurrentKnockData();
        std::string place = knock ? knock->DecisionPoint + "\n" : "";
        for (TouchArea* area : Offers()) {
            const std::string path = PathOf(*area);
            const bool comesAndGoes = path.find("SocialTab/Friends/") != std::string::npos;
            if (!comesAndGoes) place += path + "\n";
        }
        return place;
    }

    /// Questions without a scene, such as those of the app store, get each of their answers in turn.
    void Settle() {
        StartedGame::Run(2);
        if (KestrowLib::Traveler::IsTraveling()) {
            Until([] { return !KestrowLib::Traveler::IsTraveling(); }, 20);
            StartedGame::Run(1);
        }
        while (!player->question.empty()) {
            ++requests_;
            player->Answer(nextAnswer_++ % int(player->answers.size()));
            StartedGame::Run(2);
        }
        if (IsIn("LobbyScene") && IsConnected() && !std::exchange(hasLetter_, true)) SendLetter();
        WaitForPages();
        Picture();  // widgets of older screens take touches once they are seen
    }

    void SendLetter() {
        const std::int64_t player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        const engine::Table letter{{"idUser", std::to_string(player)},
                                   {"showOnOpen", "true"},
                                   {"title", "Hello"},
                                   {"body", "A present for the way"},
                                   {"kwPromo", "tour"}};
        server.Tell(*server.People().Find(player), "sandbox.push",
                    {{"id", "letter"}, {"data", *engine::WriteJson(letter)}, {"opened", false}});
        StartedGame::Run(0.5);
    }

    /// How everything that is drawn looks now, by the paths of its objects; what moves by itself is left out.
    using Looks = std::map<std::string, std::string>;
    Looks LooksNow() {
        Looks looks;
        for (const engine::Renderer* renderer : app->Scenes().FindAll<engine::Renderer>()) {
            if (!renderer->IsRunning()) continue;
            const engine::Vec3 place = renderer->Transform().TransformPoint(Vec2());
            const auto* text = dynamic_cast<const TextRenderer*>(renderer);
            const auto* sprite = dynamic_cast<const engine::SpriteRenderer*>(renderer);
            looks[renderer->Object().Path()] +=
                std::to_string(int(place.x)) + " " + std::to_string(int(place.y)) + " " +
                std::to_string(int(renderer->Alpha() * 20)) + (text ? text->Text() : "") +
                (sprite && sprite->Sprite() ? std::to_string(std::uintptr_t(sprite->Sprite().get())) : "") + "\n";
        }
        return looks;
    }
    Looks RestingLooks() {
        Looks looks = LooksNow();
        StartedGame::Run(0.7);
        Picture();  // see Settle
        const Looks later = LooksNow();
        std::erase_if(looks, [&](const auto& item) {
            const auto found = later.find(item.first);
            const bool isResting = found != later.end() && found->second == item.second;
            if (!isResting) restless_.insert(item.first);
            return !isResting;
        });
        return looks;
    }
    /// Something has appeared, gone or changed that doesn't do so by itself.
    bool HasChangedSince(const Looks& before) {
        const Looks now = LooksNow();
        return std::ranges::any_of(now,
                                   [&](const auto& item) {
                                       const auto found = before.find(item.first);
                                       return !restless_.contains(item.first) &&
                                              (found == before.end() || found->second != item.second);
                                   }) ||
               std::ranges::any_of(before, [&](const auto& item) { return !now.contains(item.first); });
    }

    /// One whose tap should do something.
    static bool IsButton(const SceneObject& object) {
        const auto* const footer = object.GetInAncestors<TandrelRudivirod::Presentation::FooterLobbyController>();
        if (footer && footer->CurrentTab() && &footer->CurrentTab()->Object() == &object) return false;
        // Chosen already, a slider's knob, goods that say themselves how one gets them.
        for (const char* const name :
             {"HomeTab/Rules/Rudivirod", "Footer/Main/Shop", "Header/Coins", "Tabs/Pawns", "View/Tabs/Tab",
              "View/Tabs/ThisWeekTab", "Slider/ButtonKnob", "List/Content/Item", "PopupStore/ButtonC",
              "View/Tabs/FriendsTab", "Safe/Tabs/Friends"})
            if (object.Path().find(name) != std::string::npos) return false;
        // What a popup's shade covers is seen and not meant.
        const auto& popups = KestrowLib::PopupStack::Current().popups;
        const auto* const popup = object.GetInAncestors<KestrowLib::Popup>();
        if (popup && !popups.empty() && popups.back() != popup) return false;
        if (const auto* button = object.Get<Kestrow::SDK::UI::Button>()) return button->IsActiveAndInteractable();
        if (const auto* button = object.Get<engine::TapButton>()) return button->IsInteractable();
        return object.Get<KestrowLib::Button>() && !object.Get<KestrowLib::CheckBox>();
    }

    /// Beside the middle, where fingers come down: none where only the very middle takes one. What lies on a button may
    /// cover these places; then it is the middle all the same.
    std::optional<Vec2> SpotOn(const TouchArea& area) {
        const auto* const rectangle = area.Transform().AsRect();
        const Vec2 size = rectangle ? rectangle->Size() : Vec2();
        bool isCovered = false;
        for (const Vec2 beside : {Vec2(0.2f, 0.15f), Vec2(-0.2f, -0.15f), Vec2(0.3f, -0.2f), Vec2(-0.3f, 0.2f)}) {
            const Vec2 place = PlaceOf(area, size * beside);
            const TouchArea* const under = app->Get<engine::TouchSystem>().FindUnder(place);
            if (under == &area) return place;
            isCovered |= under && LiesIn(under->Object(), area.Object());
        }
        return isCovered ? std::optional(PlaceOf(area)) : std::nullopt;
    }
    static bool LiesIn(const SceneObject& object, const SceneObject& tree) {
        const SceneObject* above = &object;
        while (above && above != &tree) above = above->Parent();
        return above != nullptr;
    }

    void Touch(const TouchArea& area) {
        ++taps_;
        if (const auto* const door = area.Object().Get<KestrowLib::PopupDoor>()) opened_.insert(door->Door());
        auto& input = app->Get<engine::Input>();
        const std::optional<Vec2> spot = options_.isThorough ? SpotOn(area) : PlaceOf(area);
        if (!spot) Complain(lastTapped_, "takes no finger beside its middle, " + PathOf(area));
        const Vec2 place = spot.value_or(PlaceOf(area));
        input.Press(0, place);
        StartedGame::Run(0.1);
        input.Release(0, place);
        Settle();
    }

    /// Those that it hadn't come to after all its taps get a few each.
    void VisitOtherDoors() {
        constexpr int TapsBehindEach = 5;
        for (const auto& way : KestrowLib::Doors::Current().Ways()) {
            if (way.screen.empty() || opened_.contains(std::string(way.door)) || !GoHome()) continue;
            if (!KestrowLib::Doors::Current().Open(way.door)) continue;
            Settle();
            lastTapped_ = way.door;
            mostTaps_ = taps_ + TapsBehindEach;
            Visit(0);
        }
        GoHome();
    }
    /// To the lobby, with nothing in front of it. A present stays until it is taken.
    bool GoHome() {
        for (int i = 0; i < 10 && !Find(Home); ++i) {
            const std::string before = Place();
            PressBack();
            const auto offers = Offers();
            if (Place() == before && !offers.empty()) Touch(*offers[std::size_t(i) % offers.size()]);
        }
        return Find(Home);
    }

    /// Each screen comes from each other one, in some game or other: the last one is in front, and a message in front
    /// of that. Once around and once back every two of them meet both ways.
    void OpenOneOverTheOther() {
        std::vector<std::string> doors;
        for (const auto& way : KestrowLib::Doors::Current().Ways())
            if (!way.screen.empty() && KestrowLib::Doors::Current().IsThere(way.door)) doors.emplace_back(way.door);
        for (int round = 0; round < 2; ++round) {
            for (const std::string& door : doors) {
                const std::vector<SceneObject*> before = Screens();
                KestrowLib::Doors::Current().Open(door);
                const auto isBehind = [&](SceneObject* screen) {
                    return std::ranges::find(before, screen) == before.end() && !IsInReach(*screen);
                };
                if (!Comes([&] { return std::ranges::none_of(Screens(), isBehind); }))
                    Complain(door, "opens behind what was there");
                KestrowLib::IToasts::Current().FireInfoToast("A message", "for whoever is here");
                if (!Comes([&] {
                        const auto toasts = app->Scenes().FindAll<KestrowLib::WidgetToast>();
                        return std::ranges::any_of(toasts, [&](auto* toast) { return IsInReach(toast->Object()); });
                    }))
                    Complain(door, "hides messages");
                KestrowLib::IToasts::Current().DismissAll();
            }
            constexpr int MostScreens = 100;
            for (int i = 0; i < MostScreens && !Screens().empty(); ++i) {
                app->Get<engine::Input>().PressKey(engine::Key::Escape);
                StartedGame::Run(0.4);
            }
            if (!GoHome()) return Complain("doors", "no way home");
            std::ranges::reverse(doors);
        }
    }
    bool Comes(const std::function<bool()>& condition) {
        constexpr int Looks = 8;
        for (int i = 0; i < Looks; ++i) {
            StartedGame::Run(0.4);
            Picture();  // see Settle
            if (condition()) return true;
        }
        return false;
    }
    std::vector<SceneObject*> Screens() {
        std::vector<SceneObject*> screens;
        for (auto* const popup : app->Scenes().FindAll<KestrowLib::Popup>())
            if (!popup->IsClosing()) screens.push_back(&popup->Object());
        for (auto* const view : app->Scenes().FindAll<Kestrow::SDK::Views::BaseUIView>())
            screens.push_back(&view->Object());
        return screens;
    }
    bool IsInReach(const SceneObject& screen) {
        return std::ranges::any_of(Offers(), [&](const TouchArea* area) { return LiesIn(area->Object(), screen); });
    }

    /// What becomes of a player who can't pay for the cheapest table.
    void SeeOffer() {
        server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId())->coins = 20;
        Settle();
        const std::string home = "Front/Safe/Tabs/HomeScreen/Screen/HomeTab/Tables/";
        for (const std::string& path : {std::string(Home), home + "Modes/Scroll/Content/TWO",
                                        home + "Place/Rooms/Scroll/Content/Room 0/GetCoins"})
            if (const TouchArea* const area = Find(path)) Touch(*area);
        Look("no_coins");
    }

    /// What administrators find among their options. It can break the game, so its panels are only looked at.
    void SeeTools() {
        server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId())->isAdmin = true;
        KestrowLib::GameClient::Get()->Reconnect();
        Until([] { return KestrowLib::IGameClient::Current().IsPlayerAdmin(); }, 20);
        Settle();
        const auto find = [this](const std::string& part) {
            const auto offers = Offers();
            const auto found =
                std::ranges::find_if(offers, [&](TouchArea* area) { return PathOf(*area).find(part) != part.npos; });
            return found == offers.end() ? nullptr : *found;
        };
        for (int i = 0; i < 5 && !find("/Options"); ++i) {
            PressBack();
        }
        for (const char* const button : {"/Options", "/admin"})
            if (const TouchArea* const area = find(button)) Touch(*area);
        if (!KestrowLib::AdminMenu::IsShowing()) return Complain("tools", "administrators don't find them");
        for (const auto& category : KestrowLib::AdminMenu::Categories()) {
            category.CategoryButton->Click();
            Settle();
            Look("tools_" + category.TemplateResource.substr(category.TemplateResource.rfind('/') + 1));
        }
        KestrowLib::AdminMenu::Close();
        GoBack({});
    }

    /// Taps everything here, and comes back after each. False when it couldn't: there is more to see here.
    bool Visit(int depth) {
        const std::string here = Place();
        if (seen_.insert(here).second) Look(std::to_string(seen_.size()) + "_" + lastTapped_);
        if (depth == Deepest) return false;
        way_.resize(std::size_t(depth));
        way_.push_back(here);
        std::vector<std::string> paths;
        for (TouchArea* area : Offers()) paths.push_back(PathOf(*area));
        std::ranges::stable_partition(paths, [](const std::string& path) { return !LeadsOut(path); });
        for (const std::string& path : paths) {
            if (taps_ >= mostTaps_) return true;
            if (tapped_.contains(path) || !Find(path)) continue;
            const Looks before = RestingLooks();
            if (Place() != here && !SeeWhatCame(depth, here)) return false;
            TouchArea* area = Find(path);  // a row of a list may have gone meanwhile
            if (!area) continue;
            tapped_.insert(path);
            lastTapped_ = area->Object().Name();
            const bool isButton = IsButton(area->Object());
            const int requests = requests_, questions = nextAnswer_;
            Touch(*area);
            if (Place() == here) {
                const bool hasAsked = questions != nextAnswer_ || requests != requests_;
                // The counters lead to their place in the shop, where the player may be already.
                const bool isCounter = path.find("/Header/C") != path.npos;
                if (isButton && !isCounter && !hasAsked && !HasChangedSince(before))
                    Complain(lastTapped_, "a tap does nothing, " + path);
                continue;
            }
            if (!Visit(depth + 1) && ++returns_[path] <= MostReturns) tapped_.erase(path);
            way_.resize(std::size_t(depth) + 1);
            if (!GoBack(here))
                return std::ranges::all_of(paths, [this](const auto& each) { return tapped_.contains(each); });
        }
        return true;
    }
    /// Something has opened by itself in front of this place. False when no way leads back.
    bool SeeWhatCame(int depth, const std::string& here) {
        lastTapped_ = "unasked";
        Visit(depth + 1);
        way_.resize(std::size_t(depth) + 1);
        return GoBack(here);
    }
    /// Whoever takes it first sees nothing else of a screen.
    static bool LeadsOut(const std::string& path) {
        const std::string_view exits[] = {"Close", "Beside", "Leave", "Exit", "Back", "logout"};
        return std::ranges::any_of(exits, [&](std::string_view exit) { return path.ends_with(exit); });
    }
    TouchArea* Find(const std::string& path) {
        for (TouchArea* area : Offers())
            if (PathOf(*area) == path) return area;
        return nullptr;
    }
    /// No further than to a place that it has come by.
    bool GoBack(const std::string& place) {
        for (int i = 0; i < 4 && std::ranges::find(way_, Place()) == way_.end(); ++i) {
            PressBack();
        }
        return Place() == place;
    }

    /// Campaigns' pages don't hear the key: they have a button for it.
    void PressBack() {
        app->Get<engine::Input>().PressKey(engine::Key::Escape);
        for (engine::WebView* page : app->Scenes().FindAll<engine::WebView>())
            if (page->IsShown())
                page->Run("document.querySelector('.shown')?.contentDocument.querySelector('.close')?.click()", {});
        Settle();
    }

    // What can be wrong with a screen

    void Look(const std::string& name) {
        const engine::Image picture = Picture();
        if (!options_.pictures.empty() && !picture.SavePng(options_.pictures + "/" + name + ".png"))
            Complain(name, "the picture can't be written");
        if (CountColors(picture) < 50) Complain(name, "the screen is empty");
        for (const TextRenderer* text : app->Scenes().FindAll<TextRenderer>()) LookAt(name, *text);
    }
    static std::size_t CountColors(const engine::Image& picture) {
        std::set<unsigned> colors;
        for (int y = 0; y < picture.height; y += 4)
            for (int x = 0; x < picture.width; x += 4) {
                const std::uint8_t* pixel = picture.At(x, y);
                colors.insert(unsigned(pixel[0] << 16 | pixel[1] << 8 | pixel[2]));
            }
        return colors.size();
    }
    void LookAt(const std::string& screen, const TextRenderer& text) {
        if (!text.IsRunning() || text.Text().empty()) return;
        const std::string what = text.Object().Path() + ": \"" + text.Text() + "\"";
        const bool isName = what.find("/AdminFeatureFlagMenu/") != std::string::npos;
        if (!isName && IsKey(text.Text())) Complain(screen, "a key in place of its text, " + what);
        const auto* rectangle = dynamic_cast<const engine::RectTransform*>(&text.Transform());
        const Vec2 box = rectangle ? rectangle->Size() : Vec2();
        const Vec2 size = text.PreferredSize();
        if (box.x > 0 && box.y > 0 && (size.x > box.x + 2 || size.y > box.y * 1.2f + 2))
            Complain(screen, "a text leaves its box, " + what);
    }
    /// "Lobby.Play".
    static bool IsKey(const std::string& text) {
        const std::size_t dot = text.find('.');
        return dot != std::string::npos && dot > 0 && dot + 1 < text.size() &&
               text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz._") == std::string::npos;
    }
    void Complain(const std::string& where, const std::string& what) {
        if (!complaints_.insert(what).second) return;
        ++faults_;
        std::printf("%s: %s\n", where.c_str(), what.c_str());
    }

    static constexpr int Deepest = 40, MostReturns = 2;
    static constexpr const char* Home = "Front/Safe/Footer/Main/Home";
    const TourOptions options_;
    int mostTaps_ = options_.taps;
    std::set<std::string> seen_, tapped_, complaints_;
    std::set<std::string> opened_;        ///< doors, by their names
    std::vector<std::string> way_;        ///< the places from the first one to here
    std::map<std::string, int> returns_;  ///< to places that weren't seen whole, by the way there
    std::set<std::string> restless_;      ///< what changes by itself
    std::string lastTapped_ = "start";
    int requests_ = 0;  ///< of servers, the system and the player
    int taps_ = 0, faults_ = 0;
    int nextAnswer_ = 0;
    bool hasLetter_ = false;
};

}  // namespace

int main(int argc, char** argv) {
    TourOptions options;
    if (!options.Read(argc, argv)) {
        std::fprintf(
            stderr,
            "tour [--pictures DIR] [--size 720x1280] [--locale es] [--taps 250] [--first DOOR] [--thorough 1]\n");
        return 2;
    }
    engine::SetTerminalOutput(false);  // what is wrong is said by the tour
    return Tour(options).Run();
}
