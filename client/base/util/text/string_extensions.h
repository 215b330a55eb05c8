#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Kestrow::SDK::Extensions::StringExtensions {

bool EqualsIgnoreCase(std::string_view s, std::string_view other);

/// What stands before the first (or last) occurrence of the token; the whole text when it has none.
std::string_view Left(std::string_view s, std::string_view token, bool last = false);
/// What stands after the last (or first) occurrence of the token; nothing when it has none.
std::string_view Right(std::string_view s, std::string_view token, bool last = true);
/// The pieces between any of these characters, without empty ones.
std::vector<std::string_view> Split(std::string_view s, std::string_view separators);
/// Puts something else, or nothing, wherever that stands. An empty text stands nowhere.
std::string ReplaceAll(std::string s, std::string_view what, std::string_view with = {});

}  // namespace Kestrow::SDK::Extensions::StringExtensions
