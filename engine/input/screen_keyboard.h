#pragma once

#include <utility>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/ports/system_port.h"

namespace engine {

/// The keyboard that a phone shows for writing: `Application::Current().Get<ScreenKeyboard>()`. At a desk the keys are
/// on the table and cover nothing; a test pretends a height. What is typed arrives in Input.
class ScreenKeyboard {
public:
    enum class Kind { Text, Email, Digits };

    void Open(Kind kind = Kind::Text) {
        kind_ = kind;
        const int height = int(SystemPort::Current().ShowKeyboard(true));
        Change(true, height > 0 ? height : height_);
    }
    void Close() {
        SystemPort::Current().ShowKeyboard(false);
        Change(false, height_);
    }
    bool IsOpen() const { return isOpen_; }
    Kind Layout() const { return kind_; }

    /// Pixels that it covers now at the lower end of the screen.
    int Height() const { return isOpen_ ? height_ : 0; }
    /// For the system, and for those that pretend.
    void SetHeight(int pixels) { Change(isOpen_, pixels); }

    /// Hears when it comes, goes or changes its height.
    void OnChanged(Delegate<void()> listener) { listeners_.push_back(std::move(listener)); }
    void RemoveChanged(const Delegate<void()>& listener) { std::erase(listeners_, listener); }

private:
    void Change(bool isOpen, int height) {
        if (isOpen == isOpen_ && height == height_) return;
        isOpen_ = isOpen;
        height_ = height;
        const auto listeners = listeners_;
        for (const auto& listener : listeners) listener();
    }

    bool isOpen_ = false;
    int height_ = 0;
    Kind kind_ = Kind::Text;
    std::vector<Delegate<void()>> listeners_;
};

}  // namespace engine
