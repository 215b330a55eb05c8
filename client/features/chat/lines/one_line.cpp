#include "client/features/chat/lines/one_line.h"

#include <algorithm>
#include <vector>

#include "engine/culture/unicode.h"

namespace KestrowLib {

void ShowInOneLine(engine::TextRenderer& label, const std::string& text) {
    label.Style().maxLines = 0;
    label.SetText("0");
    const float lineHeight = label.PreferredSize().y;
    const auto fits = [&](const std::string& shown) {
        label.SetText(shown);
        return label.PreferredSize().y < lineHeight * 1.5f;
    };
    if (fits(text)) return;
    std::vector<std::size_t> ends;  // of its characters
    for (std::size_t at = 0; at < text.size();) ends.push_back(at = engine::VisibleCharacterEnd(text, at));
    const auto shorten = [&](std::size_t end) { return text.substr(0, end) + "…"; };
    const auto cut = std::ranges::partition_point(ends, [&](std::size_t end) { return fits(shorten(end)); });
    label.SetText(cut == ends.begin() ? "" : shorten(*std::prev(cut)));
}

}  // namespace KestrowLib
