/*
 * Draws one picture per entry of a table of scenes and saves each as a PNG in the directory given
 * on the command line. For each entry the main loop makes a fresh screen and loads the texts of a
 * locale, then calls the scene's function to put widgets or popups on that screen. It lets the
 * screen run for the scene's time before it takes the picture. Errors gathered by the screen and
 * failed saves are added up across the scenes and decide the exit code, so one bad scene does not
 * stop the rest.
 */
#include <cstdio>

#include "client/features/accounts/guest_popups.h"
#include "client/features/accounts/login_popups.h"
#include "client/features/accounts/sign_up_popups.h"
#include "client/match/board/tint/skeleton_tintable_object.h"
#include "client/match/board/tint/tint_data.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/controls/slider.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/lists/user_row.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/texts/number_selector_widget.h"
#include "client/screens/legacy_ui/texts/range_spinner_widget.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/screens/views/kit/dropdown.h"
#include "client/screens/views/kit/effects.h"
#include "client/screens/views/kit/procedural_image.h"
#include "client/servers/settings/project_settings_manager.h"
#include "engine/render/canvas.h"
#include "engine/render/text_renderer.h"
#include "tests/legacy_ui/sample_list.h"
#include "tests/support/picture_downloads.h"
#include "tests/support/services.h"

using namespace KestrowLib;
using test_support::GameScreen;

