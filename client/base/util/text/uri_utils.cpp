/*
 * Escapes and unescapes addresses, reads their queries and finds the base address of static
 * content. The escaping functions differ in what they leave alone: EscapeDataString and
 * EscapeUriString share one loop with different lists, while EscapeWhatIsLeft hands over single
 * characters. TryParseQueryArgs works on the query that Uri::Parse left escaped.
 */
#include "client/base/util/text/uri_utils.h"

#include <cctype>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_configuration_settings_provider.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/console/console.h"

namespace Kestrow::SDK::UriExtensions::UriUtils {
namespace {

constexpr std::string_view Unreserved = "-._~", Reserved = ":/?#[]@!$&'()*+,;=";

// Works byte by byte, so a letter such as é, two bytes in UTF-8, becomes two escapes. The test for
// 0x80 keeps such bytes away from isalnum, whose answer depends on the locale.
std::string Escape(std::string_view text, std::string_view kept) {
    std::string out;
    for (const char c : text) {
        const auto byte = std::uint8_t(c);
        if (byte < 0x80 && (std::isalnum(byte) || kept.find(c) != kept.npos))
            out += c;
        else
            out += "%" + Converters::HexConverter::ToString({&c, 1});
    }
    return out;
}

int DigitValue(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    const int letter = std::toupper(std::uint8_t(c));
    return letter >= 'A' && letter <= 'F' ? letter - 'A' + 10 : -1;
}

}  // namespace

std::string GetCDNUrl() {
    return KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IGameConfigurationSettingsProvider>()
        ->StaticContentServerUrl();
}

std::string GetCDNRoot() {
    std::string server = GetCDNUrl();
    while (server.ends_with('/')) server.pop_back();
    return server;
}

std::optional<Uri> TryParseUri(std::string_view uri) {
    if (uri.empty()) return {};
    auto parsed = Uri::Parse(uri);
    if (!parsed) engine::LogWarning("'" + std::string(uri) + "' is no absolute address");
    return parsed;
}

// Splits first and unescapes afterwards, so that an escaped mark divides nothing: "a=1%262" gives
// the key "a" with the value "1&2".
std::map<std::string, std::string> TryParseQueryArgs(const Uri& uri, bool unescape) {
    const auto read = [&](std::string_view text) { return unescape ? UnescapeUriString(text) : std::string(text); };
    std::map<std::string, std::string> arguments;
    for (const std::string_view piece : Extensions::StringExtensions::Split(uri.query, "&")) {
        // "a=" is a pair with an empty value; "a" and "a=b=c" only reach the log.
        const std::size_t equals = piece.find('=');
        if (equals != piece.npos && piece.find('=', equals + 1) == piece.npos)
            arguments[read(piece.substr(0, equals))] = read(piece.substr(equals + 1));
        else
            Diagnostics::CoreLogger::Core().Debug()("UriUtils.TryParseQueryArgs: not a key-value pair: {0}", piece);
    }
    return arguments;
}

std::string UnescapeUriString(std::string_view str) {
    std::string out;
    for (std::size_t i = 0; i < str.size(); ++i) {
        // Both digits must lie within the text, so "100%" and "%4" at the end stay as they are.
        const int high = str[i] == '%' && i + 2 < str.size() ? DigitValue(str[i + 1]) : -1;
        const int low = high >= 0 ? DigitValue(str[i + 2]) : -1;
        if (low >= 0) {
            // "%2B" is 2 * 16 + 11 = 43, a plus. It goes straight to the output, so the rule that
            // turns "+" into a blank doesn't touch it.
            out += char(high * 16 + low);
            i += 2;
        } else {
            out += str[i] == '+' ? ' ' : str[i];
        }
    }
    return out;
}

std::string EscapeDataString(std::string_view str) { return Escape(str, Unreserved); }
// The percent sign is in neither list, so text that is already escaped gets escaped again: "%20"
// becomes "%2520".
std::string EscapeUriString(std::string_view str) {
    return Escape(str, std::string(Unreserved) + std::string(Reserved));
}

std::string EscapeWhatIsLeft(std::string_view address) {
    constexpr std::string_view Impossible = " \"<>\\^`{|}";
    std::string escaped;
    for (const char c : address) {
        // The percent sign counts as plain here, so "a b%20c" becomes "a%20b%20c".
        const bool isPlain = std::uint8_t(c) > ' ' && std::uint8_t(c) < 0x7f && Impossible.find(c) == Impossible.npos;
        escaped += isPlain ? std::string(1, c) : EscapeDataString({&c, 1});
    }
    return escaped;
}

}  // namespace Kestrow::SDK::UriExtensions::UriUtils
