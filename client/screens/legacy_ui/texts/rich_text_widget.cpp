/*
 * Implements texts that are widgets, from the shared base to a number that counts. Text cuts what
 * exceeds the limit before it reaches the TextRenderer, and TextNumberAnimated writes through that
 * same SetText. Its updates are enabled by SetNextValue and disabled when the count ends or
 * ForceValue replaces it; -1 in both ends of number_ means that no value was given yet.
 */
#include "client/screens/legacy_ui/texts/rich_text_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::RichTextWidgets {

using Extensions::MiscExt::ToStringLocale;
using Extensions::MiscExt::ToStringLocaleShortened;

void RichTextWidget::Describe(engine::ClassBuilder<RichTextWidget>& type) {
    type.Base<Widget>().Field("maxChars", &RichTextWidget::maxChars_);
}

bool RichTextWidget::IsTooLong(const std::string& text) const {
    return maxChars_ > 0 && engine::Utf16Length(text) > std::size_t(maxChars_);
}

std::string RichTextWidget::TruncateTextCharacters(const std::string& longText, bool ellipsis) const {
    if (longText.empty()) return longText;
    // Needs a limit above 0, which IsTooLong makes sure of for its callers. The dots come on top:
    // a limit of 7 keeps up to 6 units and gives up to 9 with them.
    std::string cut(engine::CutToUtf16Length(longText, std::size_t(maxChars_ - maxChars_ % 2)));
    return ellipsis ? cut + "..." : cut;
}

void RichTextWidget::Align(int side) {
    engine::TextAnchor& anchor = TextMesh().Style().anchor;
    // Anchors come in rows of three, left to right, so the division keeps the row: 5 aligned to
    // the left becomes 3.
    anchor = engine::TextAnchor(int(anchor) / 3 * 3 + side);
}

engine::Bounds RichTextWidget::GetBounds() const {
    if (GetText().empty()) return {Transform().Position(), {}};
    return TextMesh().WorldBounds();
}

void Text::Describe(engine::ClassBuilder<Text>& type) { type.Base<RichTextWidget>(); }

void Text::OnAwake() {
    RichTextWidget::OnAwake();
    HasInput = false;
}

engine::Vec2 Text::GetRectDimensions() const {
    const auto* rectangle = Transform().AsRect();
    // Without a rectangle the size lives in the text style, where SetRectDimensions puts it as
    // well.
    return rectangle ? rectangle->Size() : TextMesh().Style().space;
}

void Text::SetRectDimensions(engine::Vec2 size) {
    if (auto* rectangle = Transform().AsRect())
        rectangle->SetSize(size);
    else
        TextMesh().Style().space = size;
}

void Text::SetText(const std::string& text) {
    RichTextWidget::SetText(IsTooLong(text) ? TruncateTextCharacters(text, true) : text);
}

void Text::SetMaxChars(int limit) {
    // The new limit must be stored first, since both the check and the cut read it.
    RichTextWidget::SetMaxChars(limit);
    if (IsTooLong(GetText())) RichTextWidget::SetText(TruncateTextCharacters(GetText(), true));
}

void TextNumberAnimated::Describe(engine::ClassBuilder<TextNumberAnimated>& type) {
    type.Base<Text>()
        .Field("duration", &TextNumberAnimated::duration_)
        .Field("shortenLocale", &TextNumberAnimated::shortenLocale_)
        .Field("onFinish", &TextNumberAnimated::onFinish_);
}

void TextNumberAnimated::OnAwake() {
    Text::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void TextNumberAnimated::ForceValue(std::int64_t newValue) {
    number_.Force(double(newValue));
    SetText(Format(newValue));
    SetEnabled(false);
}

/// The first number counts from 0, not from the sign that there is none.
void TextNumberAnimated::SetNextValue(std::int64_t newValue) {
    const bool isFirst = !HasValue();
    if (isFirst) number_.Force(0);
    // The first number enables updates whatever SetNext answers, so that a first 0 is also shown
    // and finished.
    if (number_.SetNext(double(newValue)) || isFirst) SetEnabled(true);
}

void TextNumberAnimated::OnUpdate() {
    Text::OnUpdate();
    // Nothing to count yet, and the -1 must not appear as a number.
    if (!HasValue()) return;
    const float delta = engine::Application::Current().Clock().Delta();
    if (number_.Step(duration_, delta, [this](double number) { Show(number); })) return;
    // Disabled before anyone is told, so a count that a listener starts goes on. The scene's own
    // calls run before the listeners in code.
    SetEnabled(false);
    for (const engine::EventCall& call : onFinish_) call();
    OnNextValueFinished();
}

void TextNumberAnimated::Show(double number) {
    // The fraction is dropped, not rounded: 1499.9 shows as 1499 until the count arrives.
    const std::string text = Format(std::int64_t(number));
    if (duration_ > 0 && text != GetText()) OnValueUpdated();
    SetText(text);
}

std::string TextNumberAnimated::Format(std::int64_t number) const {
    return shortenLocale_ ? ToStringLocaleShortened(number) : ToStringLocale(number);
}

}  // namespace KestrowLib::RichTextWidgets
