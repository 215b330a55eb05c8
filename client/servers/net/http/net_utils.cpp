/*
 * Tells which addresses this device has and checks whether a text is one. GetPublicIp returns what
 * is known so far and, when a question is due, sends one whose answer TakeAddress stores for later
 * calls. Both work on one record that the application holds.
 */
#include "client/servers/net/http/net_utils.h"

#include <limits>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project_settings.h"
#include "engine/net/byte_stream.h"

namespace KestrowLib {
namespace {

constexpr int AddressTimeout = 10;
constexpr double SecondsBetweenQuestions = 60;

struct AddressAnswer {
    std::string address = "0.0.0.0";
    // On the clock of engine::RealSeconds. Zero lets the first call ask; infinity, set once an
    // address is known, ends the asking.
    double nextQuestion = 0;
};
AddressAnswer& TheAddress() { return engine::Application::Current().Get<AddressAnswer>(); }

void TakeAddress(const WebResponse& response) {
    // An error leaves the text empty, and so ends in the warning below. White space at the end is
    // removed, so an answer with a line break after the address still counts.
    std::string text = response.HasError() ? std::string() : response.Data();
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.pop_back();
    if (const std::string address = NetUtils::ToIp(text); !address.empty())
        TheAddress() = {address, std::numeric_limits<double>::infinity()};
    else
        KWLog::W(CommonLogCategories::Admin)("Nobody tells this device's public address: {0}",
                                             response.HasError() ? response.Error() : "the answer is none");
}

}  // namespace

/// Not kept: the device may go from one network to another.
std::string NetUtils::GetPrivateIp() { return engine::OwnNetworkAddress(); }

std::string NetUtils::GetPublicIp() {
    const std::string& service = Settings::AdminMenuSettings::Current().AddressService;
    const double now = engine::RealSeconds();
    if (!service.empty() && now >= TheAddress().nextQuestion) {
        // Set before the request goes out, so that calls made while it is under way don't ask
        // again. Asked at second 100, the next try after a failure comes at 160 or later.
        TheAddress().nextQuestion = now + SecondsBetweenQuestions;
        // A service that starts with a slash is a path on the game's own host.
        HTTPClient::GetStatic(service.starts_with('/') ? ProjectSettings::GetGameHost() + service : service,
                              HTTPClient::Completion::Free(&TakeAddress), AddressTimeout);
    }
    return TheAddress().address;
}

std::string NetUtils::ToIp(const std::string& text, const std::string& defaultAddress) {
    return engine::IsNetworkAddress(text) ? text : defaultAddress;
}

}  // namespace KestrowLib
