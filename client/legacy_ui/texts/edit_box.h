#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "engine/base/ref.h"

namespace KestrowLib {

/// A line of text that the player types, with the keyboard that belongs to it. It draws nothing: whoever owns it shows
/// what it reports. Only one is open at a time.
///   box_.Setup({.characterLimit = 20, .onTextChanged = …});  box_.SetVisible(true);      // and Update in each frame
class EditBox : public virtual engine::Tracked {
public:
    struct Data {
        int characterLimit = 0;  ///< in UTF-16 units; 0 for none
        engine::Delegate<void(bool shown, float height)> onShow{};
        engine::Delegate<void()> onSubmit{};
        engine::Delegate<void(const std::string&)> onTextChanged{};
    };

    ~EditBox() override { SetVisible(false); }

    void Setup(Data data) { data_ = std::move(data); }
    /// The keyboard comes, or goes; onShow tells of it in the next frame.
    void SetVisible(bool visible);
    bool IsKeyboardVisible() const { return open_.Get() == this; }

    const std::string& Text() const { return text_; }
    /// Cut to the limit.
    void SetText(const std::string& text);
    /// What is still being composed stands behind the text until it is decided.
    const std::string& Composing() const;

    /// Takes what was typed in this frame.
    void Update();

private:
    void Report(bool shown, float height);

    static inline engine::Ref<EditBox> open_;

    Data data_;
    std::string text_;
    bool isReported_ = true;  // whether the owner knows that the keyboard came or went
    float height_ = 0;
};

}  // namespace KestrowLib
