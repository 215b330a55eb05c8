#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/value.h"

namespace sandbox {

// What is in JSON of data files and requests: 0, false or empty for what isn't there.

std::string TextIn(const engine::Table& table, std::string_view key);
std::int64_t NumberIn(const engine::Table& table, std::string_view key);
/// So many of a unit, in milliseconds: a hundred years at most, so that it can be added to any time.
std::int64_t PeriodIn(const engine::Table& table, std::string_view key, std::int64_t unit = 1);
bool FlagIn(const engine::Table& table, std::string_view key);
const engine::ValueList& ListIn(const engine::Table& table, std::string_view key);
const engine::Table& TableOf(const engine::Value& value);
bool Contains(const engine::ValueList& list, const engine::Value& value);
/// Of a text in several languages; in English when it has none in that one.
std::string InLanguage(const engine::Table& texts, std::string_view language);

/// The text of a data file that people change while it is read. One that is no JSON doesn't count: the console says
/// what is wrong, and the text before it holds. Nothing when there is none.
std::optional<std::string> ReadJsonFile(const std::string& file);
/// The same as a table; an empty one when there is none.
engine::Table ReadJsonTable(const std::string& file);

}  // namespace sandbox
