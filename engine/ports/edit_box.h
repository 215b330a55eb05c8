#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/input/screen_keyboard.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"

namespace engine {

/// A text box that the system lays over what the game draws. At a desk it is a TextField in front of everything.
class EditBox {
public:
    struct Options {
        /// In parts of the screen, from its upper left corner.
        Rect area;
        std::string placeholder;
        /// One with a text that can't be seen only takes what is typed, at its end: the game shows it.
        Color text = Color::Black(), background = Color::White();
        float fontSize = 0;  ///< in pixels; 0 is what fits the height
        int longest = 0;     ///< in UTF-16 units; 0 is no limit
        bool hasLines = false;
        bool isSecret = false;
        bool isCorrected = false;  ///< by the phone, while it is typed
        bool isAlert = false;      ///< with the looks that the phone has for warnings
        ScreenKeyboard::Kind keyboard = ScreenKeyboard::Kind::Text;
    };
    /// On the main thread, in later frames. Those that are left out are not called.
    struct Events {
        std::function<void()> ready;  ///< before this the box can't be shown
        std::function<void(const std::string& text)> changed;
        std::function<void()> returned;  ///< the keyboard stays until it is taken away
        std::function<void(bool focused)> focused;
        std::function<void(bool shown, float height)> keyboard;  ///< the height in parts of the screen
    };

    /// Hidden at first. It ends with the last copy of the pointer.
    static std::shared_ptr<EditBox> Create(const Options& options, Events events);
    /// Another way to make them: of a phone, of a test. None brings back that of the desk.
    using Maker = std::function<std::shared_ptr<EditBox>(const Options&, Events)>;
    static void SetMaker(Maker maker);

    virtual ~EditBox() = default;
    virtual void Show(bool shown) = 0;
    virtual void Focus(bool focused) = 0;
    virtual void SetText(const std::string& text) = 0;
    virtual void Move(const Rect& area) = 0;
};

}  // namespace engine
