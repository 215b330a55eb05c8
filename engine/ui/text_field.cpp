#include "engine/ui/text_field.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/culture/unicode.h"
#include "engine/ports/system_port.h"
#include "engine/ports/text_area.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_system.h"
#include "engine/scene/rect_transform.h"

namespace engine {
namespace {

constexpr float BlinkSeconds = 0.5f;
constexpr float CaretWidth = 2;
constexpr float EndlessLine = 100'000;
constexpr float PlaceholderStrength = 0.5f;
constexpr std::string_view Dot = "\xE2\x80\xA2";

struct Focused {
    Ref<TextField> field;
};
Ref<TextField>& FocusedField() { return Application::Current().Get<Focused>().field; }

void TellPlace(const Transform& field) {
    const Camera* const camera = Camera::Main();
    const RectTransform* const rectangle = field.AsRect();
    if (!camera || !rectangle) return;
    const Rect area = rectangle->LocalRect();
    const auto onScreen = [&](Vec2 corner) { return camera->WorldToScreen(field.TransformPoint(corner)); };
    TellTextArea(Rect::FromMinMax(onScreen(area.Min()), onScreen(area.Max())));
}

template <class... Arguments>
void Tell(const std::vector<Delegate<void(Arguments...)>>& listeners, Arguments... arguments) {
    const auto present = listeners;
    for (const auto& listener : present) listener(arguments...);
}

std::string AsDots(std::string_view text) {
    std::string dots;
    for (std::size_t at = 0; at < text.size(); at = VisibleCharacterEnd(text, at)) dots += Dot;
    return dots;
}

RectTransform& RectangleOf(SceneObject& object) { return object.MakeTransform<RectTransform>(); }

}  // namespace

std::vector<EnumValue> EnumNames(ScreenKeyboard::Kind*) { return {{"Text", 0}, {"Email", 1}, {"Digits", 2}}; }

void TextField::Describe(ClassBuilder<TextField>& type) {
    type.Base<Component>()
        .Property("text", &TextField::Text, &TextField::SetText)
        .Property(
            "placeholder", [](const TextField& f) { return f.placeholderText_; }, &TextField::SetPlaceholder)
        .Property(
            "longest", [](const TextField& f) { return f.rules_.longest; }, &TextField::SetLongest)
        .Property(
            "hasLines", [](const TextField& f) { return f.rules_.hasLines; }, &TextField::SetLines)
        .Property(
            "keyboard", [](const TextField& f) { return f.keyboard_; }, &TextField::SetKeyboard)
        .Property(
            "fontSize", [](const TextField& f) { return f.style_.size; },
            [](TextField& f, const float& size) { f.style_.size = size; })
        .Field("secret", &TextField::isSecret_)
        .Field("color", &TextField::color_);
}

TextField::TextField() : layout_(Application::Current().Get<TextSystem>().Fonts()) {}

TextLayout::Caret TextField::CaretAt(int index) const {
    TextLayout::Caret caret = layout_.CaretAt(index);
    const float height = RectangleOf(*label_).Size().y;
    caret.position.y += rules_.hasLines ? height : height / 2;
    return caret;
}

int TextField::IndexAt(Vec2 point) const {
    const auto lines = layout_.Lines();
    if (lines.empty()) return 0;
    const auto reaches = [&](const TextLine& line) { return CaretAt(line.start).position.y <= point.y; };
    const auto line = std::find_if(lines.begin(), lines.end() - 1, reaches);
    int nearest = line->start;
    for (int index = line->start; index <= line->end; ++index)
        if (std::abs(CaretAt(index).position.x - point.x) < std::abs(CaretAt(nearest).position.x - point.x))
            nearest = index;
    return nearest;
}

SceneObject& TextField::MakePart(const std::string& name) {
    SceneObject& part = SceneObject::Create(name, Object());
    RectangleOf(part);
    return part;
}

void TextField::Created() {
    if (!Object().Get<TouchArea>()) Object().Add<TouchArea>();
    if (!Object().Get<Mask>()) Object().Add<Mask>();
    selection_ = &MakePart("Selection");
    selection_->Add<ShapeRenderer>().SetColor({0.3f, 0.6f, 1, 0.4f});
    placeholder_ = &MakePart("Placeholder");
    placeholder_->Add<TextRenderer>();
    label_ = &MakePart("Text");
    label_->Add<TextRenderer>();
    caret_ = &MakePart("Caret");
    caret_->Add<ShapeRenderer>();
    Show();
}

void TextField::EnabledChanged(bool enabled) {
    if (!enabled) Unfocus();
}

void TextField::SetText(const std::string& text) {
    if (editor_.SetText(text)) Changed();
}

void TextField::SetPlaceholder(const std::string& text) { placeholderText_ = text; }

void TextField::SetLongest(const int& utf16Units) {
    rules_.longest = utf16Units;
    editor_.SetRules(rules_);
}

void TextField::SetLines(const bool& hasLines) {
    rules_.hasLines = hasLines;
    editor_.SetRules(rules_);
}

void TextField::SetKeyboard(const ScreenKeyboard::Kind& kind) {
    keyboard_ = kind;
    rules_.allowed =
        kind == ScreenKeyboard::Kind::Digits ? TextEditor::Allowed::Digits : TextEditor::Allowed::Everything;
    editor_.SetRules(rules_);
}

bool TextField::IsFocused() const { return FocusedField() == this; }

void TextField::Focus() {
    if (IsFocused() || !IsRunning()) return;
    if (FocusedField()) FocusedField()->Unfocus();
    FocusedField() = this;
    blink_ = 0;
    Application::Current().Get<Input>().OnBack(Delegate<bool()>::Of<&TextField::TakeBackKey>(this));
    TellPlace(Transform());
    Application::Current().Get<ScreenKeyboard>().Open(keyboard_);
    Tell(focused_, true);
}

void TextField::Unfocus() {
    if (!IsFocused()) return;
    FocusedField() = nullptr;
    Application::Current().Get<Input>().RemoveOnBack(Delegate<bool()>::Of<&TextField::TakeBackKey>(this));
    Application::Current().Get<ScreenKeyboard>().Close();
    Tell(focused_, false);
}

bool TextField::TakeBackKey() {
    Unfocus();
    return true;
}

void TextField::Changed() {
    blink_ = 0;
    const std::string text = Text();
    const auto listeners = changed_;
    for (const auto& listener : listeners) listener(text);
}

void TextField::Tapped(const TouchEvent& event) {
    Focus();
    if (!label_) return;
    const int unit = IndexAt(label_->Transform().InverseTransformPoint(event.world).Xy());
    const std::string& text = Text();
    std::size_t at = 0;
    if (isSecret_) {
        for (int i = 0; i < unit && at < text.size(); ++i) at = VisibleCharacterEnd(text, at);
    } else {
        at = CutToUtf16Length(text, std::size_t(unit)).size();
    }
    editor_.MoveTo(at);
}

void TextField::Frame() {
    if (!IsFocused()) return;
    for (const Pointer& pointer : Application::Current().Get<Input>().Pointers()) {
        if (staysOpen_ || pointer.phase != PointerPhase::Began) continue;
        TouchArea* under = Application::Current().Get<TouchSystem>().FindUnder(pointer.position);
        if (!under || &under->Object() != &Object()) return Unfocus();
    }
    TakeInput();
}

void TextField::TakeInput() {
    const Input& input = Application::Current().Get<Input>();
    if (appends_) editor_.Move(TextEditor::Step::End);
    bool hasChanged = !input.Typed().empty() && editor_.Insert(input.Typed());
    hasChanged |= TakeKeys();
    if (hasChanged) Changed();
    if (!input.WentDown(Key::Enter) || rules_.hasLines || !input.Composing().empty()) return;
    const std::string text = Text();
    if (!staysOpen_) Unfocus();
    const auto listeners = submitted_;
    for (const auto& listener : listeners) listener(text);
}

bool TextField::TakeKeys() {
    const Input& input = Application::Current().Get<Input>();
    if (!input.Composing().empty()) return false;  // they belong to the word that is being composed
    static constexpr std::pair<Key, TextEditor::Step> Steps[] = {{Key::Left, TextEditor::Step::Left},
                                                                 {Key::Right, TextEditor::Step::Right},
                                                                 {Key::Home, TextEditor::Step::Begin},
                                                                 {Key::End, TextEditor::Step::End}};
    for (const auto& [key, step] : Steps) {
        if (!input.WentDown(key)) continue;
        editor_.Move(step, input.IsShiftHeld());
        blink_ = 0;
    }
    if (input.WentDown(Key::SelectAll)) editor_.SelectAll();
    SystemPort& system = SystemPort::Current();
    const bool takes = input.WentDown(Key::Copy) || input.WentDown(Key::Cut);
    if (takes && editor_.HasSelection() && !isSecret_) system.SetClipboard(editor_.Selected());
    bool hasChanged = input.WentDown(Key::Cut) && editor_.HasSelection() && !isSecret_ && editor_.Delete();
    if (input.WentDown(Key::Paste)) hasChanged |= editor_.Insert(system.Clipboard());
    if (input.WentDown(Key::Backspace)) hasChanged |= editor_.Backspace();
    if (input.WentDown(Key::Delete)) hasChanged |= editor_.Delete();
    if (input.WentDown(Key::Enter) && rules_.hasLines) hasChanged |= editor_.Insert("\n");
    return hasChanged;
}

std::string TextField::Displayed(int& caret, int& anchor) const {
    const auto shown = [&](std::string_view text) { return isSecret_ ? AsDots(text) : std::string(text); };
    const std::string& text = Text();
    const std::string composing = IsFocused() ? Application::Current().Get<Input>().Composing() : std::string();
    const std::string before = shown(std::string_view(text).substr(0, editor_.Caret()));
    anchor = int(Utf16Length(shown(std::string_view(text).substr(0, editor_.Anchor()))));
    caret = int(Utf16Length(before + shown(composing)));
    return before + shown(composing) + shown(std::string_view(text).substr(editor_.Caret()));
}

void TextField::Show() {
    const auto* own = Transform().AsRect();
    if (!own || !label_ || !placeholder_ || !caret_ || !selection_) return;
    int caret = 0, anchor = 0;
    const std::string text = Displayed(caret, anchor);
    auto& label = *label_->Get<TextRenderer>();
    auto& placeholder = *placeholder_->Get<TextRenderer>();
    for (TextRenderer* one : {&label, &placeholder}) {
        one->Style() = style_;
        one->Style().anchor = rules_.hasLines ? TextAnchor::UpperLeft : TextAnchor::MiddleLeft;
        one->Style().richText = false;
    }
    label.SetText(text);
    label.SetColor(color_);
    placeholder.SetText(text.empty() ? placeholderText_ : "");
    placeholder.SetColor(color_.WithAlpha(color_.a * PlaceholderStrength));

    // A single line has no end; it moves so that the caret stays in sight.
    const Vec2 size{rules_.hasLines ? own->Size().x : EndlessLine, own->Size().y};
    const auto place = [&](SceneObject& part, Vec2 corner, Vec2 extent) {
        RectTransform& rectangle = RectangleOf(part);
        rectangle.SetPivot({0, 0});
        rectangle.SetSize(extent);
        rectangle.SetLocalPosition(own->LocalRect().Min() + corner);
    };
    place(*placeholder_, {}, size);
    place(*label_, {-scroll_, 0}, size);
    TextStyle style = label.Style();
    style.space = size;
    layout_.Update(text, style);
    const TextLayout::Caret at = CaretAt(caret);
    const float x = at.position.x - scroll_;
    const float moved = rules_.hasLines ? 0 : std::clamp(x, 0.f, std::max(own->Size().x - CaretWidth, 0.f)) - x;
    scroll_ = rules_.hasLines ? 0 : std::max(scroll_ - moved, 0.f);
    place(*label_, {-scroll_, 0}, size);

    blink_ += Application::Current().Clock().UnscaledDelta();
    caret_->SetActive(IsFocused() && std::fmod(blink_, BlinkSeconds * 2) < BlinkSeconds);
    caret_->Get<ShapeRenderer>()->SetColor(color_);
    place(*caret_, at.position - Vec2{scroll_, 0}, {CaretWidth, at.height});
    const TextLayout::Caret other = CaretAt(anchor);
    const bool isOneLine = other.position.y == at.position.y;
    selection_->SetActive(IsFocused() && editor_.HasSelection() && isOneLine);
    const float left = std::min(at.position.x, other.position.x), right = std::max(at.position.x, other.position.x);
    place(*selection_, {left - scroll_, at.position.y}, {right - left, at.height});
}

}  // namespace engine
