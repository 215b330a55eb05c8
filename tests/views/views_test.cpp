#include <gmock/gmock.h>

#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/named_screens.h"
#include "client/servers/settings/project_settings_manager.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/sprite.h"
#include "tests/support/console_capture.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace Kestrow::SDK::Views {
namespace {

using engine::Task;
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> journal;

/// Writes down what happens to it, and takes its time.
template <char Letter>
class Screen : public BaseUIView {
public:
    Task<> Initialize(const ViewParameters& parameters) override {
        journal.push_back(std::string(1, Letter) + " " + parameters.Get<std::string>("text"));
        if (parameters.Get<bool>("fails")) throw std::runtime_error("no data");
        return Task<>::Done();
    }
    Task<> ExecuteIntroAnimation() override { return Take("comes"); }
    Task<> ExecuteOutroAnimation() override {
        if (failsToGo) throw std::runtime_error("no way out");
        return Take("goes");
    }
    bool failsToGo = false;

private:
    Task<> Take(const char* what) {
        co_await engine::Delay(0.1f);
        journal.push_back(std::string(1, Letter) + " " + what);
    }
};
struct GiftView : Screen<'g'> {
    static void Describe(engine::ClassBuilder<GiftView>& type) { type.Base<BaseUIView>(); }
};
struct ShopView : Screen<'s'> {
    static void Describe(engine::ClassBuilder<ShopView>& type) { type.Base<BaseUIView>(); }
};

bool StartViews(test_support::TestApplication& app) {
    RegisterTypes();
    engine::TypeRegistry::Instance().Add<GiftView, ShopView>();
    journal.clear();
    app.AddAsset("settings/project.json",
                 R"({"Scenes": {"scenes": [{"name": "GiftView"}, {"name": "ShopView"}, {"name": "ShopView2_es"}]}})");
    for (const char* name : {"GiftView", "ShopView"})
        app.AddAsset(std::string("scenes/") + name + ".json",
                     R"({"objects": [{"name": "Root", "children": [{"name": "View", "components": [{"class": ")" +
                         std::string(name) + R"("}]}]}]})");
    test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Fx, &Subsystems::Views});
    test_support::Get<KestrowLib::IProjectSettingsManager>().InitializeSettings();
    return true;
}

