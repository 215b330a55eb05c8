/*
 * Answers within the program the calls that go to native code on a phone. A few questions get
 * their value at once; text box messages come as JSON and create, change or remove an
 * engine::EditBox kept in boxes_ under its ID. What a box reports goes the other way, as JSON that
 * a scheduled task hands to KWPlugin::OnDataReceive. A box has to be created before other messages
 * for its ID have an effect.
 */
#include "client/servers/native/desk_plugin.h"

#include "client/servers/native/kw_plugin.h"
#include "client/servers/native/mobile_input.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"
#include "engine/ports/edit_box.h"
#include "engine/ports/system_port.h"

namespace KestrowPlugin {
namespace {

using engine::Value;

engine::Color ColorOf(float r, float g, float b, float a) { return {r, g, b, a}; }

engine::Rect AreaOf(const KeyboardMessage& message) { return {message.X, message.Y, message.Width, message.Height}; }

}  // namespace

// What it doesn't know gets an empty Value and no error. "GetPendingPush", for one, has no branch
// here, so KWPlugin::GetPendingPush() turns the empty answer into an empty string.
Value DeskPlugin::Call(std::string_view javaClass, std::string_view method, const engine::ValueList& arguments) {
    if (javaClass == Wrapper) {
        if (method == "GetDeviceLocale") return engine::Culture::Current().Name();
        if (method == "GetNativeVersion") return KestrowLib::ProjectSettings::GetBundleVersion();
        if (method == "CheckPlayServices") return false;
        if (method == "KeepScreenAlwaysOn") engine::SystemPort::Current().KeepScreenOn();
    } else if (javaClass == "com.kestrow.kwplugin.mobileinput.Plugin") {
        if (method == "destroy") boxes_.clear();
        // Stays null unless there are exactly two arguments and the second is a string; "execute"
        // then does nothing.
        const auto* json = arguments.size() == 2 ? arguments[1].If<std::string>() : nullptr;
        if (method == "execute" && json) Execute(int(arguments[0].ToInt64()), *json);
    }
    return {};
}

void DeskPlugin::Execute(int id, const std::string& json) {
    using Type = MobileInputMessageType;
    const auto table = Kestrow::SDK::Extensions::JSONExtensions::FromJSONString(json);
    const auto message = KeyboardMessage::CreateOrNull<KeyboardMessage>(table.value_or(engine::Table()), true);
    // The new box is filed under the Id inside the message, while the other kinds look it up by
    // the argument id. Both have to be the same number, or later messages miss the box.
    if (message.Msg == Type::CREATE_EDIT) return CreateEdit(message);
    if (message.Msg == Type::REMOVE_EDIT) return void(boxes_.erase(id));
    const auto found = boxes_.find(id);
    // Messages for a box that was never made, or is already removed, are dropped.
    if (found == boxes_.end()) return;
    engine::EditBox& box = *found->second;
    if (message.Msg == Type::SET_FOCUS) box.Focus(message.IsFocused);
    if (message.Msg == Type::SET_VISIBLE) box.Show(message.IsVisible);
    if (message.Msg == Type::SET_RECT) box.Move(AreaOf(message));
    if (message.Msg == Type::SET_TEXT) {
        // The changed handler in CreateEdit() reads this flag, so it has to be up for the whole of
        // SetText(): a change reported during that call is not sent back to the game.
        isToldText_ = true;
        box.SetText(message.TextOrEmpty());
        isToldText_ = false;
    }
}

void DeskPlugin::CreateEdit(const KeyboardMessage& asked) {
    const int id = asked.Id;
    // Holds the ID by value and needs no plug-in, as Reply() is static. Only the changed handler
    // captures this, to read isToldText_.
    const auto reply = [id](MobileInputMessageType kind, const auto& fill) {
        KeyboardMessage message;
        message.Id = id;
        message.Msg = kind;
        fill(message);
        Reply(std::move(message));
    };
    const auto tell = [reply](MobileInputMessageType kind) { reply(kind, [](KeyboardMessage&) {}); };
    // Placeholder is a Value; when it holds no string, the box gets an empty one.
    const auto* placeholder = asked.Placeholder.If<std::string>();
    const engine::EditBox::Options options{
        .area = AreaOf(asked),
        .placeholder = placeholder ? *placeholder : "",
        .text = ColorOf(asked.TextColorR, asked.TextColorG, asked.TextColorB, asked.TextColorA),
        .background = ColorOf(asked.BackColorR, asked.BackColorG, asked.BackColorB, asked.BackColorA),
        .fontSize = asked.FontSize,
        .longest = asked.CharacterLimit,
        .hasLines = asked.Multiline,
        .isSecret = asked.ContentType == ContentType::Password,
        .keyboard = asked.KeyboardType == KeyboardType::NumberPad      ? engine::ScreenKeyboard::Kind::Digits
                    : asked.KeyboardType == KeyboardType::EmailAddress ? engine::ScreenKeyboard::Kind::Email
                                                                       : engine::ScreenKeyboard::Kind::Text};
    // A second CREATE_EDIT with the same ID puts a new box in the place of the old one.
    boxes_[id] = engine::EditBox::Create(
        options, {.ready = [tell] { tell(MobileInputMessageType::READY); },
                  .changed =
                      [this, reply](const std::string& text) {
                          if (!isToldText_)
                              reply(MobileInputMessageType::TEXT_CHANGE,
                                    [&](KeyboardMessage& message) { message.Text = text; });
                      },
                  .returned = [tell] { tell(MobileInputMessageType::RETURN_PRESSED); },
                  .focused =
                      [tell](bool focused) {
                          tell(focused ? MobileInputMessageType::ON_FOCUS : MobileInputMessageType::ON_UNFOCUS);
                      },
                  .keyboard =
                      [reply](bool shown, float height) {
                          reply(MobileInputMessageType::KEYBOARD_ACTION, [=](KeyboardMessage& message) {
                              message.Show = shown;
                              message.Height = height;
                          });
                      }});
}

// Packs twice: the box's message becomes a JSON string, which is then the Data of an outer
// message. KWPlugin reads the outer one and picks the receiver by its Name, without having to
// understand Data.
void DeskPlugin::Reply(KeyboardMessage reply) {
    using Kestrow::SDK::Extensions::JSONExtensions::ToJSONString;
    NativeMessage message;
    message.Name = "mobileinput";
    message.Data = ToJSONString(reply.ToHash(true, true)).value_or("{}");
    const std::string json = ToJSONString(message.ToHash(true)).value_or("{}");
    // The task runs after Reply() has returned, so it takes its own copy of the text.
    engine::TaskScheduler::Current().Call(0, [json] {
        const engine::SceneObject* const object =
            engine::Application::Current().Scenes().FindObject(NativePort::Receiver);
        // The object is looked up only now; if it has gone in the meantime, the reply is lost
        // silently.
        if (auto* const plugin = object ? object->Get<KWPlugin>() : nullptr) plugin->OnDataReceive(json);
    });
}

}  // namespace KestrowPlugin
