#pragma once

#include <optional>

#include "client/features/game_client/game_client.h"
#include "client/match/board/pets/user_pet_data_provider.h"

namespace TandrelRudivirod::Application {

/// The game client of Rudivirod and Ludo: the lobby opens with the player's missions, and campaigns hear of their pet.
class ZuruvevGameClient : public KestrowLib::GameClient {
public:
    static void Describe(engine::ClassBuilder<ZuruvevGameClient>& type);

    /// Tells the game server once the missions are there, or haven't come in time. A later login takes the place of one
    /// that still waits.
    void RequestClientReady() override;
    void RequestMissions();

    /// The player has seen how much experience their pet has got.
    void OnCurrencyUpdated();
    /// The next time that happens, the missions of the tutorial may have changed.
    bool RequestTutorialMissionsOnCurrencyUpdate = false;

    engine::Table GameDefaultClientData() const override;
    bool IsNewbiePlayer() const override;

protected:
    void OnAwake() override;
    void UserSettingsCompleteSync() override;

private:
    engine::Task<> SendWhenReady(engine::CancellationToken login);
    engine::Task<> AwaitMissions();

    KestrowLib::IOC::ServiceBridge<Domain::Providers::IUserPetDataProvider> userPetDataProvider_;
    engine::CompletionSource<> areMissionsAsked_;  ///< or the game has none
    std::optional<engine::Task<>> missions_;
    engine::CancellationSource login_;
};

}  // namespace TandrelRudivirod::Application
