/*
 * Runs a text box of the device for one field by sending messages through the receiver and acting
 * on its replies. SetupKeyboard() takes over the caller's delegates and asks for the box; the
 * READY reply then sets isReady_, and until that SetVisible() and SetFocus() send nothing. Typing,
 * the return key and changes of focus come back through OnSend(). Cleanup() removes the box and
 * lets go of the receiver's delegates. Init() has to come before all this, as without a receiver
 * no message leaves.
 */
#include "client/servers/native/keyboard_handler.h"

#include "client/base/core/jobs/task_runner.h"
#include "client/servers/native/native_logger.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {

using KestrowPlugin::NativeLogger;
using Type = KestrowPlugin::MobileInputMessageType;

void KeyboardHandler::SetupKeyboard(const KeyboardHandlerData& data) {
    NativeLogger::MobileInput().Info()("ID: {0} - Setup keyboard", Id());
    if (!receiver_) return;
    onSubmit_ = data.onSubmit;
    onTextChanged_ = data.onTextChanged;
    // These four fields are overwritten at each setup, so a Multiline set by the caller is lost.
    // Font size, alignment, keyboard type and the other colours stay as they are, and have to be
    // set before this call to reach the box.
    KeyboardConfig.Multiline = false;
    KeyboardConfig.Placeholder = data.originalMsg;
    KeyboardConfig.PlaceholderColor = data.originalColor;
    KeyboardConfig.CharacterLimit = data.characterLimit;
    receiver_->OnHide = data.onHide;
    receiver_->OnShow = data.onShow;
    // The handler's own state changes first, so a caller told of READY already finds IsReady()
    // true.
    receiver_->OnSend = {*this, [this, onSend = data.onSend](const Message& reply) {
                             OnSend(reply);
                             onSend(reply);
                         }};
    // Comes last, since it reads KeyboardConfig and replies need the delegates in place.
    CreateNativeEdit(data.keyboardRect);
}

void KeyboardHandler::CreateNativeEdit(const engine::Rect& rect) {
    NativeLogger::MobileInput().Info()("ID: {0} - Create native keyboard", Id());
    const MobileInputConfig& config = KeyboardConfig;
    Message message;
    message.Msg = Type::CREATE_EDIT;
    InjectSize(message, rect);
    message.CharacterLimit = config.CharacterLimit;
    const auto setColor = [](const engine::Color& color, float& r, float& g, float& b, float& a) {
        r = color.r, g = color.g, b = color.b, a = color.a;
    };
    setColor(config.TextColor, message.TextColorR, message.TextColorG, message.TextColorB, message.TextColorA);
    setColor(config.BackgroundColor, message.BackColorR, message.BackColorG, message.BackColorB, message.BackColorA);
    setColor(config.PlaceholderColor, message.PlaceholderColorR, message.PlaceholderColorG, message.PlaceholderColorB,
             message.PlaceholderColorA);
    message.FontSize = config.FontSize;
    message.ContentType = config.ContentType;
    message.Align = config.Align;
    message.WithDoneButton = config.IsWithDoneButton;
    message.WithClearButton = config.IsWithClearButton;
    message.Placeholder = config.Placeholder;
    message.Multiline = config.Multiline;
    message.InputType = config.InputType;
    message.KeyboardType = config.KeyboardType;
    message.ReturnKey = config.ReturnKey;
    Send(message);
}

// Turns pixels into parts of the screen as it is now. On a screen of 1080 by 2400, a field at 54,
// 1200 with a size of 972 by 120 becomes 0.05, 0.5, 0.9 and 0.05.
void KeyboardHandler::InjectSize(Message& message, const engine::Rect& rect) const {
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    const float width = float(screen.Width()), height = float(screen.Height());
    message.X = rect.x / width;
    message.Y = rect.y / height;
    message.Width = rect.width / width;
    message.Height = rect.height / height;
    NativeLogger::MobileInput().Info()("ID: {0} - Inject keyboard size {1} {2} {3} {4}", Id(), message.X, message.Y,
                                       message.Width, message.Height);
}

