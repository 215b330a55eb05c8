/*
 * Asks the player for one text or number in an edit box of its own and answers through delegates.
 * The open question is a single Question held by the application, and the keyboard counts as open
 * while that holds a box. Input() fills it, Change() passes on what is typed, and End() empties it
 * and gives the answer. The other ways of asking all lead to Input(); those for numbers wrap the
 * caller's delegates to convert the text.
 */
#include "client/servers/native/keyboard.h"

#include <charconv>
#include <limits>

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/app/application.h"
#include "engine/ports/edit_box.h"
#include "engine/render/screen.h"

namespace KestrowLib::UI {
namespace {

constexpr engine::Rect BoxArea{0.05f, 0.12f, 0.9f, 0.07f};  ///< above every keyboard

// The number goes up when a question opens and again when it ends, and is the one field that End()
// keeps. A handler made for question 3 thus falls silent as soon as the number is 4.
struct Question {
    std::shared_ptr<engine::EditBox> box;
    std::string text, reported;
    Keyboard::OnCompleted onCompleted;
    Keyboard::OnInput onInput;
    int number = 0;
};
Question& Asked() { return engine::Application::Current().Get<Question>(); }

void End(KeyboardReturnType type) {
    Question& asked = Asked();
    const int number = asked.number + 1;  // what the box still says is for nobody
    // Emptied before anything else is called. Focus(false) may make the box report the lost focus,
    // which would otherwise end the question a second time as Cancel; and onCompleted may already
    // open the next question.
    const Question ended = std::exchange(asked, {.number = number});
    ended.box->Focus(false);
    // The task does nothing but hold a reference, so the box outlives the handler from which End()
    // may have been called.
    engine::TaskScheduler::Current().Call(0, [box = ended.box] {});  // the box itself may be speaking
    ended.onCompleted(type, type == KeyboardReturnType::Submit ? ended.text : "");
}

void Change(const std::string& text) {
    Question& asked = Asked();
    asked.text = text;
    // A text that was just reported isn't reported again. As reported starts out empty, an empty
    // first text isn't passed on either.
    if (std::exchange(asked.reported, text) == text) return;
    // A copy, because onInput may call Close(), which clears the delegate in the Question while it
    // is running.
    const Keyboard::OnInput onInput = asked.onInput;
    onInput(text);
}

// The whole text has to be one number that fits an int: "12" and "-5" are accepted, while "",
// "12a", "+5" and "99999999999" give nothing.
std::optional<int> ToNumber(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

void Keyboard::Input(const std::string& text, OnCompleted onCompleted, OnInput onInput,
                     engine::ScreenKeyboard::Kind keyboardType, bool autocorrection, bool multiline, bool secure,
                     bool alert) {
    // The refused question gets no answer at all: its onCompleted isn't called.
    if (IsOpen()) return KWLog::L(CommonLogCategories::UI)("Keyboard already open");
    Question& asked = Asked();
    const int number = ++asked.number;
    asked.onCompleted = std::move(onCompleted);
    asked.onInput = std::move(onInput);
    const auto isCurrent = [number] { return Asked().number == number; };
    const auto onReady = [isCurrent, text] {
        if (!isCurrent()) return;
        // Its own reference keeps the box alive if one of the next calls leads to the end of the
        // question.
        const auto box = Asked().box;
        box->Show(true);
        box->SetText(text);
        box->Focus(true);
    };
    // Set in advance, so that submitting without a change returns the text the question began
    // with.
    asked.text = text;
    asked.box = engine::EditBox::Create({.area = BoxArea,
                                         .hasLines = multiline,
                                         .isSecret = secure,
                                         .isCorrected = autocorrection,
                                         .isAlert = alert,
                                         .keyboard = keyboardType},
                                        {.ready = onReady,
                                         .changed =
                                             [isCurrent](const std::string& changed) {
                                                 if (isCurrent()) Change(changed);
                                             },
                                         .returned =
                                             [isCurrent] {
                                                 if (isCurrent()) End(KeyboardReturnType::Submit);
                                             },
                                         .focused =
                                             [isCurrent](bool focused) {
                                                 // Losing the focus counts as giving up. After a
                                                 // submit it has no effect, as End() has already
                                                 // moved the number on.
                                                 if (!focused && isCurrent()) End(KeyboardReturnType::Cancel);
                                             },
                                         .keyboard = {}});
}

void Keyboard::InputEmail(const std::string& text, OnCompleted onCompleted, OnInput onInput, bool secure, bool alert) {
    Input(text, std::move(onCompleted), std::move(onInput), engine::ScreenKeyboard::Kind::Email, false, false, secure,
          alert);
}

void Keyboard::InputPassword(const std::string& text, OnCompleted onCompleted, OnInput onInput, bool alert) {
    Input(text, std::move(onCompleted), std::move(onInput), engine::ScreenKeyboard::Kind::Text, false, false, true,
          alert);
}

void Keyboard::InputNumbers(std::optional<int> value, OnNumberCompleted onCompleted, OnNumberInput onInput, bool secure,
                            bool alert) {
    using Limits = std::numeric_limits<int>;
    InputNumbersRange(value, Limits::min(), Limits::max(), std::move(onCompleted), std::move(onInput), secure, alert);
}

void Keyboard::InputNumbersRange(std::optional<int> value, int min, int max, OnNumberCompleted onCompleted,
                                 OnNumberInput onInput, bool secure, bool alert) {
    // With a range from 1 to 10, "7" arrives as Submit and 7, while "12" and "" arrive as
    // WrongInput and -1. Where the range includes -1, only the type tells a real -1 from no
    // answer.
    const auto complete = [onCompleted, min, max](KeyboardReturnType type, const std::string& text) {
        if (type != KeyboardReturnType::Submit) return onCompleted(type, -1);
        const auto number = ToNumber(text);
        const bool isRight = number && *number >= min && *number <= max;
        isRight ? onCompleted(type, *number) : onCompleted(KeyboardReturnType::WrongInput, -1);
    };
    // The range isn't checked while typing: with 10 as the maximum, 12 is still reported. Text
    // that is no number, such as an emptied box, is passed over.
    const auto type = [onInput](const std::string& text) {
        if (const auto number = ToNumber(text)) onInput(*number);
    };
    Input(value ? std::to_string(*value) : "", OnCompleted::Free(complete), OnInput::Free(type),
          engine::ScreenKeyboard::Kind::Digits, false, false, secure, alert);
}

void Keyboard::Close() {
    if (!IsOpen()) return KWLog::L(CommonLogCategories::UI)("Keyboard already closed");
    End(KeyboardReturnType::ForcedClose);
}

bool Keyboard::IsOpen() { return bool(Asked().box); }

float Keyboard::GetHeight() {
    return IsOpen() ? float(engine::Application::Current().Get<engine::ScreenKeyboard>().Height()) : 0;
}

float Keyboard::GetHeightRatio() {
    // At least 1, so that a screen without height doesn't cause a division by zero. A keyboard of
    // 600 pixels on a screen of 2400 gives 0.25.
    return GetHeight() / float(std::max(1, int(engine::Application::Current().Get<engine::Screen>().Height())));
}

}  // namespace KestrowLib::UI
