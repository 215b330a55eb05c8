/*
 * Drives the notices of the older screens through simulated time and touches, and checks when they
 * open and close, where they lie and who gets a tap. The fixture makes a Match the current scene,
 * beneath which the progress notices are then looked for. A notice test typically loads a
 * template, adds the widget class to it, hands in a request, lets time pass with Run or Step, and
 * then reads callbacks or bounds. Further tests cover a section bound to a list, a scroll zone,
 * and the texts of benefits, which need no scene.
 */
#include <gtest/gtest.h>

#include "client/screens/legacy_ui/controls/announcer.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/lists/notification_section.h"
#include "client/screens/legacy_ui/lists/scroll_zone.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/shell/neighbours/i_notice_place.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "tests/legacy_ui/sample_list.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using engine::Vec2;
using Kestrow::SDK::Scenes::SceneType;

/// A match of the older family.
class Match : public Node, public Core::ScenesLogic::IScene {
public:
    static void Describe(engine::ClassBuilder<Match>& type) { type.Base<Node>(); }
    Core::ScenesLogic::BaseScene& BaseScene() override { return base_; }
    engine::Component& Host() override { return *this; }
    SceneType GetSceneType() const override { return SceneType::Game; }
    void SubscribeToServerEvent(const std::string&, ServerCommandHandler) override {}
    void SubscribeToServerExtension(const std::string&, ServerExtensionHandler) override {}
    void UnsubscribeToServerEvent(const std::string&) override {}

protected:
    // The base wakes first. Then the scene is marked ready and made current, so that
    // CurrentScene::Get() in the tests leads to this object.
    void OnAwake() override {
        Node::OnAwake();
        base_.IsSceneReady = true;
        CurrentScene::Set(this);
    }

private:
    Core::ScenesLogic::BaseScene base_{*this};
};

// Gives Announcer a concrete type, which the test adds to the template as a component and through
// which it calls Speak.
class PopupAnnouncement : public Announcer<PopupAnnouncement> {
public:
    static void Describe(engine::ClassBuilder<PopupAnnouncement>& type) { type.Base<AnnouncerBase>(); }
};

class Announcements : public testing::Test {
protected:
    // The step after creation lets the Match wake, so it is the current scene before a test body
    // starts.
    Announcements() {
        SceneObject::Create("Match").Add<Match>();
        screen.Step();
    }
    // Runs after the test body, so an error recorded at any time fails the test even if its own
    // checks passed.
    ~Announcements() override { EXPECT_EQ(screen.errors, std::vector<std::string>()); }

    test_support::GameScreen screen;
};

TEST_F(Announcements, FollowOneAnotherAndGoByThemselves) {
    const auto original = screen.app.Assets().Load<SceneObject>("templates/widgets/progress_notice");
    original->Add<PopupAnnouncement>();
    // From here on every path yields this one template, so whatever path is asked for, the object
    // found carries PopupAnnouncement.
    screen.app.Assets().SetLoader<SceneObject>([original](const std::string&) { return original; });

    std::string told;
    // Makes a callback that appends its mark to told, so one string records both which callbacks
    // ran and in what order.
    const auto tell = [&](const char* what) {
        return engine::Delegate<void(AnnouncerBase&)>::Free([&told, what](AnnouncerBase&) { told += what; });
    };
    PopupAnnouncement::Speak({.Message = "One", .OnOpen = tell("+1 "), .OnClose = tell("-1 ")});
    PopupAnnouncement::Speak({.Message = "Two", .OnOpen = tell("+2 "), .OnClose = tell("-2 ")});
    // The second waits while the first is up, so after 1 s there is nothing but "+1 ".
    screen.Run(1);
    EXPECT_EQ(told, "+1 ");
    // At 3.5 s the first has closed by itself. The second's opening is reported before the first's
    // closing.
    screen.Run(2.5);
    EXPECT_EQ(told, "+1 +2 -1 ");
    screen.Tap(Vec2{0, 300});  // wherever the finger comes down
    screen.Run(1);
    EXPECT_EQ(told, "+1 +2 -1 -2 ");
}

