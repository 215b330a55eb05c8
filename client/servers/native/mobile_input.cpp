/*
 * Carries messages between the text boxes of the device and the receivers on the game's text
 * fields. Outward, a receiver's Execute stamps its number on the message and sends it as JSON to
 * the Java plug-in. Inward, OnData looks the receiver up by that number and calls its delegates.
 * Numbers and receivers sit in one table got from the current application, which Created fills and
 * Destroyed clears again. A message whose handling threw is kept and handled again when the game
 * resumes.
 */
#include "client/servers/native/mobile_input.h"

#include <map>

#include "client/base/core/extensions/misc_ext.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/native/native_logger.h"
#include "client/servers/native/native_port.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"

namespace KestrowPlugin {
namespace {

// Sorted by number, and numbers only grow, so the last entry is the receiver that registered
// latest. OnData relies on that order.
struct Receivers {
    std::map<int, engine::Ref<MobileInputReceiver>> byId;
    // Not lowered when a receiver goes, so a late message for a destroyed one can't reach a newer
    // one under the same number.
    int next = 0;

    static Receivers& Current() { return engine::Application::Current().Get<Receivers>(); }
};

// The name fills the {0} of NativePort::Plugin, which gives a class name ending in
// ".mobileinput.Plugin". The name must stay equal to what MobileInput::Name answers if calls and
// answers are to meet.
engine::Value CallPlugin(const char* method, const engine::ValueList& arguments = {}) {
    const std::string javaClass = KestrowLib::Extensions::MiscExt::Fmt(NativePort::Plugin, "mobileinput");
    return NativePort::Current().Call(javaClass, method, arguments);
}

}  // namespace

// The pointer only picks the overload and isn't read. The numbers follow the order of the enum in
// the header: CREATE_EDIT stands third there, hence 2. A value put in the middle of the enum
// shifts all that come after it here.
std::vector<engine::EnumValue> EnumNames(MobileInputMessageType*) {
    return {{"KEYBOARD_PREPARE", 0},  {"KEYBOARD_ACTION", 1}, {"CREATE_EDIT", 2},  {"REMOVE_EDIT", 3},
            {"SET_TEXT", 4},          {"SET_RECT", 5},        {"SET_FOCUS", 6},    {"ON_FOCUS", 7},
            {"ON_UNFOCUS", 8},        {"SET_VISIBLE", 9},     {"TEXT_CHANGE", 10}, {"TEXT_END_EDIT", 11},
            {"ANDROID_KEY_DOWN", 12}, {"RETURN_PRESSED", 13}, {"READY", 14},       {"KEYBOARD_UNKOWN", 15}};
}
std::vector<engine::EnumValue> EnumNames(ReturnKeyType*) {
    return {{"Default", 0}, {"Next", 1}, {"Done", 2}, {"Search", 3}, {"Send", 4}};
}
std::vector<engine::EnumValue> EnumNames(ContentType*) { return {{"Standard", 0}, {"Password", 1}}; }
std::vector<engine::EnumValue> EnumNames(InputType*) { return {{"Standard", 0}, {"AutoCorrect", 1}, {"Password", 2}}; }
std::vector<engine::EnumValue> EnumNames(KeyboardType*) {
    return {{"Default", 0}, {"EmailAddress", 1}, {"NumberPad", 2}};
}

// The keys of the JSON in both directions. Some differ from their member, as ReturnKey, which
// travels as "return_key_type", so renaming a member must not change its key.
void KeyboardMessage::Describe(ClassBuilder<KeyboardMessage>& type) {
    using Self = KeyboardMessage;
    type.Field("id", &Self::Id)
        .Field("msg", &Self::Msg)
        .Field("key", &Self::Key)
        .Field("text", &Self::Text)
        .Field("show", &Self::Show)
        .Field("is_focus", &Self::IsFocused)
        .Field("is_visible", &Self::IsVisible)
        .Field("multiline", &Self::Multiline)
        .Field("with_done_button", &Self::WithDoneButton)
        .Field("with_clear_button", &Self::WithClearButton)
        .Field("width", &Self::Width)
        .Field("height", &Self::Height)
        .Field("x", &Self::X)
        .Field("y", &Self::Y)
        .Field("character_limit", &Self::CharacterLimit)
        .Field("text_color_r", &Self::TextColorR)
        .Field("text_color_g", &Self::TextColorG)
        .Field("text_color_b", &Self::TextColorB)
        .Field("text_color_a", &Self::TextColorA)
        .Field("back_color_r", &Self::BackColorR)
        .Field("back_color_g", &Self::BackColorG)
        .Field("back_color_b", &Self::BackColorB)
        .Field("back_color_a", &Self::BackColorA)
        .Field("font_size", &Self::FontSize)
        .Field("align", &Self::Align)
        .Field("placeholder", &Self::Placeholder)
        .Field("placeholder_color_r", &Self::PlaceholderColorR)
        .Field("placeholder_color_g", &Self::PlaceholderColorG)
        .Field("placeholder_color_b", &Self::PlaceholderColorB)
        .Field("placeholder_color_a", &Self::PlaceholderColorA)
        .Field("content_type", &Self::ContentType)
        .Field("input_type", &Self::InputType)
        .Field("keyboard_type", &Self::KeyboardType)
        .Field("return_key_type", &Self::ReturnKey);
}

// Text may hold nothing at all; whatever isn't a string counts as empty, so Execute can ask for a
// length without checking first.
std::string KeyboardMessage::TextOrEmpty() const {
    const auto* text = Text.If<std::string>();
    return text ? *text : std::string();
}

// The receiver

void MobileInputReceiver::Created() {
    Id = MobileInput::Register(*this);
    NativeLogger::MobileInput().Info()("Mobile input - Registering idx: {0}", Id);
}

void MobileInputReceiver::Destroyed() {
    MobileInput::RemoveReceiver(Id);
    NativeLogger::MobileInput().Info()("Mobile input - Unregistering idx: {0}", Id);
}

void MobileInputReceiver::Execute(const KeyboardMessage& message) const { MobileInput::Execute(Id, message); }

// The first receiver gets 0, the next 1: the number is used as the key, then answered, and only
// then raised.
int MobileInput::Register(MobileInputReceiver& receiver) {
    KWPlugin::Instance();  // from now on there will be answers
    Receivers& receivers = Receivers::Current();
    receivers.byId[receivers.next] = &receiver;
    return receivers.next++;
}

void MobileInput::RemoveReceiver(int id) { Receivers::Current().byId.erase(id); }

// The pointer is borrowed from the table's Ref; look it up anew for each message instead of
// keeping it.
MobileInputReceiver* MobileInput::GetReceiver(int id) {
    const auto& byId = Receivers::Current().byId;
    const auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second.Get();
}

// The road

void MobileInput::Awake() { CallPlugin("init"); }
void MobileInput::Destroy() { CallPlugin("destroy"); }

// The message is taken by value, so the number goes into a copy and replaces whatever Id the
// caller had set.
void MobileInput::Execute(int id, KeyboardMessage message) {
    message.Id = id;
    // Only the length is logged, since the text is what a player typed.
    NativeLogger::MobileInput().Info()("Sending native message to keyboard: {0}, a text of {1} bytes", message.Msg,
                                       message.TextOrEmpty().size());
    const auto json = Kestrow::SDK::Extensions::JSONExtensions::ToJSONString(message.ToHash(true, true));
    // The number goes along twice, as an argument and as "id" within the JSON. Without JSON
    // nothing is sent.
    if (json) CallPlugin("execute", {id, *json});
}

void MobileInput::OnData(const KeyboardMessage& message) {
    // Held until the handling is through. A throw skips the reset at the end, and so leaves the
    // message for OnPause.
    data_ = message;
    try {
        MobileInputReceiver* receiver = GetReceiver(message.Id);
        const auto& byId = Receivers::Current().byId;
        // The keyboard is everybody's; a text is only for the field that it was typed into.
        if (!receiver && message.Msg == MobileInputMessageType::KEYBOARD_ACTION && !byId.empty()) {
            // With receivers 0 and 2 left, a keyboard message for 1 goes to 2, the latest.
            NativeLogger::MobileInput().Warning()("Cannot get receiver with id: {0}. Will try to get last.",
                                                  message.Id);
            receiver = byId.rbegin()->second.Get();
        }
        if (!receiver) NativeLogger::MobileInput().Error()("Error. No MobileInputReceiver available");
        NativeLogger::MobileInput().Info()(
            "MobileInput processing input: [{0}] show: {1}, vis: {2}, focus: {3}, receiver?: {4}", message.Msg,
            message.Show, message.IsVisible, message.IsFocused, receiver == nullptr);
        // A keyboard message becomes OnShow with the height, a KEYBOARD_PREPARE goes to no
        // delegate, and the other kinds reach OnSend whole.
        if (receiver && message.Msg == MobileInputMessageType::KEYBOARD_ACTION)
            receiver->OnShow(bool(message.Show), float(message.Height));
        else if (receiver && message.Msg != MobileInputMessageType::KEYBOARD_PREPARE)
            receiver->OnSend(message);
        data_.reset();
    } catch (...) {
        NativeLogger::MobileInput().Fatal(std::current_exception())("{0} plugin OnData exception", "MobileInput");
    }
}

void MobileInput::OnError(const NativeError& error) {
    error_ = error;
    NativeLogger::MobileInput().Info()("Error processing input: [{0}] {1}", error.Code, error.Message);
    error_.reset();
}

/// What failed before the pause is tried again after it.
void MobileInput::OnPause(bool paused) {
    if (paused) return;
    // Handed over as a copy: OnData assigns and resets data_, so a reference into it would not
    // outlast the call. The same goes for error_.
    if (const auto data = data_) return OnData(*data);
    if (const auto error = error_) OnError(*error);
}

void MobileInput::OnFocus(bool focused) {
    if (focused) return;
    // Walks a copy of the table, because an OnHide handler may destroy a receiver, and
    // RemoveReceiver would then erase from the map under the loop.
    const auto receivers = Receivers::Current().byId;
    for (const auto& [id, receiver] : receivers)
        if (receiver) receiver->OnHide();
}

void MobileInputReceiver::Describe(engine::ClassBuilder<MobileInputReceiver>& type) { type.Base<Component>(); }

void MobileInput::Describe(engine::ClassBuilder<MobileInput>& type) { type.Implements<INativePlugin>(); }

}  // namespace KestrowPlugin
