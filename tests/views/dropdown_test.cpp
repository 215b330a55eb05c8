#include "client/screens/views/kit/dropdown.h"

#include <gmock/gmock.h>

#include "client/screens/views/kit/button.h"
#include "client/servers/settings/project_settings_manager.h"
#include "engine/render/canvas.h"
#include "tests/support/game_screen.h"
#include "tests/support/services.h"

namespace Kestrow::SDK::UI {
namespace {

using engine::SceneObject;
using engine::Vec2;

/// In the middle of the screen, on a page that shows little more than its field, above another button.
class Dropdowns : public testing::Test {
protected:
    Dropdowns() {
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Fx, &Subsystems::Views});
        test_support::Get<KestrowLib::IProjectSettingsManager>().InitializeSettings();
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.Add<engine::Canvas>();
        SceneObject& page = SceneObject::Create("Page", canvas);
        page.MakeTransform<engine::RectTransform>().SetSizeDelta({600, 100});
        page.Add<engine::Mask>();
        dropdown = screen.Add("templates/widgets/dropdown", {}, &page).Get<Dropdown>();
        dropdown->OnValueChanged.AddListener({*dropdown, [this](int value) { chosen.push_back(value); }});
        SceneObject& other = screen.Add("templates/widgets/dropdown", {0, -196}, &canvas);
        other.Get<Button>()->OnClick.AddListener({other, [this] { ++otherClicks; }});
        screen.Step(2);
    }

    test_support::GameScreen screen{270, 480};  // quickly drawn
    Dropdown* dropdown = nullptr;
    std::vector<int> chosen;
    int otherClicks = 0;
};

TEST_F(Dropdowns, TellWhatThePlayerChooses) {
    screen.Tap({0, 0});
    EXPECT_FALSE(dropdown->IsOpen()) << "there is nothing to choose";
    dropdown->AddOptions({"ES", "EN"});
    dropdown->AddOptions({"PT"});
    EXPECT_EQ(dropdown->Text(), "ES");
    dropdown->SetValue(7);
    EXPECT_EQ(dropdown->Text(), "PT");

    screen.Tap({0, 0});
    ASSERT_TRUE(dropdown->IsOpen());
    screen.Tap({0, -196});  // the second one, which lies over another button
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(dropdown->Text(), "EN");
    screen.Tap({0, 0});
    screen.Tap({0, -196});  // the same again
    EXPECT_THAT(chosen, testing::ElementsAre(1));
    EXPECT_EQ(otherClicks, 0);
    EXPECT_THAT(screen.errors, testing::IsEmpty());
}

TEST_F(Dropdowns, CloseWithoutAChoice) {
    dropdown->SetOptions({"ES", "EN"}, 1);
    screen.Tap({0, 0});
    screen.Tap({0, 500});
    EXPECT_FALSE(dropdown->IsOpen());
    screen.Tap({0, 0});
    screen.app.Get<engine::Input>().PressKey(engine::Key::Escape);
    screen.Step(2);
    EXPECT_FALSE(dropdown->IsOpen());
    screen.Tap({0, 0});
    dropdown->Object().Parent()->SetActive(false);
    screen.Step(2);
    EXPECT_FALSE(dropdown->IsOpen()) << "its page has gone";
    screen.Tap({0, -196});
    EXPECT_EQ(otherClicks, 1) << "nothing lies over the screen any more";
    EXPECT_EQ(dropdown->Value(), 1);
    EXPECT_THAT(chosen, testing::IsEmpty());
}

/// As the switches of the administrators' window: more than the screen can show, filled anew by their own choice.
TEST_F(Dropdowns, HoldManyOptions) {
    std::vector<std::string> many;
    for (int i = 0; i < 300; ++i) many.push_back("Option " + std::to_string(i));
    dropdown->SetOptions(many, 150);
    dropdown->OnValueChanged.AddListener({*dropdown, [&](int value) { dropdown->SetOptions(many, value); }});
    screen.Tap({0, 0});
    const auto* const list = screen.app.Scenes().FindObject("DropdownList");
    ASSERT_TRUE(list);
    const auto options = list->GetAllInTree<DropdownOption>();
    EXPECT_LT(options.size(), 12u);
    const auto isChosen = [](const DropdownOption* option) { return option->DataIndex == 150; };
    const auto shown = std::ranges::find_if(options, isChosen);
    ASSERT_NE(shown, options.end()) << "the player sees where he is";
    const Vec2 place = (*shown)->Transform().Position().Xy();
    screen.Press(place - Vec2{0, 40});
    for (int i = 1; i <= 10; ++i) screen.MoveTo(place + Vec2{0, float(i) * 20});
    screen.Run(0.2);
    screen.Release(place + Vec2{0, 200});
    screen.Run(0.5);
    EXPECT_TRUE(dropdown->IsOpen()) << "a drag is no choice";
    screen.Tap(place - Vec2{0, 40});
    ASSERT_EQ(chosen.size(), 1u);
    EXPECT_GT(chosen[0], 150);
    EXPECT_EQ(dropdown->Text(), many[std::size_t(chosen[0])]);
}

}  // namespace
}  // namespace Kestrow::SDK::UI
