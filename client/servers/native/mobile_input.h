#pragma once

#include <string>

#include "client/servers/native/native_plugin.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/component.h"

// Text boxes of the device, which lie over the text fields of the game. The game steers them with messages, and hears
// of them with messages.

namespace KestrowPlugin {

enum class MobileInputMessageType {
    KEYBOARD_PREPARE,
    KEYBOARD_ACTION,
    CREATE_EDIT,
    REMOVE_EDIT,
    SET_TEXT,
    SET_RECT,
    SET_FOCUS,
    ON_FOCUS,
    ON_UNFOCUS,
    SET_VISIBLE,
    TEXT_CHANGE,
    TEXT_END_EDIT,
    ANDROID_KEY_DOWN,
    RETURN_PRESSED,
    READY,
    KEYBOARD_UNKOWN
};
std::vector<engine::EnumValue> EnumNames(MobileInputMessageType*);

enum class ReturnKeyType { Default, Next, Done, Search, Send };
std::vector<engine::EnumValue> EnumNames(ReturnKeyType*);
enum class ContentType { Standard, Password };
std::vector<engine::EnumValue> EnumNames(ContentType*);
enum class InputType { Standard, AutoCorrect, Password };
std::vector<engine::EnumValue> EnumNames(InputType*);
enum class KeyboardType { Default, EmailAddress, NumberPad };
std::vector<engine::EnumValue> EnumNames(KeyboardType*);

/// One for all directions: what a kind of message doesn't need keeps its default. All of it is sent.
struct KeyboardMessage : Record<KeyboardMessage> {
    std::int32_t Id = -1;  ///< of the receiver
    MobileInputMessageType Msg = MobileInputMessageType::KEYBOARD_UNKOWN;
    engine::Value Key, Text;  ///< nothing, or a text
    bool Show = true;
    bool IsFocused = true;
    bool IsVisible = true;
    bool Multiline = false;
    bool WithDoneButton = true;
    bool WithClearButton = true;
    // Parts of the screen, from its upper left corner. The keyboard's own height, too.
    float Width = 0, Height = 0, X = 0, Y = 0;
    std::int32_t CharacterLimit = 0;
    float TextColorR = 0, TextColorG = 0, TextColorB = 0, TextColorA = 0;
    float BackColorR = 0, BackColorG = 0, BackColorB = 0, BackColorA = 0;
    float FontSize = 0;
    engine::TextAnchor Align = engine::TextAnchor::MiddleCenter;
    engine::Value Placeholder;
    float PlaceholderColorR = 0, PlaceholderColorG = 0, PlaceholderColorB = 0, PlaceholderColorA = 0;
    KestrowPlugin::ContentType ContentType{};
    KestrowPlugin::InputType InputType{};
    KestrowPlugin::KeyboardType KeyboardType{};
    ReturnKeyType ReturnKey = ReturnKeyType::Default;

    static void Describe(ClassBuilder<KeyboardMessage>& type);

    std::string TextOrEmpty() const;
};

/// On the object of a text field: what its box tells comes here.
class MobileInputReceiver : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<MobileInputReceiver>& type);

    int Id = -1;
    engine::Delegate<void(const KeyboardMessage&)> OnSend;
    engine::Delegate<void(bool shown, float height)> OnShow;
    engine::Delegate<void()> OnHide;

    void Execute(const KeyboardMessage& message) const;

protected:
    void Created() override;
    void Destroyed() override;
};

/// The road between boxes and receivers.
class MobileInput : public BasePlugin<KeyboardMessage> {
public:
    static void Describe(engine::ClassBuilder<MobileInput>& type);

    /// Answers a number that no other receiver ever has.
    static int Register(MobileInputReceiver& receiver);
    static void RemoveReceiver(int id);
    /// None when it is gone.
    static MobileInputReceiver* GetReceiver(int id);
    static void Execute(int id, KeyboardMessage message);

    std::string Name() const override { return "mobileinput"; }
    void Awake() override;
    void Destroy() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;
    using BasePlugin::OnData;
    void OnData(const KeyboardMessage& message) override;
    void OnError(const NativeError& error) override;
};

}  // namespace KestrowPlugin
