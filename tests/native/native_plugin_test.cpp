/*
 * Checks the talk between the game and the phone's plug-in, with Phone in place of the Java side.
 * What the game asks goes through NativePort::Call, where it is noted; what the plug-in says
 * enters as JSON through KWPlugin and reaches a text box by its id. The fixture sets up one box
 * whose callbacks write into events, so a test tells the box something and then compares events or
 * the noted messages.
 */
#include <gmock/gmock.h>

#include "client/base/util/json/json_extensions.h"
#include "client/servers/native/keyboard_handler.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/native/native_port.h"
#include "tests/support/console_capture.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace KestrowPlugin {
namespace {

using engine::Table;
using engine::Value;
using Kestrow::SDK::Extensions::JSONExtensions::FromJSONString;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

/// Keeps what the game asks of the phone.
struct Phone : NativePort {
    Value Call(std::string_view javaClass, std::string_view method, const engine::ValueList& arguments) override {
        // Without a dot rfind gives npos, and adding 1 wraps around to 0, so the whole name is
        // kept.
        calls.push_back(std::string(javaClass.substr(javaClass.rfind('.') + 1)) + "." + std::string(method));
        // The second argument of execute has to be a string that holds a JSON object, as both
        // results are dereferenced.
        if (method == "execute") messages.push_back(*FromJSONString(*arguments[1].If<std::string>()));
        if (method == "GetDeviceLocale") return "es-MX";
        return {};
    }
    std::vector<std::string> calls;
    std::vector<Table> messages;
};

class NativePlugin : public testing::Test {
protected:
    NativePlugin() {
        RegisterTypes();
        test_support::StartServices({&Subsystems::Core});
        // The phone has to be current before the box is set up, or the message that makes the box
        // would not be noted.
        NativePort::SetCurrent(phone);
        box.SetupKeyboard({});  // nobody to set up for yet
        box.Init(engine::SceneObject::Create("Field").Add<MobileInputReceiver>());
        box.SetupKeyboard(
            {.keyboardRect = {72, 128, 360, 64},
             .onHide = engine::Delegate<void()>::Free([this] { events.push_back("hide"); }),
             .onShow = engine::Delegate<void(bool, float)>::Free([this](bool, float) { events.push_back("show"); }),
             .onSubmit = engine::Delegate<void()>::Free([this] { events.push_back("submit"); }),
             .onTextChanged = engine::Delegate<void(const std::string&)>::Free(
                 [this](const std::string& text) { events.push_back(text); }),
             .originalMsg = "Name",
             .characterLimit = 12});
    }
    ~NativePlugin() override {
        // The scenes go while the phone is still current, since clearing them calls the plug-in's
        // destroy through it.
        app->Scenes().Clear();
        NativePort::SetCurrent(nullptr);
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    static void Tell(const std::string& json) { KWPlugin::Instance()->OnDataReceive(json); }
    /// What the plug-in says of a text box.
    static void TellBox(int id, const std::string& kind, const std::string& rest = "") {
        // data is JSON inside a JSON string, so rest begins with a comma and has its quotes
        // escaped with backslashes.
        Tell(R"({"name":"mobileinput","data":"{\"id\":)" + std::to_string(id) + R"(,\"msg\":\")" + kind + R"(\")" +
             rest + R"(}","error":{"code":"","message":""}})");
    }

    const test_support::ConsoleCapture quiet;
    test_support::TestApplication app;
    std::shared_ptr<Phone> phone = std::make_shared<Phone>();
    KestrowLib::KeyboardHandler box;
    std::vector<std::string> events;
};

TEST_F(NativePlugin, HearsOfTheWholeLifeOfTheGame) {
    EXPECT_EQ(KWPlugin::GetDeviceLocale(), "es-MX");
    EXPECT_EQ(KWPlugin::TAG(), "KWPlugin");
    // What the box sent doesn't matter here. The other calls are compared in their exact order,
    // beginning with those the fixture caused.
    phone->calls.erase(std::remove(phone->calls.begin(), phone->calls.end(), "Plugin.execute"), phone->calls.end());
    app->Pause(true);
    app->Pause(false);
    app->Scenes().Clear();
    EXPECT_THAT(phone->calls, ElementsAre("KWEngineWrapper.Initialize", "KWUtils.SetVerbose", "Plugin.init",
                                          "KWEngineWrapper.GetDeviceLocale", "KWEngineWrapper.onPause",
                                          "KWEngineWrapper.onResume", "Plugin.destroy"));
}

TEST_F(NativePlugin, MakesTextBoxesOfOneLongMessage) {
    // A single message also shows that the SetupKeyboard call before Init sent nothing.
    ASSERT_EQ(phone->messages.size(), 1u);
    // This refers into the list, so it is read before SetText appends a message and may move the
    // elements.
    const Table& made = phone->messages.front();
    EXPECT_EQ(made.Size(), 34u);
    EXPECT_EQ(made["msg"], Value("create_edit"));
    EXPECT_EQ(made["placeholder"], Value("Name"));
    EXPECT_EQ(made["character_limit"].ToInt64(), 12);
    EXPECT_TRUE(made.Contains("text") && made["text"].IsNothing());
    // Parts of a screen of 720 by 1280: x is 72 / 720, y is 128 / 1280, the width 360 / 720 and
    // the height 64 / 1280.
    const std::pair<const char*, double> numbers[] = {{"x", 0.1}, {"y", 0.1}, {"width", 0.5}, {"height", 0.05}};
    for (const auto& [key, part] : numbers) EXPECT_NEAR(made[key].ToDouble(), part, 1e-6) << key;

    box.SetText("");
    EXPECT_EQ(phone->messages.back()["msg"], Value("set_text"));
    EXPECT_FALSE(phone->messages.back().Contains("text"));
}

TEST_F(NativePlugin, TextBoxesWriteIntoTheirOwnFieldOnly) {
    box.SetFocus(true);
    EXPECT_EQ(phone->messages.size(), 1u) << "the box isn't ready";
    TellBox(0, "ready");
    EXPECT_EQ(phone->messages.back()["is_focus"], Value(false));
    // The focus asked for before "ready" isn't made up for, so it has to be asked for again.
    box.SetFocus(true);
    TellBox(0, "on_focus");
    TellBox(0, "text_change", R"(,\"text\":\"Zo\")");
    app.Step(2);
    EXPECT_TRUE(box.IsKeyboardVisible());
    TellBox(0, "return_pressed");
    TellBox(0, "text_end_edit", R"(,\"text\":\"late\")");
    // The match is exact: the text that comes after return_pressed is left out, and onShow isn't
    // called. The exchange empties events for the next check.
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("Zo", "submit"));