namespace {

struct Scene {
    // Becomes the file name, so "cards" is saved as DIR/cards.png. Two scenes with the same name
    // would overwrite each other's picture.
    const char* name;
    // A plain function pointer, so the lambdas in the table may not capture anything; what they
    // need comes from the screen or from namespace scope.
    void (*show)(GameScreen& screen);
    // Counted from the return of show, so any time that show itself runs or steps comes on top.
    double seconds = 1.5;  ///< until the picture is taken
};

// Puts a button template at the given place and returns its component for further set-up. With an
// empty label the texts stay as the template has them.
Button& AddButton(GameScreen& screen, const char* name, engine::Vec2 place, const char* label = "") {
    auto& button = *screen.Add(std::string("templates/widgets/") + name, place).Get<Button>();
    // Some templates bring no label of their own, so one is hung under the button first. The
    // lookup below is used unchecked, so the added template must be found under "Label" too.
    if (*label && !button.GetChildLabel("Label"))
        screen.Add("templates/widgets/button_label", {0, 4}, &button.Object());
    if (*label) button.GetChildLabel("Label")->SetText(label);
    return button;
}

void ShowButtons(GameScreen& screen) {
    AddButton(screen, "button_gold", {-150, 400}, "Play");
    AddButton(screen, "button_plain", {150, 400}, "Later");
    AddButton(screen, "button_gold", {-150, 280}, "Not now").Disable();
    AddButton(screen, "button_waiting", {150, 280}).SetWaiting(true);
    AddButton(screen, "button_price", {-150, 160}, "Buy").SetPrice(CurrencyType::Coins, 20000);
    AddButton(screen, "button_price", {150, 160}, "Buy").SetPrice(CurrencyType::Credits, 250);
    // An empty price, next to the two that have a number.
    AddButton(screen, "button_price", {-150, 40}, "Free").SetPrice(CurrencyType::Coins, {});
    AddButton(screen, "check_box", {80, 40});
    // The cast is unchecked: it holds only as long as the template's Button component really is a
    // CheckBox.
    static_cast<CheckBox&>(AddButton(screen, "check_box", {160, 40})).SetChecked(true);
    // The buttons get half a second before the press, which aims at the place of "Play" in the
    // first row. The two coordinates must be changed together, or the press lands beside the
    // button.
    screen.Run(0.5);
    screen.Press({-150, 400});
}

void ShowTexts(GameScreen& screen) {
    const auto addField = [&](float y) -> ITextField& {
        return *screen.Add("templates/widgets/text_field", {0, y}).Get<RichTextWidgets::TextField>();
    };
    addField(400);
    // Right-to-left script, Latin letters and an emoji in one line; the field above stays empty
    // for comparison.
    addField(280).SetText("مرحبا Ada 😀");
    ITextField& typed = addField(160);
    auto& spinner = *screen.Add("templates/widgets/range_spinner", {0, 20}).Get<RangeSpinnerWidget>();
    screen.Add("templates/widgets/numberselectorwidget", {0, -220})
        .Get<UI::Widgets::NumberSelectorWidget>()
        ->Init({0, 99999});
    // The widgets get two steps before the keyboard opens and the values change, so those calls
    // meet widgets that have already been running.
    screen.Step(2);
    typed.ShowKeyboard();
    typed.SetText("This is what I have always wanted to say");
    spinner.SetValues({100, 2500, 20000});
    spinner.TryUpdateMaxPossibleValue();
}

void ShowControls(GameScreen& screen) {
    const auto add = [&](const char* name, float y) -> engine::SceneObject& {
        return screen.Add(std::string("templates/widgets/") + name, {0, y});
    };
    add("slider", 400).Get<Slider>()->SetValue(7);
    add("progress_bar", 250).Get<KestrowLib::ProgressBar>()->SetProgress(0.4f);
    add("progress_count", 150).Get<ProgressBarMask>()->Init(10, 6);
    add("tabs", 0);
}

/// Figures in the colours of the seats, and coins on their way to a counter.
void ShowMotion(GameScreen& screen) {
    const auto colors =
        screen.app.Assets().Load<TandrelRudivirod::Domain::TintData::PawnsColorsDefinition>("colors/pawns");
    // The seats stand 160 apart around the middle: seat 0 at -240, then -80, 80 and seat 3 at 240.
    for (int seat = 0; seat < 4; ++seat) {
        const auto pawn = screen.app.Assets().Load<engine::SceneObject>("templates/board/pawn");
        // Only the "Figure" child of the pawn is cloned, without a parent, so the position and
        // scale set below are not affected by the rest of the pawn.
        engine::SceneObject& figure = screen.app.Scenes().Clone(*pawn->FindChild("Figure"), nullptr);
        figure.Transform().SetLocalPosition({float(seat) * 160 - 240, -200});
        figure.Transform().SetLocalScale({2, 2, 1});
        // Every figure gets the same list of colours; the seat number is what sets them apart.
        figure.Get<Kestrow::Tintable::SkeletonTintableObject>()->SetPlayerColor(
            seat, colors->GetSkinColors("ludin")->tintColors);
    }
    screen.Add("templates/fx/coin", {250, 500}).SetName("CoinCounter");
    engine::SceneObject& coins = screen.Add("templates/fx/flying_coins", {-150, 100});
    screen.Step(2);
    // Comes last, after the counter has its name and both have had two steps. The table gives this
    // scene 0.6 seconds from here instead of the usual 1.5.
    coins.Get<Kestrow::SDK::VFX::Particles::ParticleTweener>()->Emit();
}

/// Here none ever come.
void AwaitPicturesFromOutside() {
    // Has to be called before the widgets that show pictures are made, as both callers do, so that
    // they find this downloader when they ask for one.
    IOC::ActiveContainer::Inject<Kestrow::SDK::Services::Http::IDownloaderService>(
        std::make_shared<test_support::PictureDownloads>());
}

/// A friend, and somebody else.
void ShowUsers(GameScreen& screen) {
    AwaitPicturesFromOutside();
    for (const bool isFriend : {true, false}) {
        auto user = std::make_shared<ChatUserItem>();
        user->NickName = isFriend ? "Ada" : "مرحبا Somebody with a long name";
        user->IsFriend = isFriend;
        auto& row = *screen.Add("templates/chats/chatuserpooledelement", {0, isFriend ? 400.f : 280.f})
                         .Get<ChatUserPooledElement>();
        // The row stands on the screen without a list around it, so it is told by hand that it is
        // visible, before it gets its user.
        row.OnVisibilityUpdated(UITypes::VisibilityRangeType::Visible);
        row.SetData(user);
    }
}

// Shared by the popups below, long enough to show how each of them wraps its text.
const char* const LongText =
    "Your friend has already accepted a gift from somebody else today, so it waits for them until tomorrow morning.";

/// Cards of the newer screens: corners, borders and colours that run.
void ShowCards(GameScreen& screen) {
    using namespace Kestrow::SDK::UI;
    engine::SceneObject& canvas = engine::SceneObject::Create("Canvas");
    canvas.Add<engine::Canvas>();
    // Makes a card of 260 by 150. With columns 300 apart and rows 200 apart, gaps of 40 and 50
    // remain. The corner shape is not set here: callers add it as a further component on the
    // card's object, and the red card goes without one.
    const auto add = [&](engine::Vec2 place, engine::Color color) -> ProceduralImage& {
        engine::SceneObject& card = engine::SceneObject::Create("Card");
        card.SetParent(&canvas, false);
        auto& rectangle = card.MakeTransform<engine::RectTransform>();
        rectangle.SetSizeDelta({260, 150});
        rectangle.SetAnchoredPosition(place);
        auto& image = card.Add<ProceduralImage>();
        image.SetColor(color);
        return image;
    };
    add({-150, 400}, {1, 1, 1, 1}).Object().Add<UniformProceduralImage>().Radius = 30;
    add({150, 400}, {1, 0.8f, 0.3f, 1}).Object().Add<RoundProceduralImage>();
    add({-150, 200}, {0.3f, 0.7f, 0.4f, 1}).Object().Add<SingleCornerProceduralImage>().Radius = 50;
    add({150, 200}, {0.2f, 0.5f, 1, 1}).Object().Add<FreeTransformProceduralImage>().Radius = {60, 0, 20, 0};
    ProceduralImage& frame = add({-150, 0}, {1, 1, 1, 1});
    frame.SetBorderWidth(8);
    frame.Object().Add<UniformProceduralImage>().Radius = 30;
    add({150, 0}, {0.9f, 0.3f, 0.3f, 1});
    ProceduralImage& picture = add({-150, -200}, {1, 1, 1, 1});
    picture.SetSprite(screen.app.Assets().Load<const engine::Sprite>("avatar_1"));
    picture.Object().Add<UniformProceduralImage>().Radius = 40;
    ProceduralImage& runs = add({150, -200}, {1, 1, 1, 1});
    runs.Object().Add<UniformProceduralImage>().Radius = 40;
    auto& colors = runs.Object().Add<Effects::GradientEffect>();
    colors.GradientType = Effects::GradiantType::ComplexLinear;
    // Three colours at the start, the middle and the end of the run: red at 0, yellow at 0.5 and
    // blue at 1.
    colors.LinearGradient = {{{1, 0.3f, 0.3f, 1}, 0}, {{1, 0.8f, 0.3f, 1}, 0.5f}, {{0.3f, 0.7f, 1, 1}, 1}};
    colors.SetAngle(30);
    screen.Step(2);
}

/// One near the lower edge, whose list opens upwards, and one without a tap.
void ShowDropdowns(GameScreen& screen) {
    using Kestrow::SDK::UI::Dropdown;
    // The services must be running before the settings are initialised, since the next line
    // fetches the settings manager from them.
    test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Fx, &Subsystems::Views});
    test_support::Get<IProjectSettingsManager>().InitializeSettings();
    engine::SceneObject& canvas = engine::SceneObject::Create("Canvas");
    canvas.Add<engine::Canvas>();
    const auto add = [&](float y) -> Dropdown& {
        return *screen.Add("templates/widgets/dropdown", {0, y}, &canvas).Get<Dropdown>();
    };
    add(470).SetOptions({"A text that is much too long for this field, whatever language it is in"});
    Dropdown& languages = add(-430);
    languages.SetOptions({"English", "Español", "العربية", "Français", "Deutsch", "Italiano", "Polski", "Türkçe"}, 2);
    screen.Step(2);
    // Opens the list from code, after two steps in which the dropdown has settled with its
    // options.
    languages.Show();
}