void KeyboardHandler::Send(const Message& message) const {
    if (receiver_) receiver_->Execute(message);
}

void KeyboardHandler::UpdateKeyboardSize(const engine::Rect& rect) {
    Message message;
    message.Msg = Type::SET_RECT;
    InjectSize(message, rect);
    Send(message);
}

void KeyboardHandler::SetText(const std::string& text) {
    Message message;
    message.Msg = Type::SET_TEXT;
    message.Text = text;
    Send(message);
}

void KeyboardHandler::SetFocus(bool focus) {
    NativeLogger::MobileInput().Info()("ID: {0} - Set focus: {1}", Id(), focus);
    // The wish isn't remembered: whoever asks before READY has to ask again afterwards.
    if (!isReady_) return;
    // Decides whether the text of a later TEXT_END_EDIT is still passed on.
    canProcessInput_ = focus;
    Message message;
    message.Msg = Type::SET_FOCUS;
    message.IsFocused = focus;
    Send(message);
}

void KeyboardHandler::SetVisible(bool visible) {
    NativeLogger::MobileInput().Info()("ID: {0} - Set visible: {1} - (ready? {2})", Id(), visible, isReady_);
    if (!isReady_) return;
    Message message;
    message.Msg = Type::SET_VISIBLE;
    message.IsVisible = visible;
    Send(message);
}

// Changes only the configuration. A box that already exists keeps its looks until the next
// CREATE_EDIT.
void KeyboardHandler::ResetConfig() {
    KeyboardConfig.Multiline = false;
    KeyboardConfig.IsWithDoneButton = KeyboardConfig.IsWithClearButton = true;
}

void KeyboardHandler::Cleanup() {
    // Has to come while isReady_ is still true, or SetVisible() would return without sending.
    SetVisible(false);
    Message message;
    message.Msg = Type::REMOVE_EDIT;
    Send(message);
    isReady_ = false;
    if (!receiver_) return;
    receiver_->OnSend = {};
    receiver_->OnShow = {};
    receiver_->OnHide = {};
}

// What the box tells

void KeyboardHandler::OnSend(const Message& reply) {
    NativeLogger::MobileInput().Info()("ID: {0} - OnSend: {1}", Id(), reply.Msg);
    switch (reply.Msg) {
        case Type::ON_FOCUS:
            return UpdateVisibility(true);
        case Type::ON_UNFOCUS:
            return UpdateVisibility(false);
        case Type::TEXT_CHANGE:
            return onTextChanged_(reply.TextOrEmpty());
        case Type::TEXT_END_EDIT:
            // The final text is passed on once at most, and only if SetFocus(true) came before.
            // RETURN_PRESSED clears the flag, so an end of editing that follows a submit doesn't
            // report the text again.
            if (std::exchange(canProcessInput_, false)) onTextChanged_(reply.TextOrEmpty());
            return;
        case Type::RETURN_PRESSED:
            canProcessInput_ = false;
            return onSubmit_();
        case Type::READY:
            isReady_ = true;
            // Works only because isReady_ was set just before. A new box thus starts without focus
            // and with canProcessInput_ false.
            SetFocus(false);
            return NativeLogger::MobileInput().Info()("ID: {0} - Keyboard ready: {1}", Id(), isReady_);
        default:
            return;
    }
}

void KeyboardHandler::UpdateVisibility(bool visible) {
    // The queued task reads this field when it runs, not the value from when it was queued. If the
    // focus is lost and regained before then, both tasks find true and isKeyboardVisible_ never
    // turns false.
    keyboardVisibleNextTick_ = visible;
    TaskRunner::QueueOnMainThread({*this, [this] {
                                       NativeLogger::MobileInput().Info()("ID {0} - Update visible state: {1}", Id(),
                                                                          keyboardVisibleNextTick_);
                                       isKeyboardVisible_ = keyboardVisibleNextTick_;
                                   }});
}

}  // namespace KestrowLib
