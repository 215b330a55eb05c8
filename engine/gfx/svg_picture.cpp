#include "engine/gfx/svg_picture.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace engine {
namespace {

constexpr std::string_view Blanks = " \t\r\n";

/// Cuts the attribute out of the element's text and answers its value.
std::string TakeAttribute(std::string& element, std::string_view name) {
    for (std::size_t at = element.find(name); at != std::string::npos; at = element.find(name, at + 1)) {
        const std::size_t equals = element.find_first_not_of(Blanks, at + name.size());
        if (at == 0 || Blanks.find(element[at - 1]) == std::string_view::npos) continue;
        if (equals == std::string::npos || element[equals] != '=') continue;
        const std::size_t open = element.find_first_of("\"'", equals);
        const std::size_t close = open == std::string::npos ? open : element.find(element[open], open + 1);
        if (close == std::string::npos) return {};
        std::string value = element.substr(open + 1, close - open - 1);
        element.erase(at, close + 1 - at);
        return value;
    }
    return {};
}

/// A length in pixels; 0 for one in per cent or another unit.
float Pixels(const std::string& text) {
    char* end = nullptr;
    const float value = std::strtof(text.c_str(), &end);
    const std::string_view unit(end);
    return unit.empty() || unit == "px" ? value : 0;
}

struct ViewBox {
    float x = 0, y = 0, width = 0, height = 0;
};

ViewBox ParseViewBox(std::string text) {
    std::replace(text.begin(), text.end(), ',', ' ');
    ViewBox box;
    const int count = std::sscanf(text.c_str(), "%f %f %f %f", &box.x, &box.y, &box.width, &box.height);
    return count == 4 ? box : ViewBox{};
}

}  // namespace

std::optional<SvgPicture> SvgPicture::Scale(std::string_view svg, float scale) {
    const std::size_t begin = svg.find("<svg");
    const std::size_t end = begin == std::string_view::npos ? begin : svg.find('>', begin);
    if (end == std::string_view::npos) return {};

    std::string root(svg.substr(begin, end - begin));
    float width = Pixels(TakeAttribute(root, "width"));
    float height = Pixels(TakeAttribute(root, "height"));
    ViewBox box = ParseViewBox(TakeAttribute(root, "viewBox"));
    if (!(width > 0 && height > 0)) width = box.width, height = box.height;
    if (!(box.width > 0 && box.height > 0)) box = {0, 0, width, height};
    if (!(width > 0 && height > 0 && scale > 0)) return {};

    SvgPicture result;
    result.size = Vec2{width, height} * scale;
    if (!(result.size.x < 1e6f && result.size.y < 1e6f)) return {};
    result.width = int(std::ceil(result.size.x - 0.001f));
    result.height = int(std::ceil(result.size.y - 0.001f));

    // The box keeps its place in the middle and grows to the right and downwards to the next whole pixel.
    const float pixelsPerUnit = std::min(width / box.width, height / box.height) * scale;
    const float left = box.x - (result.size.x / pixelsPerUnit - box.width) / 2;
    const float top = box.y - (result.size.y / pixelsPerUnit - box.height) / 2;
    char attributes[200];
    std::snprintf(attributes, sizeof attributes, " width=\"%d\" height=\"%d\" viewBox=\"%.6g %.6g %.9g %.9g\"",
                  result.width, result.height, left, top, result.width / pixelsPerUnit, result.height / pixelsPerUnit);
    result.text.reserve(svg.size() + sizeof attributes);
    result.text.append(svg.substr(0, begin)).append(root);
    // A root without content ends in "/>".
    const bool isClosed = result.text.back() == '/';
    if (isClosed) result.text.pop_back();
    result.text.append(attributes).append(isClosed ? "/" : "").append(svg.substr(end));
    return result;
}

}  // namespace engine
