#include "client/servers/connection/connection_records.h"

namespace KestrowLib {

void KestrowToken::Describe(ClassBuilder<KestrowToken>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("authToken", &KestrowToken::AuthToken, SecretAttribute())
        .Field("validUntil", &KestrowToken::ValidUntil)
        .Field("expiresIn", &KestrowToken::ExpiresIn)
        .Field("tokenType", &KestrowToken::TokenType);
}

}  // namespace KestrowLib
