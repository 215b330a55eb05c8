#pragma once

#include <string>

#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/texts/counting_number.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/event_call.h"

namespace KestrowLib {

/// Whatever shows a text on the older screens.
class IText {
public:
    virtual ~IText() = default;
    virtual std::string GetText() const = 0;
    virtual void SetText(const std::string& text) = 0;
    virtual void SetMaxChars(int limit) = 0;
};

namespace RichTextWidgets {

/// A text that is also a widget: it has a size for the input and the layouts. Shown by the TextRenderer beside it.
class RichTextWidget : public Widget {
public:
    static void Describe(engine::ClassBuilder<RichTextWidget>& type);

    virtual std::string GetText() const { return TextMesh().Text(); }
    virtual void SetText(const std::string& text) { TextMesh().SetText(text); }
    /// In UTF-16 units; 0 is no limit.
    virtual void SetMaxChars(int limit) { maxChars_ = limit; }

    /// At most as long as the limit, an odd one less 1; never splits a visible character.
    std::string TruncateTextCharacters(const std::string& longText, bool ellipsis) const;
    bool IsTooLong(const std::string& text) const;

    float FontSize() const { return TextMesh().Style().size; }
    engine::Color FontColor() const { return TextMesh().Color(); }
    void SetFontColor(const engine::Color& color) { TextMesh().SetColor(color); }
    float RenderedTextWidth() const { return TextMesh().PreferredSize().x; }
    void CenterAlign() { Align(1); }
    void LeftAlign() { Align(0); }
    void RightAlign() { Align(2); }

    /// In the world; of no size, at its place, without a text.
    engine::Bounds GetBounds() const override;

    engine::TextRenderer& TextMesh() const { return Object().GetOrAdd<engine::TextRenderer>(); }

private:
    void Align(int side);

    int maxChars_ = 0;
};

/// A label that screens find by its name. What is too long ends in "...".
class Text : public RichTextWidget, public IText {
public:
    static void Describe(engine::ClassBuilder<Text>& type);

    std::string GetText() const override { return RichTextWidget::GetText(); }
    void SetText(const std::string& text) override;
    /// Also cuts what it shows; a higher limit doesn't bring that back.
    void SetMaxChars(int limit) override;
    void SetTextColor(const engine::Color& color) { SetFontColor(color); }
    engine::Color OutlineColor() const { return TextMesh().Style().outlineColor; }
    void SetOutlineColor(const engine::Color& color) { TextMesh().Style().outlineColor = color; }
    /// The room in which it wraps.
    engine::Vec2 GetRectDimensions() const;
    void SetRectDimensions(engine::Vec2 size);

protected:
    void OnAwake() override;
};

/// A number that counts from the old value to the new one, as the player writes numbers:
///   coins_->ForceValue(wallet.Coins);  coins_->SetNextValue(wallet.Coins + 500);
class TextNumberAnimated : public Text {
public:
    static void Describe(engine::ClassBuilder<TextNumberAnimated>& type);

    /// At once, and nobody is told.
    void ForceValue(std::int64_t newValue);
    void SetNextValue(std::int64_t newValue);
    /// Where the last count began.
    std::int64_t GetCurrentValue() const { return std::int64_t(number_.Value()); }

    Kestrow::SDK::React::CallbackChain<> OnNextValueFinished, OnValueUpdated;

protected:
    void OnAwake() override;
    void OnUpdate() override;

private:
    bool HasValue() const { return number_.Value() != -1 || number_.Next() != -1; }
    void Show(double number);
    std::string Format(std::int64_t number) const;

    float duration_ = 1;
    bool shortenLocale_ = false;
    std::vector<engine::EventCall> onFinish_;  ///< what the scene does at the end of a count
    CountingNumber number_{-1};                ///< no value was ever given
};

}  // namespace RichTextWidgets
}  // namespace KestrowLib