// T cannot be deduced from a lambda, so callers name the popup type. That also fixes the auto
// parameter of a generic lambda, which then converts to the function pointer.
template <class T>
void ShowPopup(void (*init)(T&)) {
    Node::OpenPopup<T>(engine::Delegate<void(T&)>::Free(init));
}

// Scenes run in this order.
constexpr Scene Scenes[] = {
    {"cards", ShowCards},
    {"guest_advice", [](GameScreen&) { ShowPopup<PopupLoginGuestAdvice>([](auto&) {}); }},
    {"guest_name",
     [](GameScreen&) {
         AwaitPicturesFromOutside();
         ShowPopup<PopupChangeNicknameGuest>([](auto& p) { p.Init(true, {}, {}); });
     }},
    {"maintenance", [](GameScreen&) { ShowPopup<PopupMaintenance>([](auto& p) { p.Init({}); }); }},
    {"sign_up", [](GameScreen&) { ShowPopup<PopupSignUp>([](auto&) {}); }},
    {"buttons", ShowButtons},
    {"texts", ShowTexts},
    {"controls", ShowControls},
    {"dropdowns", ShowDropdowns},
    {"motion", ShowMotion, 0.6},
    {"users", ShowUsers},
    {"list", [](GameScreen& screen) { test_support::NameList::Add(screen, 50); }},
    {"message", [](GameScreen&) { Node::ShowMessage(LongText, {.title = "A gift for a friend"}); }},
    {"message_remember", [](GameScreen&) { Node::ShowMessageRemember(LongText, "Leave the table?"); }},
    {"question", [](GameScreen&) { Node::ShowDialog("Leave the match?", LongText, {}, {.locale = false}); }},
    {"one_button",
     [](GameScreen&) {
         Node::ShowDialog("Done", LongText, {}, {.hasCancel = false, .locale = false, .hasClose = false});
     }},
    {"error", [](GameScreen&) { Node::ShowErrorMessage(LongText, FeedbackType::Error, false); }},
    {"success", [](GameScreen&) { Node::ShowErrorMessage("Your gift is on its way.", FeedbackType::Ok, false); }},
    {"loading", [](GameScreen&) { Node::ShowLoading({.message = "Looking for a table", .locale = false}); }},
    {"native",
     [](GameScreen&) {
         NativeDialog::ShowDialog(NativeDialog::DialogLayouts::Horizontal, "No connection", LongText, {}, {},
                                  {"Try again", "Cancel"});
     }},
    {"stacked",
     [](GameScreen& screen) {
         Node::ShowMessage(LongText, {.title = "The first"});
         // Each popup has a second to itself before the next one covers it, so in the picture the
         // error is 1.5 seconds old and the first message 3.5.
         screen.Run(1);
         Node::ShowDialog("The second", LongText, {}, {.locale = false});
         screen.Run(1);
         Node::ShowErrorMessage(LongText, FeedbackType::Error, false);
     }},
};

}  // namespace

