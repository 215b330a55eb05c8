#include "sandbox/backend/signature.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

namespace sandbox {

std::string SignatureOf(const std::string& key, const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
         digest, &size);
    std::string signature;
    for (unsigned i = 0; i < size; ++i) {
        constexpr char Digits[] = "0123456789abcdef";
        signature.append({Digits[digest[i] >> 4], Digits[digest[i] & 15]});
    }
    return signature;
}

}  // namespace sandbox
