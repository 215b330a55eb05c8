#pragma once

#include <string>

namespace engine {

/// Hides what must not be written down: values behind a name that speaks of a token, session, password, authorization,
/// receipt, secret, credential, cookie, signature or key of an interface become "<hidden>", whether they stand in a
/// URL, a header, a form, JSON or plain words. So do passwords in addresses, and signed texts wherever they stand. When
/// in doubt it hides too much.
void MaskSecrets(std::string& line);

}  // namespace engine