/// widget_pictures DIR [WIDTHxHEIGHT [LOCALE]]: a picture of every widget and popup.
int main(int argc, char** argv) {
    int width = 720, height = 1280;
    // The size must yield both numbers: "1080x1920" passes, while "1080" alone ends with the usage
    // text and code 2.
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::fprintf(stderr, "widget_pictures DIR [WIDTHxHEIGHT [LOCALE]]\n");
        return 2;
    }
    int problems = 0;
    for (const Scene& scene : Scenes) {
        // Made anew for each scene, so widgets and popups are not carried over through the screen.
        // The texts are declared after it and therefore go away before it does.
        GameScreen screen(width, height);
        const test_support::PackagedTexts texts(argc > 3 ? argv[3] : "en_GB");
        screen.Step(2);
        scene.show(screen);
        screen.Run(scene.seconds);
        const std::string file = std::string(argv[1]) + "/" + scene.name + ".png";
        // Saved before the errors are looked at, so a scene with errors still leaves its picture.
        // The directory is not created here; a failed save counts as one problem.
        if (!screen.Picture().SavePng(file)) ++problems;
        for (const std::string& error : screen.errors) std::fprintf(stderr, "%s: %s\n", scene.name, error.c_str());
        problems += int(screen.errors.size());
    }
    // The count itself is not returned, because systems that keep only eight bits of an exit code
    // would report 256 problems as success.
    return problems ? 1 : 0;
}