TEST_F(Announcements, OfProgressComeDownOneAtATime) {
    const auto original = screen.app.Assets().Load<SceneObject>("templates/widgets/progress_notice");
    original->Add<NotificationProgressWidget>();
    std::string told;
    const auto onUpdated =
        engine::Delegate<void(const std::string&)>::Free([&](const std::string& uid) { told += uid; });
    // Both are handed in together, and the uid given to the callback tells whose progress was
    // updated: "a" by 2 s, "b" by 6.1 s.
    for (const char* uid : {"a", "b"})
        NotificationProgressManager::Instance()->AddNotification(
            {.Template = original, .Uid = uid, .TotalElements = 4, .ProgressAfter = 2, .OnUpdatedProgress = onUpdated});
    screen.Run(2);
    EXPECT_EQ(told, "a");
    screen.Run(4.1);
    EXPECT_EQ(told, "ab");
}

TEST_F(Announcements, OfProgressShineOnceAllIsDone) {
    const auto original = screen.app.Assets().Load<SceneObject>("templates/widgets/progress_notice");
    original->Add<NotificationProgressWidget>();
    // The result of FindDescendant is used unchecked, so this may be called only while a notice is
    // up: 2 s after it was added, not after the 4 s that follow.
    const auto isShining = [] {
        return CurrentScene::Get()->Host().Object().FindDescendant("LabelComplete")->IsActiveInHierarchy();
    };
    std::string shining;
    // 3 of 4 leaves the label hidden and adds '-'; 4 of 4 is complete and adds 'x', hence "-x".
    for (const int progress : {3, 4}) {
        NotificationProgressManager::Instance()->AddNotification(
            {.Template = original, .TotalElements = 4, .ProgressAfter = progress});
        screen.Run(2);
        shining += isShining() ? 'x' : '-';
        screen.Run(4);  // it has gone
    }
    EXPECT_EQ(shining, "-x");
}

TEST_F(Announcements, OfProgressLieAboveShortNews) {
    ToastManager::InitializeToastManager();
    screen.Step(2);
    // The toast has to outlast the notice, as it is measured once beside the notice and again
    // about 6.5 s after it was fired.
    ToastManager::FireToast(MessageType::Info, "Title", "Text", 20);
    const auto original = screen.app.Assets().Load<SceneObject>("templates/widgets/progress_notice");
    original->Add<NotificationProgressWidget>();
    NotificationProgressManager::Instance()->AddNotification({.Template = original, .TotalElements = 4});
    screen.Run(1.5);
    const auto* const toast = Children::GetAll<WidgetToast>(ToastManager::Instance()->Object()).at(0);
    const auto* const panel = CurrentScene::Get()->Host().Object().FindChild("ProgressNotice");
    ASSERT_TRUE(panel);
    // y grows upwards: the toast's top edge may touch the notice's bottom edge but not pass it.
    // The value is kept for the comparison after the notice has gone.
    const float lower = toast->GetMaxBounds().Max().y;
    EXPECT_LE(lower, panel->Get<NotificationProgressWidget>()->GetMaxBounds().Min().y);
    screen.Run(5);  // it has gone
    // With the notice gone, the toast moves up by more than 100 units.
    EXPECT_GT(toast->GetMaxBounds().Max().y, lower + 100);
}

/// As a match has it, between its boxes.
struct RoomForOne : INoticePlace {
    // Registers itself as the current place, so a test has only to declare one before it adds
    // notices.
    RoomForOne() { SetCurrent(this); }
    std::optional<engine::Rect> Room() const override { return engine::Rect{-200, 400, 500, 120}; }
};

