/*
 * Keeps named values in a plain list searched from the front. Store overwrites in place, so a name
 * occurs once and keeps its position, which matters because lists are compared in order.
 */
#include "engine/gfx/material_parameters.h"

#include <algorithm>

namespace engine {

void MaterialParameters::Store(std::string_view name, Value value) {
    if (const Value* known = Find(name)) {
        const_cast<Value&>(*known) = std::move(value);
    } else {
        entries_.push_back({std::string(name), std::move(value)});
    }
}

void MaterialParameters::Remove(std::string_view name) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.name == name; });
}

// The pointer lasts only until entries are added or removed, since that can move them.
const MaterialParameters::Value* MaterialParameters::Find(std::string_view name) const {
    const auto match = std::find_if(entries_.begin(), entries_.end(), [&](const Entry& e) { return e.name == name; });
    return match == entries_.end() ? nullptr : &match->value;
}

std::optional<Color> MaterialParameters::FindColor(std::string_view name) const {
    // Colours are stored as Vec4, so another kind counts as missing.
    const Vec4* value = Find<Vec4>(name);
    return value ? std::optional(Color{value->x, value->y, value->z, value->w}) : std::nullopt;
}

}  // namespace engine
