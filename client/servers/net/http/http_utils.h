#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Addresses and their queries in pieces. MiscExt::BuildURL makes whole ones.
namespace KestrowLib::HttpUtils {

/// Names with all their values, in order.
using NameValueCollection = std::vector<std::pair<std::string, std::vector<std::string>>>;

/// Pieces without "=" are left out. "+" stays a plus.
NameValueCollection ParseQueryString(std::string_view query);
/// With a leading "?"; empty when there are no values.
std::string ToQueryString(const NameValueCollection& values);
/// With exactly one slash between the pieces.
std::string JoinUri(std::string uri, const std::vector<std::string>& segments);

/// For the log: letters to the help desk carry what players wrote, and who they are, in their queries.
std::string HidePrivateQuery(const std::string& url);

}  // namespace KestrowLib::HttpUtils