TEST_F(Announcements, OfProgressMakeRoomForWhatIsMoreUrgentAndComeBack) {
    const RoomForOne place;
    ToastManager::InitializeToastManager();
    screen.Step(2);
    const auto original = screen.app.Assets().Load<SceneObject>("templates/widgets/progress_notice");
    original->Add<NotificationProgressWidget>();
    int told = 0;
    NotificationProgressManager::Instance()->AddNotification(
        {.Template = original,
         .TotalElements = 4,
         .OnUpdatedProgress = engine::Delegate<void(const std::string&)>::Free([&](auto&) { ++told; })});
    // Long enough for the notice to be up, too short for its progress to be told, so the toast
    // interrupts it halfway.
    screen.Run(0.3);
    // Searches anew on each call, because the notice is taken away in between and a kept pointer
    // would not show that.
    const auto panel = [] { return CurrentScene::Get()->Host().Object().FindChild("ProgressNotice"); };
    ASSERT_TRUE(panel());
    const engine::Rect room = *place.Room();
    EXPECT_TRUE(room.Contains(panel()->Get<NotificationProgressWidget>()->GetMaxBounds().center.Xy()));
    // The toast drives the notice out within 1 s, before its callback ran. The request survives: 5
    // s later the callback has run, and just once.
    ToastManager::FireToast(MessageType::Info, "Title", "Text", 3);
    screen.Run(1);
    EXPECT_FALSE(panel());
    EXPECT_EQ(told, 0);
    screen.Run(5);
    EXPECT_EQ(told, 1);
}

TEST_F(Announcements, OfProgressCanBeTappedInEveryScene) {
    int behind = 0, notice = 0;
    // The callback refers to the counter itself, not to the parameter, so it stays valid after
    // count returns.
    const auto count = [](int& taps) { return Button::Callback::Free([&taps](Button&) { ++taps; }); };
    SceneObject& shown = screen.Add("templates/widgets/button_plain", {0, 560});  // in an older scene, with its touches
    shown.Get<Button>()->OnTouched = count(behind);

    const auto original = screen.app.Assets().Load<SceneObject>("templates/widgets/progress_notice");
    original->Add<NotificationProgressWidget>();
    NotificationProgressManager::Instance()->AddNotification({.Template = original, .TotalElements = 4});
    screen.Run(1);
    SceneObject* const panel = CurrentScene::Get()->Host().Object().FindChild("ProgressNotice");
    ASSERT_TRUE(panel);
    panel->Get<NotificationProgressWidget>()->OnTouched += count(notice);
    // Button and notice both lie under this point. While the notice is up it alone gets the tap;
    // later the same tap reaches the button.
    screen.Tap(Vec2{0, 560});
    EXPECT_EQ(notice, 1);
    EXPECT_EQ(behind, 0);
    screen.Run(4);  // it has gone
    screen.Tap(Vec2{0, 560});
    EXPECT_EQ(notice, 1);
    EXPECT_EQ(behind, 1);
}

TEST(ProgressBenefits, SayWhatThePlayerGets) {
    using Benefit = NotificationProgressBenefitData;
    // A stat reads its prize from the last field, as JSON text or as a table, and coins read their
    // amount there too, while the chest's "+2" comes from the third field. Text that can't be
    // parsed counts as 0, and a lobby item shows no amount.
    const std::tuple<Benefit, const char*, const char*> cases[] = {
        {{Benefit::Kind::PlayerStat, "", 0, R"({"levelUp": {"extraPrize": 3}})"}, "+3", "IconHeartPoints"},
        {{Benefit::Kind::PlayerStat, "", 0, engine::Table{{"levelUp", engine::Table{{"extraPrize", 3}}}}},
         "+3",
         "IconHeartPoints"},
        {{Benefit::Kind::PlayerStat, "", 0, "no JSON"}, "+0", "IconHeartPoints"},
        {{Benefit::Kind::LobbyCoins, "", 0, 500}, "+500", "IconCurrencySoft"},
        {{Benefit::Kind::LobbyItem, "hat", 0, {}}, "", "IconLevelStar"},
        {{Benefit::Kind::Chest, "chest", 2, {}}, "+2", "IconLevelStar"},
    };
    for (const auto& [benefit, text, sprite] : cases) {
        EXPECT_EQ(benefit.AmountText(), text);
        // SpriteName gives a C string, so the characters have to be compared, not the pointers.
        EXPECT_STREQ(benefit.SpriteName(), sprite);
    }
}

class Request : public UI::UIWidget {
public:
    static void Describe(engine::ClassBuilder<Request>& type) { type.Base<UIWidget>(); }

protected:
    // The row's data is its item from the list. Casting to a reference throws std::bad_cast if
    // that item is not a Named.
    void UpdateElements() override {
        UIWidget::UpdateElements();
        GetChildLabel("LabelName")->SetText(dynamic_cast<test_support::Named&>(*GetData()).name);
    }
};

