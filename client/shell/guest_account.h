#pragma once

#include "client/core/neighbours/i_connection_data_provider.h"
#include "engine/files/files.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Application {

/// Who the player is to the servers while only guests play. Stands in until players can sign in.
class IGuestAccount : public KestrowLib::IConnectionDataProvider {
public:
    static void Describe(engine::ClassBuilder<IGuestAccount>&) {}

    /// Somebody has played as a guest on this device.
    virtual bool IsKnown() const = 0;
    /// Asks the backend for the guest's account and for the game server. False when it doesn't answer.
    virtual engine::Task<bool> SignIn() = 0;
};

/// The guest is known by a secret of this device, kept in the file "guest_secret": whoever copies it to another device
/// plays as the same guest there.
class GuestAccount : public IGuestAccount {
public:
    GuestAccount();

    bool IsKnown() const override { return !secret_.empty(); }
    engine::Task<bool> SignIn() override;

    std::string SessionId() const override { return {}; }
    std::string CountryCode() const override { return {}; }
    std::string KestrowDeviceId() const override { return {}; }
    std::string GetCachedAuthTokenString() const override { return token_; }
    std::shared_ptr<const KestrowLib::GameServerConfiguration> GetCachedGameServerConfiguration() const override {
        return server_;
    }
    std::shared_ptr<const KestrowLib::GameServerCredentials> GetCachedGameServerCredentials() const override {
        return credentials_;
    }

private:
    engine::FileProblem problem_;  ///< with the file of the secret
    std::string secret_;
    std::string token_;
    std::shared_ptr<const KestrowLib::GameServerConfiguration> server_;
    std::shared_ptr<const KestrowLib::GameServerCredentials> credentials_;
};

}  // namespace TandrelRudivirod::Application
