#include "sandbox/backend/social_accounts.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <random>

namespace sandbox {

namespace {

constexpr const char* OnceOnly = "google-play";

}  // namespace

SocialAccounts::SocialAccounts() {
    std::random_device random;
    for (int i = 0; i < 8; ++i) key_ += std::to_string(random());
}

std::string SocialAccounts::SignatureOf(const std::string& text) const {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), key_.data(), int(key_.size()), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
         digest, &size);
    std::string signature;
    for (unsigned i = 0; i < size; ++i) {
        constexpr char Digits[] = "0123456789abcdef";
        signature.append({Digits[digest[i] >> 4], Digits[digest[i] & 15]});
    }
    return signature;
}

std::string SocialAccounts::Sign(const std::string& network, const std::string& person) {
    const std::string said = person + "." + std::to_string(++lastCode_);
    return said + "." + SignatureOf(network + "/" + said);
}

std::string SocialAccounts::Check(const std::string& network, const std::string& token) {
    const std::size_t end = token.rfind('.');
    if (end == token.npos || token.substr(end + 1) != SignatureOf(network + "/" + token.substr(0, end))) return {};
    if (network == OnceOnly && !used_.insert(token).second) return {};
    return network + ":" + token.substr(0, token.find('.'));
}

}  // namespace sandbox
