#pragma once

#include <optional>
#include <string>

namespace engine {

/// An address as the transfer library understands it, so that a decision made here holds for what is sent later: scheme
/// and host in small letters, the port always there, "." and ".." gone from the path.
struct WebAddress {
    std::string scheme;
    std::string host;
    std::string port;
    std::string path;

    /// Nothing for what is no absolute address.
    static std::optional<WebAddress> Parse(const std::string& text);

    /// Scheme, host and port are the same: who may see the one's secrets may see the other's.
    bool HasOriginOf(const WebAddress& other) const;
    /// It is this address or something below it, letter case aside: "https://a.b/api" holds "https://a.b/api/now" but
    /// not "https://a.b/apis".
    bool Holds(const WebAddress& other) const;
    /// This computer itself.
    bool IsLoopback() const;
};

}  // namespace engine
