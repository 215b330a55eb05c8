#pragma once

#include <string>
#include <string_view>

namespace KestrowLib {

/// Turns a text into one that can be printed and read only with the pass phrase. Files of earlier builds are written
/// this way, so the form can't change: Base64 of eight random bytes and the DES text, whose key is made of the pass
/// phrase and those bytes. It keeps data from curious eyes and is no protection for secrets worth an attack.
class Cipher {
public:
    /// Empty when the text or the pass phrase is. Throws what goes wrong.
    static std::string Encrypt(std::string_view plainText, std::string_view privateKey);
    /// The same the other way. A wrong pass phrase throws, or gives a text without sense.
    static std::string Decrypt(std::string_view cipherText, std::string_view privateKey);
    /// False, and an empty text, where Decrypt throws.
    static bool TryDecrypt(std::string_view cipherText, std::string_view privateKey, std::string& plainText);
};

}  // namespace KestrowLib
