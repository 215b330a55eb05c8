/*
 * Edits a UTF-8 string at a caret with a selection. New text comes in only through Insert, also
 * from SetText: it removes the selection, filters, cuts to the room that is left and puts the
 * caret behind. Moves and deletions find character borders with Before and Behind.
 */
#include "engine/text/text_editor.h"

#include <algorithm>

#include "engine/culture/unicode.h"

namespace engine {

std::string TextEditor::Filter(std::string_view text) const {
    std::string allowed;
    for (const char c : text) {
        const bool isBreak = c == '\n' || c == '\r';
        // The cast keeps bytes from 0x80 on, the parts of longer UTF-8 characters, from counting
        // as negative and so as controls.
        const bool isControl = static_cast<unsigned char>(c) < ' ' || c == 0x7F;
        if (isBreak ? c == '\r' || !rules_.hasLines : isControl) continue;
        if (rules_.allowed == Allowed::Digits && (c < '0' || c > '9')) continue;
        allowed += c;
    }
    return allowed;
}

bool TextEditor::SetText(std::string_view text) {
    // Emptied first, so Insert has the full length to fill. Its own answer compares with the empty
    // text, hence the comparison with former below.
    const std::string former = std::exchange(text_, {});
    caret_ = anchor_ = 0;
    Insert(text);
    return text_ != former;
}

std::string TextEditor::Selected() const {
    const std::size_t first = std::min(caret_, anchor_);
    return text_.substr(first, std::max(caret_, anchor_) - first);
}

void TextEditor::SelectAll() {
    anchor_ = 0;
    caret_ = text_.size();
}

std::size_t TextEditor::Behind(std::size_t position) const {
    return position < text_.size() ? VisibleCharacterEnd(text_, position) : text_.size();
}

// Walks from the start, since borders are only found forwards. A position inside a character gives
// that character's start, a border gives the start of the one before.
std::size_t TextEditor::Before(std::size_t position) const {
    std::size_t start = 0;
    for (std::size_t next = Behind(start); next < position; next = Behind(start)) start = next;
    return start;
}

void TextEditor::MoveTo(std::size_t position, bool selects) {
    position = std::min(position, text_.size());
    if (position > 0) {
        const std::size_t start = Before(position), end = Behind(start);
        // In a character from 4 to 8, position 5 goes to 4 and position 6, halfway, to 8.
        caret_ = position - start < end - position ? start : end;
    } else {
        caret_ = 0;
    }
    if (!selects) anchor_ = caret_;
}

void TextEditor::Move(Step step, bool selects) {
    // With a selection from 2 to 5, Left goes to 2 and Right to 5, wherever the caret stands.
    const bool collapses = HasSelection() && !selects;
    switch (step) {
        case Step::Left:
            caret_ = collapses ? std::min(caret_, anchor_) : caret_ > 0 ? Before(caret_) : 0;
            break;
        case Step::Right:
            caret_ = collapses ? std::max(caret_, anchor_) : Behind(caret_);
            break;
        case Step::Begin:
            caret_ = 0;
            break;
        case Step::End:
            caret_ = text_.size();
            break;
    }
    if (!selects) anchor_ = caret_;
}

bool TextEditor::Erase(std::size_t from, std::size_t to) {
    if (from > to) std::swap(from, to);
    text_.erase(from, to - from);
    caret_ = anchor_ = from;
    return from != to;
}

bool TextEditor::Insert(std::string_view text) {
    const std::string former = text_;
    // Before measuring, so that the replaced text makes room for the new one.
    Erase(caret_, anchor_);
    std::string_view added;
    const std::string allowed = Filter(text);
    added = allowed;
    if (rules_.longest > 0) {
        // The minimum keeps the unsigned difference from wrapping when the text is longer than a
        // limit set later: 8 units with a limit of 5 leave 0.
        const std::size_t room =
            std::size_t(rules_.longest) - std::min(Utf16Length(text_), std::size_t(rules_.longest));
        added = CutToUtf16Length(added, room);
    }
    text_.insert(caret_, added);
    caret_ = anchor_ = caret_ + added.size();
    return text_ != former;
}

bool TextEditor::Backspace() {
    return HasSelection() ? Erase(caret_, anchor_) : caret_ > 0 && Erase(Before(caret_), caret_);
}

bool TextEditor::Delete() { return HasSelection() ? Erase(caret_, anchor_) : Erase(caret_, Behind(caret_)); }

}  // namespace engine
