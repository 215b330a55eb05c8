#include "sandbox/backend/social_accounts.h"

#include <random>

#include "sandbox/backend/signature.h"

namespace sandbox {

namespace {

constexpr const char* OnceOnly = "google-play";

}  // namespace

SocialAccounts::SocialAccounts() {
    std::random_device random;
    for (int i = 0; i < 8; ++i) key_ += std::to_string(random());
}

std::string SocialAccounts::Sign(const std::string& network, const std::string& person) {
    const std::string said = person + "." + std::to_string(++lastCode_);
    return said + "." + SignatureOf(key_, network + "/" + said);
}

std::string SocialAccounts::Check(const std::string& network, const std::string& token) {
    const std::size_t end = token.rfind('.');
    if (end == token.npos || token.substr(end + 1) != SignatureOf(key_, network + "/" + token.substr(0, end)))
        return {};
    if (network == OnceOnly && !used_.insert(token).second) return {};
    return network + ":" + token.substr(0, token.find('.'));
}

}  // namespace sandbox