class NamesSection : public UI::NotificationSection<Request> {
public:
    static void Describe(engine::ClassBuilder<NamesSection>& type) { type.Base<NotificationSectionBase>(); }

protected:
    // Hands over the template the test has put in screenTemplate, so the coroutine ends without
    // waiting for a load.
    engine::Task<UI::UIWidgetManager::Loaded> LoadElementTemplate() override {
        UI::UIWidgetManager::Loaded loaded;
        loaded.original = screenTemplate;
        co_return loaded;
    }

public:
    // Static because Add creates the section without arguments. It must be set before the section
    // needs its rows and cleared at the end, or it would keep the template alive beyond the test.
    static inline std::shared_ptr<SceneObject> screenTemplate;
};

TEST_F(Announcements, SectionsHaveAnElementForEachItem) {
    NamesSection::screenTemplate = screen.app.Assets().Load<SceneObject>("templates/widgets/list_row");
    NamesSection::screenTemplate->GetOrAdd<Request>();
    SceneObject& panel = SceneObject::Create("Panel");
    for (const char* part : {"Header", "Content"}) SceneObject::Create(part, panel).Add<GridLayout>();
    auto& section = panel.Add<NamesSection>();
    int layouts = 0;
    section.OnLayoutFinished = engine::Delegate<void(UI::NotificationSectionBase&)>::Free([&](auto&) { ++layouts; });

    const auto names = test_support::MakeNames(5);
    section.SetData(names);
    screen.Step(2);
    // Refers to the live list of children: the count of 3 further down is read through it after
    // rows have gone.
    const auto& rows = panel.FindChild("Content")->Children();
    ASSERT_EQ(rows.size(), 5u);
    EXPECT_LT(rows[4]->Transform().Position().y, rows[0]->Transform().Position().y);
    while (names->Count() > 3) names->RemoveAt(0);
    // Two of five names were removed, so "Friend 2" now comes first. One notification covers both
    // removals, which makes two layouts in all: one for SetData and one for this.
    names->NotifyChanged();
    screen.Step();
    EXPECT_EQ(rows.size(), 3u);
    EXPECT_EQ(Children::Get<engine::TextRenderer>(*rows[0], "LabelName")->Text(), "Friend 2");
    EXPECT_EQ(layouts, 2);
    NamesSection::screenTemplate = nullptr;
}

TEST_F(Announcements, AScrollZoneIsPulledBackWithinItsLimits) {
    SceneObject& stage = SceneObject::Create("Chat");
    stage.Add<WidgetContainer>().EnableInput(true);
    SceneObject& object = SceneObject::Create("Zone", stage);
    // Gives the zone an extent in which the finger can land.
    object.Add<engine::ShapeRenderer>().SetSize({400, 400});
    auto& zone = object.Add<ScrollZone>();
    zone.ShouldLimitScroll = true;
    // The position may rest between 0 and 100, and a drag can stretch it 20 past the upper limit,
    // so 100 + 20 = 120 is the most it reaches.
    zone.ScrollLimitsY = {0, 100};
    zone.ScrollLimitsSpringDistance = {0, 20};
    zone.ScrollLimitsSpringForce = 4;
    float farthest = 0;
    // Keeps the peak, as the position itself falls back after the release.
    zone.OnScrolled = engine::Delegate<void(ScrollZone&)>::Free(
        [&](ScrollZone& moved) { farthest = std::max(farthest, moved.ScrollPosition.y); });
    screen.Step(15);

    screen.Press({0, -100});
    // Eighteen moves of 10 take the finger from -100 to 80. That is 180 in all, well past the 120
    // the zone gives.
    for (float y = -90; y < 90; y += 10) screen.MoveTo({0, y});
    EXPECT_TRUE(zone.IsDragging());
    EXPECT_EQ(farthest, 120);  // as far as it gives
    screen.Release({0, 90});
    screen.Run(2);
    // Once released, the zone springs back from 120 to its limit of 100 and keeps no speed.
    EXPECT_NEAR(zone.ScrollPosition.y, 100, 0.1);
    EXPECT_EQ(zone.DragSpeed(), Vec2());
}

}  // namespace
}  // namespace KestrowLib
