#include "client/base/core/extensions/hashtable_extensions.h"

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::Extensions::HashtableExtensions {

const engine::Value* FindPath(const engine::Table& h, std::string_view& key) {
    if (const engine::Value* value = h.Find(key)) return value;
    const std::size_t dot = key.find('.');
    if (dot == key.npos) return nullptr;
    const auto* inner = h[key.substr(0, dot)].If<engine::Table>();
    if (!inner) return nullptr;
    key.remove_prefix(dot + 1);
    return FindPath(*inner, key);
}

void LogFailedRead(std::string_view key, const std::exception& error) {
    Diagnostics::CoreLogger::Core().Warning()("Failed to get key '{0}' from hash with error: {1}", key, error);
}

std::map<std::string, std::string> ToDictionary(const engine::Table& h) {
    std::map<std::string, std::string> texts;
    for (const auto& [key, value] : h) {
        const auto* text = value.If<std::string>();
        if (!text && !value.IsNothing()) ThrowInvalidCast(value, "a text");
        texts.emplace(key, text ? *text : "");
    }
    return texts;
}

}  // namespace Kestrow::SDK::Extensions::HashtableExtensions
