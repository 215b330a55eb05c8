/*
 * Implements text input through the device's keyboard, as one shared base and two fields that
 * differ in how they show their text. What is typed or set by code ends up in OnTyped, which
 * stores it in text_ and calls Refresh; that adds the unfinished input and the caret and lets
 * ShowText of the field draw the result. Opening and closing take time: isChangingVisibility_
 * blocks further requests until the device answers or a time limit passes, and wantsKeyboard_
 * remembers a request made before the keyboard was ready. The keyboard is initialised in OnAwake
 * and gets its callbacks in OnStart.
 */
#include "client/screens/legacy_ui/texts/text_field.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/component_ext.h"
#include "client/servers/native/native_logger.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

using KestrowPlugin::NativeLogger;

namespace {

constexpr const char* CaretMark = "|";
// The caret is seen for one CaretSeconds and gone for the next; LongestChange is how long an
// answer of the device is awaited.
constexpr double CaretSeconds = 0.5, LongestChange = 1;
constexpr float PlaceholderPaleness = 0.45f;

/// The end of a text, at most so many UTF-16 units long.
std::string EndOf(const std::string& text, std::size_t units) {
    std::size_t start = 0;
    // Drops whole visible characters from the front, so none is split: "abcdef" with 4 units
    // leaves "cdef". The empty rest ends the loop at the latest.
    while (engine::Utf16Length(std::string_view(text).substr(start)) > units)
        start = engine::VisibleCharacterEnd(text, start);
    return text.substr(start);
}

std::string Hidden(const std::string& text) {
    std::string stars;
    // One star for each visible character, however many bytes it takes.
    for (std::size_t at = 0; at < text.size(); at = engine::VisibleCharacterEnd(text, at)) stars += '*';
    return stars;
}

}  // namespace

// What they have in common.

void InputField::Describe(engine::ClassBuilder<InputField>& type) {
    type.Base<Widget>()
        .Field("Label", &InputField::label_)
        .Field("disabled", &InputField::disabled_)
        .Field("closesBeside", &InputField::closesBeside_);
}

engine::TextRenderer& InputField::TextMesh() const {
    return label_ ? *label_ : Object().GetOrAdd<engine::TextRenderer>();
}

