#pragma once

#include <string>

#include "client/base/core/events/app_events.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/servers/native/keyboard_handler.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// How screens drive a text field, whatever it looks like.
class ITextField {
public:
    using OnKeyboardShow = engine::Delegate<void(bool shown, float height)>;
    using OnSubmit = engine::Delegate<void(ITextField&)>;

    virtual ~ITextField() = default;
    virtual std::string GetText() const = 0;
    virtual void SetText(const std::string& text) = 0;
    /// Only that of the device's text box, which tells it back when it is written on.
    virtual void SetTextNative(const std::string& text) = 0;
    /// Forgets what was written: the hint is seen again.
    virtual void SetPlaceholderText() = 0;
    virtual void Clear() = 0;
    virtual void Submit() = 0;
    virtual void ShowKeyboard() = 0;
    virtual void HideKeyboard() = 0;
    virtual bool IsKeyboardVisible() const = 0;
    /// It has been asked to come or to go, and hasn't yet.
    virtual bool IsKeyboardChangingVisibility() const = 0;
    // Each takes the place of the former listener.
    virtual void RegisterOnKeyboardShowDelegate(OnKeyboardShow listener) = 0;
    virtual void RegisterOnSubmitDelegate(OnSubmit listener) = 0;
};

/// What the text fields have in common: a tap brings the keyboard, what is typed shows with a blinking caret behind it.
/// The caret is drawn only; no text ever holds it. While nothing is written and nobody writes, a hint says what to.
class InputField : public Widget, public ITextField {
public:
    static void Describe(engine::ClassBuilder<InputField>& type);

    std::string GetText() const override { return text_; }
    void SetText(const std::string& text) override;
    void SetTextNative(const std::string& text) override { keyboard_.SetText(text); }
    void SetPlaceholderText() override { SetText(""); }
    void Clear() override;
    void Submit() override;
    /// As soon as the device can.
    void ShowKeyboard() override;
    void HideKeyboard() override;
    bool IsKeyboardVisible() const override { return keyboard_.IsKeyboardVisible(); }
    bool IsKeyboardChangingVisibility() const override { return isChangingVisibility_; }
    void RegisterOnKeyboardShowDelegate(OnKeyboardShow listener) override { onKeyboardShow_ = std::move(listener); }
    void RegisterOnSubmitDelegate(OnSubmit listener) override { onSubmit_ = std::move(listener); }

    void SetDisabled(bool disabled) { disabled_ = disabled; }
    /// Of what is written; the hint keeps its own.
    virtual void SetTextColor(const engine::Color& color) = 0;
    bool ContainsPoint(engine::Vec2 point) const override { return !disabled_ && Widget::ContainsPoint(point); }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnActiveChanged(bool enabled) override;
    void OnTransformChanged() override;
    void OnDie() override;
    void OnTouchEnded(const UITypes::InputData& data) override;

    /// Draws the text, and the caret behind it; both are empty where the hint belongs.
    virtual void ShowText(const std::string& text, const std::string& caret) = 0;
    virtual int CharacterLimit() const = 0;
    virtual void SoundOnTap() {}
    virtual void OnSubmitted() { onSubmit_(*this); }

    engine::TextRenderer& TextMesh() const;
    void Refresh();

private:
    void OnTyped(const std::string& text);
    void OnAnswer(const KestrowPlugin::KeyboardMessage& answer);
    void OnShow(bool shown, float height);
    void OnHide();
    void CloseBeside();
    engine::Rect ScreenArea() const;

    engine::Ref<engine::TextRenderer> label_;
    bool disabled_ = false;
    bool closesBeside_ = true;  ///< at a touch beside it; a chat has buttons there and closes the keyboard itself
    OnKeyboardShow onKeyboardShow_;
    OnSubmit onSubmit_;
    KeyboardHandler keyboard_;
    std::string text_;
    bool selected_ = false;  // the caret blinks
    double selectedSince_ = 0;
    bool isChangingVisibility_ = false;
    double changingSince_ = 0;
    bool wantsKeyboard_ = false;  ///< before the device's text box was there
};

/// The older field: shows what its template says while it is empty, and may hide what is typed. Of a text beyond its
/// limit it shows one end.
class TextField : public InputField {
public:
    static void Describe(engine::ClassBuilder<TextField>& type);

    void SetTextColor(const engine::Color& color) override;
    void RequestFocus() { ShowKeyboard(); }

protected:
    void OnAwake() override;
    void ShowText(const std::string& text, const std::string& caret) override;
    int CharacterLimit() const override { return maxChars_; }
    void SoundOnTap() override { IShouter::Current().Shout(CommonShouterKeys::ButtonClick); }

private:
    std::string Shorten(const std::string& text) const;

    engine::Color labelColor_ = engine::Color::White(), originalColor_;
    bool secure_ = false;       // "***"
    bool endEllipsis_ = false;  // what is too long loses its end, not its beginning
    int maxChars_ = 0;
    std::string originalMsg_;
};

namespace RichTextWidgets {

/// The newer field, as in the chat. Its placeholder lies in the string tables; the end that is being typed stays in
/// sight; no text is longer than its limit. What was submitted is gone from it, unless a button is what sends it.
class TextField : public InputField {
public:
    static void Describe(engine::ClassBuilder<TextField>& type);

    void SetText(const std::string& text) override;
    void SetTextColor(const engine::Color& color) override;
    bool IsPlaceHolding() const { return shown_.empty(); }

protected:
    void OnAwake() override;
    void OnPauseChanged(bool paused) override;
    void ShowText(const std::string& text, const std::string& caret) override;
    int CharacterLimit() const override { return maxChars_; }
    void OnSubmitted() override;

private:
    void ShowPlaceholder();
    /// What has none loses its beginning.
    bool HasRoom() const;

    std::string placeholderFont_, defaultFont_;  // roles of the font library; empty: the text's own
    std::string placeholderLocaleKey_, placeholderMessage_;
    int maxChars_ = 0;
    float visibleWidth_ = 0;  // 0: as wide as it gets
    bool clearsOnSubmit_ = true;
    std::string shown_;  ///< none: the placeholder
    engine::Color textColor_;
};

}  // namespace RichTextWidgets
}  // namespace KestrowLib
