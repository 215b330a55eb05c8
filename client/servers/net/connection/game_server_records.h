#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/serialization/hashable.h"

// What the backend tells about the game server and the player's account there.

namespace KestrowLib {

struct GameServerConfiguration : Kestrow::SDK::Serialization::Record<GameServerConfiguration> {
    std::int32_t Id = 0;
    /// Its address as a number; the development servers have no name.
    std::string Ip;
    std::string Host;
    std::string Zone;
    std::int32_t Port = 0;
    std::int32_t WebSocketPort = 0;
    std::int32_t WebSocketPortSSL = 0;

    static void Describe(ClassBuilder<GameServerConfiguration>& type);
};

struct GameServerCredentials : Kestrow::SDK::Serialization::Record<GameServerCredentials> {
    std::string Username;
    std::string Password;

    static void Describe(ClassBuilder<GameServerCredentials>& type);
};

struct AuthData : Kestrow::SDK::Serialization::Record<AuthData> {
    std::string idUser;
    std::string AuthType;

    /// 0 when the backend sent no number.
    std::int64_t IdUser() const;

    static void Describe(ClassBuilder<AuthData>& type);
};

/// Whether the account is about to be deleted.
struct AuthExpiration : Kestrow::SDK::Serialization::Record<AuthExpiration> {
    std::string Status = "NONE";
    std::int64_t ExpirationDate = 0;

    static void Describe(ClassBuilder<AuthExpiration>& type);
};

}  // namespace KestrowLib
