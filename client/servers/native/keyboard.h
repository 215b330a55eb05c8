#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/delegate.h"
#include "engine/input/screen_keyboard.h"

namespace KestrowLib::UI {

enum class KeyboardReturnType : std::int32_t { Submit, Cancel, ForcedClose, WrongInput };

/// Asks for one text or number, without a field on the screen that is there:
///   Keyboard::InputEmail("", {*this, [this](KeyboardReturnType type, const std::string& text) { … }});
/// One at a time: a second question is ignored while the first is open. Each is answered once.
class Keyboard {
public:
    using OnCompleted = engine::Delegate<void(KeyboardReturnType type, const std::string& text)>;
    using OnInput = engine::Delegate<void(const std::string& text)>;
    /// The number is -1 unless it was submitted.
    using OnNumberCompleted = engine::Delegate<void(KeyboardReturnType type, int number)>;
    using OnNumberInput = engine::Delegate<void(int number)>;

    static void Input(const std::string& text, OnCompleted onCompleted, OnInput onInput = {},
                      engine::ScreenKeyboard::Kind keyboardType = engine::ScreenKeyboard::Kind::Text,
                      bool autocorrection = false, bool multiline = false, bool secure = false, bool alert = false);
    static void InputEmail(const std::string& text, OnCompleted onCompleted, OnInput onInput = {}, bool secure = false,
                           bool alert = false);
    static void InputPassword(const std::string& text, OnCompleted onCompleted, OnInput onInput = {},
                              bool alert = false);
    static void InputNumbers(std::optional<int> value, OnNumberCompleted onCompleted, OnNumberInput onInput = {},
                             bool secure = false, bool alert = false);
    /// Others than those from min to max are WrongInput.
    static void InputNumbersRange(std::optional<int> value, int min, int max, OnNumberCompleted onCompleted,
                                  OnNumberInput onInput = {}, bool secure = false, bool alert = false);
    static void Close();
    static bool IsOpen();

    /// What it covers of the screen, in pixels and as a part; 0 while it isn't open.
    static float GetHeight();
    static float GetHeightRatio();
};

}  // namespace KestrowLib::UI
