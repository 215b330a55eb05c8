#include "sandbox/backend/json_reading.h"

#include <algorithm>
#include <map>

#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/files/files.h"

namespace sandbox {

std::string TextIn(const engine::Table& table, std::string_view key) {
    const auto* text = table[key].If<std::string>();
    return text ? *text : "";
}
std::int64_t NumberIn(const engine::Table& table, std::string_view key) { return table[key].ToInt64(); }
std::int64_t PeriodIn(const engine::Table& table, std::string_view key, std::int64_t unit) {
    constexpr std::int64_t HundredYears = 36'500 * std::int64_t(86'400'000);
    return std::clamp<std::int64_t>(NumberIn(table, key), 0, HundredYears / unit) * unit;
}
bool FlagIn(const engine::Table& table, std::string_view key) {
    const auto* flag = table[key].If<bool>();
    return flag && *flag;
}
const engine::ValueList& ListIn(const engine::Table& table, std::string_view key) {
    static const engine::ValueList none;
    const auto* const list = table[key].If<engine::ValueList>();
    return list ? *list : none;
}

const engine::Table& TableOf(const engine::Value& value) {
    static const engine::Table nothing;
    const auto* table = value.If<engine::Table>();
    return table ? *table : nothing;
}

bool Contains(const engine::ValueList& list, const engine::Value& value) {
    return std::ranges::find(list, value) != list.end();
}

std::string InLanguage(const engine::Table& texts, std::string_view language) {
    return TextIn(texts, texts.Contains(language) ? language : "en");
}

std::optional<std::string> ReadJsonFile(const std::string& file) {
    struct Content {
        std::optional<std::string> last, good;
    };
    static std::map<std::string, Content> files;
    const auto text = engine::ReadTextFile(file);
    if (!text) return {};
    Content& content = files[file];
    if (content.last != text) {
        engine::JsonError error;
        if (engine::ParseJson(*text, engine::JsonNumbers::Exact, &error))
            content.good = text;
        else
            engine::LogError(file + ", line " + std::to_string(error.line) + ": " + error.message);
        content.last = text;
    }
    return content.good;
}

engine::Table ReadJsonTable(const std::string& file) {
    return engine::ParseJsonTable(ReadJsonFile(file).value_or("")).value_or(engine::Table());
}

}  // namespace sandbox
