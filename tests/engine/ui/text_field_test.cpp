#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ports/edit_box.h"
#include "engine/ports/system_port.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/text_field.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using testing::ElementsAre;

/// A canvas of 100 by 200 units, one for each pixel.
class UiTest : public testing::Test {
protected:
    UiTest() {
        app->Get<Screen>().Set(100, 200, 0);
        app.AddAsset("fonts/fonts.json", test_support::ReadFile("assets/fonts/fonts.json"));
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.Add<Camera>().SetHalfHeight(100);
        canvas = &SceneObject::Create("canvas");
        auto& fitted = canvas->Add<Canvas>();
        fitted.SetReferenceSize({100, 200});
        fitted.SetMatch(0.5f);
        fitted.Fit();
        root = &Add(*canvas, {100, 200});
    }
    SceneObject& Add(SceneObject& parent, Vec2 size) {
        SceneObject& object = SceneObject::Create("box", parent);
        object.MakeTransform<RectTransform>().SetSize(size);
        return object;
    }
    void Tap(Vec2 pixel) {
        app->Get<Input>().Press(0, pixel);
        app.Step();
        app->Get<Input>().Release(0, pixel);
        app.Step();
    }
    void Press(Key key) {
        app->Get<Input>().PressKey(key);
        app.Step();
    }
    void Type(const std::string& text) {
        app->Get<Input>().Type(text);
        app.Step();
    }

    test_support::TestApplication app;
    SceneObject* canvas = nullptr;
    SceneObject* root = nullptr;
};

TEST_F(UiTest, WhatAMaskHidesIsNotTouched) {
    SceneObject& window = Add(*root, {100, 100});  // the middle of the screen
    window.Add<Mask>();
    SceneObject& row = Add(window, {100, 1000});
    row.Add<TouchArea>();
    app.Step();
    EXPECT_EQ(app->Get<TouchSystem>().FindUnder({50, 100}), row.Get<TouchArea>());
    EXPECT_EQ(app->Get<TouchSystem>().FindUnder({50, 20}), nullptr);
}

TEST_F(UiTest, ACanvasMatchesTheSideThatItIsTold) {
    auto& fitted = *canvas->Get<Canvas>();
    fitted.SetReferenceSize({50, 200});
    for (const auto& [match, unit] : {std::pair(0.f, 2.f), {1.f, 1.f}, {0.5f, std::sqrt(2.f)}, {-1.f, 1.f}}) {
        fitted.SetMatch(match);
        fitted.Fit();
        EXPECT_FLOAT_EQ(fitted.Scale(), unit) << match;
    }
}

struct TestClipboard : SystemPort {
    void SetClipboard(const std::string& text) override { content = text; }
    std::string Clipboard() override { return content; }
    std::string content;
};

class TextFieldTest : public UiTest {
protected:
    TextFieldTest() {
        SystemPort::SetCurrent(clipboard);
        field = &root->Add<TextField>();
        field->OnChanged(
            Delegate<void(const std::string&)>::Free([this](const std::string& t) { changes.push_back(t); }));
        field->OnSubmitted(
            Delegate<void(const std::string&)>::Free([this](const std::string& t) { submitted.push_back(t); }));
        app.Step();
    }
    ~TextFieldTest() override { SystemPort::SetCurrent(nullptr); }

    std::shared_ptr<TestClipboard> clipboard = std::make_shared<TestClipboard>();
    TextField* field = nullptr;
    std::vector<std::string> changes, submitted;
};

TEST_F(TextFieldTest, TakesWhatIsTypedWhileItHasTheKeyboard) {
    Type("lost");
    EXPECT_EQ(field->Text(), "");
    Tap({50, 100});
    EXPECT_TRUE(field->IsFocused());
    EXPECT_TRUE(app->Get<ScreenKeyboard>().IsOpen());
    Type("Zoë 👨‍👩‍👧");
    Press(Key::Backspace);
    EXPECT_EQ(field->Text(), "Zoë ");
    Press(Key::Home);
    Type("¡");
    Press(Key::Delete);
    EXPECT_EQ(field->Text(), "¡oë ");

    Press(Key::SelectAll);
    Press(Key::Cut);
    EXPECT_EQ(field->Text(), "");
    Press(Key::Paste);
    EXPECT_EQ(field->Text(), "¡oë ");
    Press(Key::Enter);
    EXPECT_THAT(submitted, ElementsAre("¡oë "));
    EXPECT_FALSE(field->IsFocused());
    EXPECT_FALSE(app->Get<ScreenKeyboard>().IsOpen());
    EXPECT_THAT(changes, ElementsAre("Zoë 👨‍👩‍👧", "Zoë ", "¡Zoë ", "¡oë ", "", "¡oë "));
}

TEST_F(TextFieldTest, KeepsItsRules) {
    field->SetLongest(4);
    field->Focus();
    Type("ab\n");
    Type("c👨‍👩‍👧d");  // the family counts eight
    EXPECT_EQ(field->Text(), "abc");
    field->SetKeyboard(ScreenKeyboard::Kind::Digits);
    field->SetText("");
    Type("1a2");
    EXPECT_EQ(field->Text(), "12");

    field->SetSecret(true);
    Press(Key::SelectAll);
    Press(Key::Copy);
    EXPECT_EQ(clipboard->content, "") << "a secret is for nobody";
    for (const TextRenderer* text : root->GetAllInTree<TextRenderer>(true))
        EXPECT_EQ(text->Text().find('1'), std::string::npos);

    Press(Key::Escape);
    EXPECT_FALSE(field->IsFocused());
    field->Focus();
    root->SetActive(false);
    EXPECT_FALSE(app->Get<ScreenKeyboard>().IsOpen());
}

TEST_F(UiTest, AnEditBoxLiesOverTheGame) {
    std::vector<std::string> events;
    auto box =
        EditBox::Create({.area = {0, 0.25f, 1, 0.25f}, .placeholder = "Say hello"},
                        {.ready = [&] { events.push_back("ready"); },
                         .changed = [&](const std::string& text) { events.push_back(text); },
                         .returned = [&] { events.push_back("return"); },
                         .keyboard =
                             [&](bool shown, float height) {
                                 events.push_back((shown ? "keys " : "no keys ") + std::to_string(int(height * 100)));
                             }});
    EXPECT_TRUE(events.empty()) << "it answers later";
    app.Step();
    app->Get<ScreenKeyboard>().SetHeight(80);
    box->Show(true);
    app.Step();
    Tap({50, 120});  // in the second quarter from the top
    Type("hi");
    Press(Key::Enter);
    box->Focus(false);
    EXPECT_THAT(events, ElementsAre("ready", "keys 40", "hi", "return", "no keys 0"));
    box = nullptr;
    app.Step();
    EXPECT_EQ(app->Scenes().FindObject("EditBox", true), nullptr);
}

}  // namespace
}  // namespace engine