class Views : public testing::Test {
protected:
    ~Views() override {
        app->Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    template <class T>
    ViewRequestPtr Open(const std::string& text, bool fails = false) {
        const auto request = views.CreateViewRequest<T>();
        request->AddViewParameter("text", text).AddViewParameter("fails", fails);
        opened.push_back(request->Execute(views));
        return request;
    }
    std::vector<std::string> Run(int frames = 60) {
        app.Step(frames);
        return std::exchange(journal, {});
    }

    const test_support::ConsoleCapture quiet;
    test_support::TestApplication app;
    const bool isStarted = StartViews(app);
    IUIViewService& views = test_support::Get<IUIViewService>();
    std::vector<Task<>> opened;
};

TEST_F(Views, ComeOneAfterTheOther) {
    Open<GiftView>("1");
    Open<ShopView>("2");
    EXPECT_THAT(Run(), ElementsAre("g 1", "g comes", "s 2", "s comes"));
    Open<GiftView>("3");  // has to wait until somebody closes the first one
    EXPECT_THAT(Run(), IsEmpty());
    views.CloseView<GiftView>();
    EXPECT_THAT(Run(), ElementsAre("g goes", "g 3", "g comes"));
    EXPECT_EQ(app->Scenes().Scenes().size(), 3u) << "that of the start, and one for each view";
}

/// The shop lies over the gift, which is asked for again meanwhile: it can be closed, or nothing would ever go on.
TEST_F(Views, WaitForThoseThatWereAskedForBefore) {
    Open<GiftView>("1");
    Open<ShopView>("2");
    Run();
    Open<GiftView>("3");
    Run();
    views.CloseView<ShopView>();
    EXPECT_THAT(Run(), ElementsAre("s goes"));
    Open<ShopView>("4");
    EXPECT_THAT(Run(), IsEmpty()) << "the second gift is before it";
    views.CloseView<GiftView>();
    EXPECT_THAT(Run(), ElementsAre("g goes", "g 3", "g comes", "s 4", "s comes"));
}

/// Whoever closes a view that isn't there yet doesn't want it any more.
TEST_F(Views, DontComeAfterTheyWereClosed) {
    std::vector<const IUIViewRequest*> closed;
    const auto note = [&](const IUIViewRequest* request) { closed.push_back(request); };
    views.OnViewClosedEvent.AddListener(engine::Delegate<void(const IUIViewRequest*)>::Free(note));
    const auto gift = Open<GiftView>("1");
    const auto shop = Open<ShopView>("2");
    views.CloseView<ShopView>();  // it waits for the gift
    views.CloseView<GiftView>();  // its scene is being loaded
    EXPECT_THAT(Run(), IsEmpty());
    EXPECT_THAT(closed, testing::UnorderedElementsAre(gift.get(), shop.get()));
    EXPECT_EQ(app->Scenes().Scenes().size(), 1u);
    Open<GiftView>("3");
    EXPECT_THAT(Run(), ElementsAre("g 3", "g comes"));
}

TEST_F(Views, MayStillWaitWhenTheProgramEnds) {
    Open<GiftView>("1");
    Run();
    Open<GiftView>("2");
    Open<ShopView>("3");
    app.Step(2);
}

TEST_F(Views, OpenByTheirNames) {
    NamedScreens screens;
    int closed = 0;
    const engine::Delegate<void()> onClosed(views, [&] { ++closed; });
    EXPECT_FALSE(screens.Open({.popup = "ViewThatNobodyHasBuilt"}));
    EXPECT_TRUE(screens.Open({.popup = "GiftView", .unique = true, .onClosed = onClosed}));
    EXPECT_FALSE(screens.Open({.popup = "GiftView", .unique = true})) << "it is on its way";
    EXPECT_THAT(Run(), ElementsAre("g ", "g comes"));
    EXPECT_TRUE(screens.IsOpen("GiftView"));
    screens.Close("GiftView");
    EXPECT_THAT(Run(), ElementsAre("g goes"));
    EXPECT_FALSE(screens.IsOpen("GiftView"));
    EXPECT_EQ(closed, 1);
}

TEST_F(Views, AreClosedEvenWhileTheyCome) {
    const auto gift = Open<GiftView>("1");
    app.Step(4);
    ASSERT_TRUE(gift->View());
    views.CloseView<GiftView>();
    EXPECT_THAT(Run(), ElementsAre("g 1", "g comes", "g goes"));
    EXPECT_FALSE(gift->View());
    EXPECT_FALSE(views.IsViewOpen<GiftView>());
}

TEST_F(Views, ThatFailLeaveNothingBehind) {
    Open<ShopView>("1", true);
    Open<GiftView>("2");
    EXPECT_THAT(Run(), ElementsAre("s 1", "g 2", "g comes"));
    EXPECT_EQ(opened[0].Status(), engine::TaskStatus::Failed);
    EXPECT_EQ(app->Scenes().Scenes().size(), 2u);
    EXPECT_TRUE(opened[0].Error());
}

/// It would lie over everything else, and nobody could close it.
TEST_F(Views, GoEvenIfTheirFarewellFails) {
    const auto gift = Open<GiftView>("1");
    Run();
    dynamic_cast<GiftView&>(*gift->View()).failsToGo = true;
    const Task<> closing = views.CloseView<GiftView>();
    Run();
    EXPECT_EQ(closing.Status(), engine::TaskStatus::Failed);
    EXPECT_TRUE(closing.Error());
    EXPECT_FALSE(gift->View());
    Open<GiftView>("2");
    EXPECT_THAT(Run(), ElementsAre("g 2", "g comes"));
}

TEST_F(Views, AreForgottenWithTheSceneThatTheyStoodOn) {
    Open<GiftView>("1");
    Run();
    app.AddAsset("scenes/lobby.json", R"({"objects": []})");
    app->Scenes().LoadNow("lobby");
    EXPECT_FALSE(views.IsViewOpen<GiftView>());
    Open<GiftView>("2");
    EXPECT_THAT(Run(), ElementsAre("g 2", "g comes"));
}

TEST_F(Views, OpenOnlyIfTheyMayWhileATutorialTalks) {
    views.BlockViews(std::vector<std::string>{"GiftView"});
    Open<ShopView>("1");
    Open<GiftView>("2");
    EXPECT_THAT(Run(), ElementsAre("g 2", "g comes"));
    views.BlockViews(std::vector<std::string>{"ShopView"});
    Open<GiftView>("too late");  // not even when the first one has gone
    Run();
    views.UnblockViews();
    views.CloseView<GiftView>();
    EXPECT_THAT(Run(), ElementsAre("g goes"));
    Open<ShopView>("3");
    EXPECT_THAT(Run(), ElementsAre("s 3", "s comes"));
}

/// The dialog of the program, with its own scene.
TEST(GenericPopupTest, HasOneAnswer) {
    const test_support::ConsoleCapture quiet;
    test_support::TestApplication app;
    std::filesystem::create_directory_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()),
                                              app.folder / "assets");
    app->Assets().SetLoader<const engine::Sprite>(
        [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
    RegisterTypes();
    test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Fx, &Subsystems::Views});
    test_support::Get<KestrowLib::IProjectSettingsManager>().InitializeSettings();
    auto& views = test_support::Get<IUIViewService>();

    std::string answers;
    const auto note = [&](char letter) {
        return engine::Delegate<void()>::Free([&answers, letter] { answers += letter; });
    };
    const struct {
        const char* button;
        const char* heard;
    } cases[] = {{"Confirm", "ac"}, {"Cancel", "n"}, {"Close", "c"}};
    for (const auto& [button, heard] : cases) {
        GenericPopup::GenericPopupParams dialog;
        dialog.HasCancel = true;
        dialog.Title = "Title";
        dialog.OnAccepted = note('a');
        dialog.OnCancelled = note('n');
        dialog.OnClosed = note('c');
        answers.clear();
        const auto request = views.CreateViewRequest<GenericPopup>();
        request->AddViewParameter(GenericPopup::PARAMS_KEY, dialog);
        const Task<> open = request->Execute(views);
        app.Step(60);
        ASSERT_EQ(open.Status(), engine::TaskStatus::Succeeded);
        auto* tapped = app->Scenes().FindObject(button)->Get<UI::Button>();
        tapped->Click();
        tapped->Click();
        app.Step(60);
        EXPECT_EQ(answers, heard);
        EXPECT_FALSE(views.IsViewOpen<GenericPopup>());
    }
    app->Scenes().Clear();
    KestrowLib::IOC::ActiveContainer::RemoveAll();
}

}  // namespace
}  // namespace Kestrow::SDK::Views
