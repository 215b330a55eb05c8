#include "sandbox/content/faces.h"

#include <random>
#include <vector>

namespace sandbox {
namespace {

using engine::Table;
using engine::Value;
using engine::ValueList;

class Face {
public:
    explicit Face(std::int64_t id) : random_(std::uint32_t(id) ^ std::uint32_t(id >> 32)) { random_.discard(8); }

    const Value& Choose(const Value& from) {
        static const Value nothing;
        const auto* list = from.If<ValueList>();
        return list && !list->empty() ? (*list)[random_() % list->size()] : nothing;
    }
    void ChooseColors(const Table& colors) {
        for (const auto& [name, sorts] : colors) {
            const auto* shades = Choose(sorts).If<ValueList>();
            if (!shades || shades->empty()) continue;
            if (shades->size() > 1) colors_.push_back({"$" + name + "Dark", Text((*shades)[1])});
            colors_.push_back({"$" + name, Text(shades->front())});
        }
    }
    void Add(const Value& part) {
        std::string svg = Text(part);
        for (const auto& [name, color] : colors_)
            for (std::size_t at = svg.find(name); at != svg.npos; at = svg.find(name, at))
                svg.replace(at, name.size(), color);
        svg_ += svg;
    }
    std::string Svg() const {
        return "<svg xmlns='http://www.w3.org/2000/svg' width='100' height='100' viewBox='0 0 100 100'>" + svg_ +
               "</svg>";
    }

private:
    static std::string Text(const Value& value) {
        const auto* text = value.If<std::string>();
        return text ? *text : "";
    }

    std::mt19937 random_;
    std::vector<std::pair<std::string, std::string>> colors_;
    std::string svg_;
};

const Table& TableIn(const Value& value) {
    static const Table nothing;
    const auto* table = value.If<Table>();
    return table ? *table : nothing;
}

}  // namespace

std::string DrawFace(std::int64_t id, const Table& parts) {
    Face face(id);
    face.ChooseColors(TableIn(parts["colors"]));
    const Table& frame = TableIn(parts["frame"]);
    const Table& style = TableIn(face.Choose(parts["styles"]));
    face.Add(frame["below"]);
    face.Add(style["back"]);
    face.Add(frame["body"]);
    if (style.Contains("beard")) face.Add(face.Choose(parts["beards"]));
    face.Add(face.Choose(parts["mouths"]));
    face.Add(face.Choose(parts["eyes"]));
    face.Add(style["front"]);
    face.Add(face.Choose(parts["extras"]));
    return face.Svg();
}

}  // namespace sandbox
