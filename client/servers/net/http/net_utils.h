#pragma once

#include <string>

/// Where this device is in the networks. Addresses are numeric, such as "192.168.1.7" or "::1".
namespace KestrowLib::NetUtils {

/// In its own network; "0.0.0.0" where it is in none.
std::string GetPrivateIp();
/// As the world sees it; "0.0.0.0" until somebody has told. Nobody waits for that: the first call asks, see
/// AdminMenuSettings, and later ones have the answer.
std::string GetPublicIp();
/// The text if it is an address, else the default. Names of hosts aren't looked up.
std::string ToIp(const std::string& text, const std::string& defaultAddress = {});

}  // namespace KestrowLib::NetUtils