    // A number is never used again, whoever goes first.
    auto& second = engine::SceneObject::Create("Second").Add<MobileInputReceiver>();
    // Copied, because the reference is dead once its object is destroyed.
    const int secondId = second.Id;
    second.Object().DestroyNow();
    EXPECT_GT(engine::SceneObject::Create("Third").Add<MobileInputReceiver>().Id, secondId);
    TellBox(secondId, "text_change", R"(,\"text\":\"secret\")");
    EXPECT_THAT(events, IsEmpty());
    app->Focus(false);
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("hide"));
    box.Cleanup();
    TellBox(0, "text_change", R"(,\"text\":\"late\")");
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(NativePlugin, SurvivesWhateverThePluginSays) {
    // Broken JSON, wrong types, unknown names and a reported error all have to pass without an
    // exception and without an event.
    for (const char* json : {"", "no json", "[]", "{}", R"({"name":"nobody","data":"{}"})", R"({"name":7,"data":[1]})",
                             R"({"name":"mobileinput","data":"no json"})",
                             R"({"name":"mobileinput","data":"{\"msg\":\"nonsense\",\"id\":\"x\"}"})",
                             R"({"name":"mobileinput","data":"{}","error":{"code":"7","message":"broken"}})"})
        Tell(json);
    EXPECT_THAT(events, IsEmpty());

    // What a listener couldn't take is handed to it again after a pause.
    bool isBroken = true;
    auto& receiver = engine::SceneObject::Create("Broken").Add<MobileInputReceiver>();
    receiver.OnSend = {receiver, [&](const KeyboardMessage& message) {
                           if (isBroken) throw std::runtime_error("not now");
                           events.push_back(message.TextOrEmpty());
                       }};
    // The listener's exception must not come out of this call, and the message has to be kept for
    // later.
    TellBox(receiver.Id, "text_change", R"(,\"text\":\"again\")");
    isBroken = false;
    // The first resume hands the message over; the second must not do it again, so one entry is
    // expected and not two.
    for (int i = 0; i < 2; ++i) {
        app->Pause(true);
        app->Pause(false);
    }
    EXPECT_THAT(events, ElementsAre("again"));
}

}  // namespace
}  // namespace KestrowPlugin
