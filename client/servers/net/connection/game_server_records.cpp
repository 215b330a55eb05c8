#include "client/servers/net/connection/game_server_records.h"

#include <charconv>

namespace KestrowLib {

void GameServerConfiguration::Describe(ClassBuilder<GameServerConfiguration>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("id", &GameServerConfiguration::Id)
        .Field("ip", &GameServerConfiguration::Ip)
        .Field("host", &GameServerConfiguration::Host)
        .Field("zone", &GameServerConfiguration::Zone)
        .Field("port", &GameServerConfiguration::Port)
        .Field("webSocketPort", &GameServerConfiguration::WebSocketPort)
        .Field("webSocketPortSSL", &GameServerConfiguration::WebSocketPortSSL);
}

void GameServerCredentials::Describe(ClassBuilder<GameServerCredentials>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("username", &GameServerCredentials::Username)
        .Field("password", &GameServerCredentials::Password, SecretAttribute());
}

void AuthData::Describe(ClassBuilder<AuthData>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("idUser", &AuthData::idUser)
        .Field("authType", &AuthData::AuthType);
}

std::int64_t AuthData::IdUser() const {
    std::int64_t id = 0;
    const char* const end = idUser.data() + idUser.size();
    const auto read = std::from_chars(idUser.data(), end, id);
    return read.ec == std::errc() && read.ptr == end ? id : 0;
}

void AuthExpiration::Describe(ClassBuilder<AuthExpiration>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("status", &AuthExpiration::Status)
        .Field("expirationDate", &AuthExpiration::ExpirationDate);
}

}  // namespace KestrowLib