void InputField::OnAwake() {
    Widget::OnAwake();
    // Typed text must appear as it is, not be read as markup.
    TextMesh().Style().richText = false;
    keyboard_.Init(Object().GetOrAdd<KestrowPlugin::MobileInputReceiver>());
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void InputField::OnStart() {
    Widget::OnStart();
    keyboard_.SetupKeyboard(
        {.keyboardRect = ScreenArea(),
         .onSend = engine::Delegate<void(const KestrowPlugin::KeyboardMessage&)>::Of<&InputField::OnAnswer>(this),
         .onHide = engine::Delegate<void()>::Of<&InputField::OnHide>(this),
         .onShow = engine::Delegate<void(bool, float)>::Of<&InputField::OnShow>(this),
         .onSubmit = engine::Delegate<void()>::Of<&InputField::Submit>(this),
         .onTextChanged = engine::Delegate<void(const std::string&)>::Of<&InputField::OnTyped>(this),
         .characterLimit = CharacterLimit()});
    // A text set before the start is handed over again, now that the keyboard is set up.
    if (!text_.empty()) keyboard_.SetText(text_);
}

void InputField::OnAnswer(const KestrowPlugin::KeyboardMessage& answer) {
    // The exchange uses the request up, so that a later READY doesn't open the keyboard by itself.
    if (answer.Msg == KestrowPlugin::MobileInputMessageType::READY && std::exchange(wantsKeyboard_, false))
        ShowKeyboard();
}

engine::Rect InputField::ScreenArea() const { return Extensions::ComponentExt::ToScreenRect(GetWidgetBounds()); }

void InputField::OnTransformChanged() {
    Widget::OnTransformChanged();
    // A hidden keyboard needs no new area; ShowKeyboard sends the present one before it opens.
    if (IsKeyboardVisible()) keyboard_.UpdateKeyboardSize(ScreenArea());
}

void InputField::SetText(const std::string& text) {
    // The same text again neither reaches the keyboard nor restarts the caret.
    if (text == text_) return;
    keyboard_.SetText(text);
    OnTyped(text);
}

void InputField::OnActiveChanged(bool enabled) {
    Widget::OnActiveChanged(enabled);
    if (!enabled) {
        // Done directly, since HideKeyboard would turn back during a change of visibility. All
        // three flags are cleared, so the field can be opened afresh when it is active again.
        keyboard_.SetFocus(false);
        keyboard_.SetVisible(false);
        selected_ = isChangingVisibility_ = wantsKeyboard_ = false;
        Refresh();
    }
}

void InputField::OnDie() {
    NativeLogger::MobileInput().Info()("TextField - On die");
    // The callbacks go before Cleanup, so that closing the keyboard can't call into their owners
    // any more.
    onKeyboardShow_ = nullptr;
    onSubmit_ = nullptr;
    keyboard_.Cleanup();
    Widget::OnDie();
}

void InputField::OnTouchEnded(const UITypes::InputData& data) {
    Widget::OnTouchEnded(data);
    if (disabled_) return;
    SoundOnTap();
    if (!IsKeyboardVisible() && !selected_) ShowKeyboard();
}

void InputField::Submit() {
    NativeLogger::MobileInput().Info()("Textfield - Submit");
    OnSubmitted();
}

void InputField::Clear() {
    NativeLogger::MobileInput().Info()("Textfield - Clear");
    SetText("");
}

void InputField::ShowKeyboard() {
    NativeLogger::MobileInput().Info()("Textfield - Showkeyboard - CanShow?: {0}", !isChangingVisibility_);
    if (isChangingVisibility_ || disabled_ || IsKeyboardVisible()) return;
    // Not ready yet: the request is kept and OnAnswer repeats it.
    wantsKeyboard_ = !keyboard_.IsReady();
    if (wantsKeyboard_) return;
    isChangingVisibility_ = true;
    selected_ = true;
    // The caret's rhythm starts here, so it is seen at once.
    selectedSince_ = engine::Application::Current().Clock().RealTime();
    keyboard_.UpdateKeyboardSize(ScreenArea());
    keyboard_.SetVisible(true);
    keyboard_.SetFocus(true);
    Refresh();
}

void InputField::HideKeyboard() {
    NativeLogger::MobileInput().Info()("Textfield - HideKeyboard - CanShow?: {0}", !isChangingVisibility_);
    // Withdraws a waiting request even if the method returns on the next line.
    wantsKeyboard_ = false;
    if (isChangingVisibility_) return;
    // An answer is due only if there is a keyboard to close; otherwise the flag would block the
    // next ShowKeyboard until the time limit.
    isChangingVisibility_ = IsKeyboardVisible();
    selected_ = false;
    keyboard_.SetFocus(false);
    keyboard_.SetVisible(false);
    Refresh();
}

void InputField::OnShow(bool shown, float height) {
    NativeLogger::MobileInput().Info()("Textfield - On show {0} - Changing visibility {1}", shown,
                                       isChangingVisibility_);
    // A raised flag means that this field asked for the closing itself and has already given up
    // its selection.
    if (!shown && !std::exchange(isChangingVisibility_, false)) HideKeyboard();  // somebody else closed it
    // HideKeyboard may have raised the flag again just now, though the keyboard is already
    // reported as closed. It falls before the callback, which may thus open the keyboard again.
    isChangingVisibility_ = false;
    onKeyboardShow_(bool(shown), float(height));
    Events::GlobalEventManager::TriggerEvent(Events::KeyboardVisibilityChange());
}

void InputField::OnHide() {
    NativeLogger::MobileInput().Info()("Textfield - On hide");
    isChangingVisibility_ = false;
}

void InputField::OnTyped(const std::string& text) {
    text_ = text;
    // Restarts the caret's rhythm, so it stays in sight while the player types.
    selectedSince_ = engine::Application::Current().Clock().RealTime();
    Refresh();
}

void InputField::OnUpdate() {
    Widget::OnUpdate();
    // The device doesn't always say that it is done.
    const double now = engine::Application::Current().Clock().RealTime();
    // Follows the clock while nothing changes, and so holds the start of a change once one is
    // under way: begun at 10.0 without an answer, it is given up after 11.0.
    if (!isChangingVisibility_) changingSince_ = now;
    if (now > changingSince_ + LongestChange) isChangingVisibility_ = false;
    // Each frame, for the blinking and for input that is still being composed.
    if (selected_) Refresh();
    CloseBeside();
}

void InputField::CloseBeside() {
    // While the keyboard is opening or closing, a touch that ends elsewhere is ignored.
    if (!closesBeside_ || !IsKeyboardVisible() || IsKeyboardChangingVisibility()) return;
    const auto* camera = engine::Camera::Main();
    if (!camera) return;
    // Pointers are in screen coordinates and the bounds in the world, so each pointer is converted
    // before the comparison.
    const engine::Rect area = GetWidgetBounds().Flat();
    for (const engine::Pointer& pointer : engine::Application::Current().Get<engine::Input>().Pointers())
        if (pointer.phase == engine::PointerPhase::Ended &&
            !area.Contains(camera->ScreenToWorld(pointer.position).Xy()))
            return HideKeyboard();
}

void InputField::Refresh() {
    if (!IsAlive()) return;  // it shows its text as it wakes
    // Undoes the hiding of the caret from an earlier call.
    TextMesh().SetVisibleLength(-1);
    if (!selected_) return ShowText(text_, {});
    auto& app = engine::Application::Current();
    // Unfinished input is shown but not stored; text_ changes when the keyboard reports it.
    ShowText(text_ + app.Get<engine::Input>().Composing(), CaretMark);
    // Counts half seconds, the even ones with a caret: 0.3 s gives 0 and shows it, 0.7 s gives 1
    // and hides it. Hiding leaves out the last UTF-16 unit, so ShowText has to put the caret at
    // the very end.
    const bool isCaretSeen = std::int64_t((app.Clock().RealTime() - selectedSince_) / CaretSeconds) % 2 == 0;
    // Its room stays, so that no text moves, from whatever side it is read.
    if (!isCaretSeen) TextMesh().SetVisibleLength(int(engine::Utf16Length(TextMesh().Text())) - 1);
}

// The older one.

void TextField::Describe(engine::ClassBuilder<TextField>& type) {
    type.Base<InputField>()
        .Field("LabelColor", &TextField::labelColor_)
        .Field("Secure", &TextField::secure_)
        .Field("EndEllipsis", &TextField::endEllipsis_)
        .Field("maxChars", &TextField::maxChars_);
}

void TextField::OnAwake() {
    InputField::OnAwake();
    // What the label holds at first becomes the hint for an empty field, so it must be read before
    // Refresh overwrites it.
    originalMsg_ = TextMesh().Text();
    originalColor_ = TextMesh().Color();
    Refresh();
}

void TextField::ShowText(const std::string& text, const std::string& caret) {
    // A selected field has a caret and therefore shows no hint, even when empty.
    const bool isEmpty = text.empty() && caret.empty();
    TextMesh().SetText(isEmpty ? originalMsg_ : (secure_ ? Hidden(text) : Shorten(text)) + caret);
    TextMesh().SetColor(isEmpty ? originalColor_ : labelColor_);
}

void TextField::SetTextColor(const engine::Color& color) {
    labelColor_ = color;
    Refresh();
}

std::string TextField::Shorten(const std::string& text) const {
    // Limits up to 4 don't shorten, as the mark at the end alone takes 4 units.
    if (maxChars_ <= 4 || engine::Utf16Length(text) <= std::size_t(maxChars_)) return text;
    // Keeps the end, where the player types. With a limit of 10 that is the last 10 units behind a
    // mark of 5; the other way keeps the first 6 and adds 4.
    if (!endEllipsis_) return "  ..." + EndOf(text, std::size_t(maxChars_));
    return std::string(engine::CutToUtf16Length(text, std::size_t(maxChars_ - 4))) + "... ";
}

// The newer one.

namespace RichTextWidgets {

void TextField::Describe(engine::ClassBuilder<TextField>& type) {
    type.Base<InputField>()
        .Field("placeholderFont", &TextField::placeholderFont_)
        .Field("defaultFont", &TextField::defaultFont_)
        .Field("placeholderLocaleKey", &TextField::placeholderLocaleKey_)
        .Field("maxChars", &TextField::maxChars_)
        .Field("visibleWidth", &TextField::visibleWidth_)
        .Field("clearsOnSubmit", &TextField::clearsOnSubmit_);
}

void TextField::OnAwake() {
    InputField::OnAwake();
    engine::TextStyle& style = TextMesh().Style();
    // Fonts not set in the scene are those of the label, which also provides hint and colour. All
    // of it is read before Refresh changes the label.
    if (defaultFont_.empty()) defaultFont_ = style.font;
    if (placeholderFont_.empty()) placeholderFont_ = style.font;
    placeholderMessage_ = TextMesh().Text();
    textColor_ = TextMesh().Color();
    Refresh();
}

void TextField::ShowPlaceholder() {
    // Forgets the last text, or ShowText would take the same one for already shown and leave the
    // hint in place.
    shown_.clear();
    TextMesh().Style().font = placeholderFont_;
    // The text's colour, moved 45% of the way to white.
    TextMesh().SetColor(Lerp(textColor_, engine::Color::White(), PlaceholderPaleness));
    TextMesh().SetText(placeholderLocaleKey_.empty() ? placeholderMessage_
                                                     : ILocales::Current().Get(placeholderLocaleKey_));
}

void TextField::SetText(const std::string& text) {
    // Without a limit the length in bytes serves as one: UTF-8 has at least as many bytes as
    // UTF-16 has units, so nothing is cut.
    const std::size_t limit = maxChars_ > 0 ? std::size_t(maxChars_) : text.size();
    InputField::SetText(std::string(engine::CutToUtf16Length(text, limit)));
}

void TextField::SetTextColor(const engine::Color& color) {
    textColor_ = color;
    // Otherwise ShowText would find its text unchanged and return before it sets the colour.
    shown_.clear();
    Refresh();
}

void TextField::OnPauseChanged(bool paused) {
    InputField::OnPauseChanged(paused);
    if (paused && IsKeyboardVisible()) HideKeyboard();
}

void TextField::OnSubmitted() {
    NativeLogger::MobileInput().Info()("Textfield - On submit");
    // The base handles the submission first, while the text is still there to be read.
    InputField::OnSubmitted();
    if (clearsOnSubmit_) Clear();
}

void TextField::ShowText(const std::string& text, const std::string& caret) {
    if (text.empty() && caret.empty()) return ShowPlaceholder();
    // Refresh comes here every frame while the field is selected, and measuring is repeated only
    // for a new text.
    if (text + caret == shown_) return;
    shown_ = text + caret;
    TextMesh().Style().font = defaultFont_;
    TextMesh().SetColor(textColor_);
    TextMesh().SetText(shown_);
    if (HasRoom()) return;
    std::vector<std::size_t> starts;
    // The text may begin only where a visible character does, so these are the candidates for its
    // start.
    for (std::size_t at = 0; at < shown_.size(); at = engine::VisibleCharacterEnd(shown_, at)) starts.push_back(at);
    const auto isTooLong = [this](std::size_t start) {
        TextMesh().SetText(shown_.substr(start));
        return !HasRoom();
    };
    // A binary search, which works because a later start needs no more room than an earlier one.
    // Of 40 characters it measures about 6 beginnings. Each try changes the label, so the final
    // text has to be set afterwards.
    auto first = std::ranges::partition_point(starts, isTooLong);
    while (first != starts.end() && shown_[*first] == ' ') ++first;
    // Spaces at the front are skipped: where " world|" would fit, "world|" is shown. If not even
    // the last character has room, the label stays empty.
    TextMesh().SetText(first == starts.end() ? "" : shown_.substr(*first));
}

/// In its width, and in the height of the label's own area if it has one.
bool TextField::HasRoom() const {
    const engine::Vec2 size = TextMesh().PreferredSize();
    const auto* const area = TextMesh().Transform().AsRect();
    // A visibleWidth_ of 0 or less sets no limit, and the height matters because a text that wraps
    // grows downwards.
    return (visibleWidth_ <= 0 || size.x <= visibleWidth_) && (!area || size.y <= area->Size().y);
}

}  // namespace RichTextWidgets
}  // namespace KestrowLib
