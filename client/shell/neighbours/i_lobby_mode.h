#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/react/event.h"
#include "engine/net/game_server_object.h"

namespace TandrelRudivirod::Domain {

/// The lobby for the whole run: what the game server tells in it, and where in it the player is.
///   lobby_->PaymentReceived.AddListener<&Shop::OnPayment>(this);     // void OnPayment(const
///   engine::GameServerObject&)
/// Each event carries the object that the server sent. Without such a service nothing is heard and nothing sent.
class ILobbyMode : public KestrowLib::IOC::IService {
public:
    using Payload = engine::GameServerObject;
    using PayloadEvent = Kestrow::SDK::React::Event<const Payload&>;
    /// The tabs of the lobby.
    enum class SceneTypes : std::int32_t { Home, Pets, Shop, Inventory, Social, Game };

    static void Describe(engine::ClassBuilder<ILobbyMode>& type);
    ~ILobbyMode() override = 0;
    /// For those who don't take their services from the container.
    static ILobbyMode& Current();

    /// The player has reached another level: "ben" lists what that brings, see LevelUp.
    PayloadEvent LevelUpReceived;
    /// What money is sold, for the whole lobby: answers for one zone go to who asked.
    PayloadEvent CurrencyPacksReceived;
    /// A payment of the player was credited.
    PayloadEvent PaymentReceived;

    /// The match that the player is in is the first one, with help.
    bool IsInTutorialGame = false;
    /// The tab that shows.
    SceneTypes CurrentSceneType = SceneTypes::Home;

    virtual bool IsTutorialActive() const { return IMatchTutorial::Current().IsTutorialActive(); }

    virtual std::int64_t GetPlayerKestrowId() const { return 0; }
    virtual std::string GetPlayerNickName() const { return {}; }

    // Requests, whose answers come as events.

    virtual void RequestUserProfile(std::int64_t /*user*/, const std::optional<std::string>& /*zone*/ = {}) {}
    virtual void RequestIfHasReward(const std::string& /*action*/, std::int32_t /*usages*/) {}
    /// By the wire number of the currency, and the payment platform of this build unless another method is named.
    virtual void RequestCurrencyPacks(std::int32_t /*currency*/, const std::string& /*paymentMethod*/ = {},
                                      const std::string& /*country*/ = {}, const std::string& /*zone*/ = {}) {}
};

}  // namespace TandrelRudivirod::Domain
