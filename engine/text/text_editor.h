#pragma once

#include <string>
#include <string_view>

namespace engine {

/// A text that is being edited: where the caret stands, what is selected, what may be written. The caret never stands
/// inside a visible character. Positions are bytes of the UTF-8 text.
class TextEditor {
public:
    enum class Allowed { Everything, Digits };
    struct Rules {
        int longest = 0;  ///< in UTF-16 units; 0 is no limit
        bool hasLines = false;
        Allowed allowed = Allowed::Everything;
    };
    void SetRules(const Rules& rules) { rules_ = rules; }

    const std::string& Text() const { return text_; }
    /// Cut to the rules; the caret goes to its end. False when nothing changes.
    bool SetText(std::string_view text);

    std::size_t Caret() const { return caret_; }
    /// The selection reaches from here to the caret.
    std::size_t Anchor() const { return anchor_; }
    bool HasSelection() const { return caret_ != anchor_; }
    std::string Selected() const;
    void SelectAll();
    /// To the nearest start of a visible character.
    void MoveTo(std::size_t position, bool selects = false);

    enum class Step { Left, Right, Begin, End };
    void Move(Step step, bool selects = false);

    // These replace or remove the selection if there is one. False when nothing changes.

    /// As much of it as the rules allow.
    bool Insert(std::string_view text);
    bool Backspace();
    bool Delete();

private:
    std::size_t Before(std::size_t position) const;
    std::size_t Behind(std::size_t position) const;
    bool Erase(std::size_t from, std::size_t to);
    std::string Filter(std::string_view text) const;

    std::string text_;
    Rules rules_;
    std::size_t caret_ = 0, anchor_ = 0;
};

}  // namespace engine
