/*
 * Encrypts text with a pass phrase into Base64 and turns it back. The encoded bytes are 8 random
 * ones followed by the cipher text, and Run uses those 8 both as the salt of the key and as the
 * initial vector. Decrypt therefore has to split them off before it can derive the same key.
 */
#include "client/servers/settings/cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/text/cipher_ext.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;
namespace CipherExt = Kestrow::SDK::Extensions::CipherExt;

constexpr std::size_t BlockSize = 8;
// Texts already encrypted can be read only with the same number of rounds.
constexpr int Rounds = 1000;
using Block = std::array<unsigned char, BlockSize>;

// OpenSSL takes these numbers as they are: 1 encrypts, 0 decrypts.
enum class Direction { Decrypt = 0, Encrypt = 1 };

// The OpenSSL calls used here return 1 for success; 0 and negative results both count as failures.
void Check(int result) {
    if (result != 1) throw engine::EngineException("The text doesn't fit the cipher");
}

/// The library has plain DES only among the algorithms that it no longer offers by default. Three rounds of it with one
/// key, there and back and there again, are the same.
std::array<unsigned char, 3 * BlockSize> DeriveKey(std::string_view passPhrase, const Block& salt) {
    std::array<unsigned char, 3 * BlockSize> key;
    Check(PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), int(passPhrase.size()), salt.data(), int(salt.size()), Rounds,
                                 BlockSize, key.data()));
    // Bytes 0 to 7 are repeated as 8 to 15 and 16 to 23, each copied from the block before.
    for (std::size_t i = BlockSize; i < key.size(); ++i) key[i] = key[i - BlockSize];
    return key;
}

std::string Run(Direction direction, std::string_view text, std::string_view passPhrase, const Block& vector) {
    // The pointer frees the context also when one of the checks throws.
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    const auto key = DeriveKey(passPhrase, vector);
    // Padding adds 1 to 8 bytes, so the output needs one block more than the input: 16 bytes
    // become 24.
    std::string result(text.size() + BlockSize, '\0');
    auto* const out = reinterpret_cast<unsigned char*>(result.data());
    int size = 0, rest = 0;
    Check(EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, key.data(), vector.data(), int(direction)));
    Check(EVP_CipherUpdate(context.get(), out, &size, reinterpret_cast<const unsigned char*>(text.data()),
                           int(text.size())));
    // Writes the last block behind what is already there. When decrypting, it also checks the
    // padding and fails if that is wrong.
    Check(EVP_CipherFinal_ex(context.get(), out + size, &rest));
    result.resize(std::size_t(size + rest));
    return result;
}

}  // namespace

std::string Cipher::Encrypt(std::string_view plainText, std::string_view privateKey) try {
    // Empty input isn't an error: it gives an empty text, with nothing logged.
    if (plainText.empty() || privateKey.empty()) return {};
    Block vector;
    Check(RAND_bytes(vector.data(), int(vector.size())));
    return CipherExt::ToBase64(std::string(vector.begin(), vector.end()) +
                               Run(Direction::Encrypt, plainText, privateKey, vector));
} catch (...) {
    CoreLogger::Crypto().Fatal(std::current_exception())("Failed to Encrypt string");
    throw;
}

std::string Cipher::Decrypt(std::string_view cipherText, std::string_view privateKey) try {
    if (cipherText.empty() || privateKey.empty()) return {};
    const std::string bytes = CipherExt::FromBase64(cipherText);
    Block vector{};
    // With fewer than 8 bytes the vector is filled up with zeros and no cipher text is left, which
    // makes Run throw.
    const std::size_t start = std::min(bytes.size(), BlockSize);
    std::copy_n(bytes.begin(), start, vector.begin());
    std::string text = Run(Direction::Decrypt, std::string_view(bytes).substr(start), privateKey, vector);
    // Drops a UTF-8 byte order mark, which would otherwise stay in front of the text.
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    return text;
} catch (...) {
    CoreLogger::Crypto().Fatal(std::current_exception())("Failed to Decrypt string");
    throw;
}

// Empty input counts as success with an empty text. On failure plainText is cleared, and Decrypt
// has already logged the error.
bool Cipher::TryDecrypt(std::string_view cipherText, std::string_view privateKey, std::string& plainText) {
    try {
        plainText = Decrypt(cipherText, privateKey);
        return true;
    } catch (const std::exception&) {
        plainText.clear();
        return false;
    }
}

}  // namespace KestrowLib
