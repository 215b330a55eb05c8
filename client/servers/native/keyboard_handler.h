#pragma once

#include <string>

#include "client/servers/native/mobile_input.h"
#include "engine/base/ref.h"
#include "engine/math/rect.h"

namespace KestrowLib {

/// How the device's text box looks and acts. At first it can't be seen: the field itself shows the text.
struct MobileInputConfig {
    bool Multiline = false;
    engine::Color TextColor, BackgroundColor, PlaceholderColor;
    KestrowPlugin::ContentType ContentType{};
    KestrowPlugin::InputType InputType{};
    KestrowPlugin::KeyboardType KeyboardType{};
    engine::TextAnchor Align{};
    float FontSize = 0;
    std::string Placeholder;
    int CharacterLimit = 0;
    KestrowPlugin::ReturnKeyType ReturnKey{};
    bool IsWithDoneButton = false, IsWithClearButton = false;
};

struct KeyboardHandlerData {
    engine::Rect keyboardRect;  ///< in pixels, from the upper left corner of the screen
    engine::Delegate<void(const KestrowPlugin::KeyboardMessage&)> onSend = {};
    engine::Delegate<void()> onHide = {};
    /// The height in parts of the screen.
    engine::Delegate<void(bool shown, float height)> onShow = {};
    engine::Delegate<void()> onSubmit = {};
    engine::Delegate<void(const std::string& text)> onTextChanged = {};
    std::string originalMsg = {};  ///< while it is empty
    engine::Color originalColor = {};
    int characterLimit = 0;  ///< in UTF-16 units; 0 for none
};

/// Edits the text of one field with a text box of the device:
///   keyboard_.Init(Object().GetOrAdd<KestrowPlugin::MobileInputReceiver>());   // as it wakes
///   keyboard_.SetupKeyboard({.keyboardRect = …, .onTextChanged = …});          // as it starts
///   keyboard_.SetVisible(true);  keyboard_.SetFocus(true);                     // the player wants to write
///   keyboard_.Cleanup();                                                       // at its end
/// Until the device has made the box, a moment later, it can't be shown.
class KeyboardHandler : public virtual engine::Tracked {
public:
    MobileInputConfig KeyboardConfig;

    void Init(KestrowPlugin::MobileInputReceiver& receiver) { receiver_ = &receiver; }
    void SetupKeyboard(const KeyboardHandlerData& data);
    void SetVisible(bool visible);
    void SetFocus(bool focus);
    void UpdateKeyboardSize(const engine::Rect& rect);
    /// The one that is told hears nothing of it.
    void SetText(const std::string& text);
    void ResetConfig();
    void Cleanup();

    bool IsReady() const { return isReady_; }
    bool IsKeyboardVisible() const { return isKeyboardVisible_; }

private:
    using Message = KestrowPlugin::KeyboardMessage;

    void CreateNativeEdit(const engine::Rect& rect);
    void InjectSize(Message& message, const engine::Rect& rect) const;
    void Send(const Message& message) const;
    void OnSend(const Message& reply);
    void UpdateVisibility(bool visible);
    int Id() const { return receiver_ ? receiver_->Id : -1; }

    engine::Ref<KestrowPlugin::MobileInputReceiver> receiver_;
    engine::Delegate<void()> onSubmit_;
    engine::Delegate<void(const std::string&)> onTextChanged_;
    bool isReady_ = false;
    bool isKeyboardVisible_ = false;
    bool keyboardVisibleNextTick_ = false;
    bool canProcessInput_ = false;
};

}  // namespace KestrowLib
