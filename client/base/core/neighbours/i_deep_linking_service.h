#pragma once

#include <optional>
#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "client/base/core/react/event.h"

namespace KestrowLib {

/// The link by which the player came into the game: what it holds, or nothing.
struct DeepLink {
    std::optional<std::string> Affiliate;
    std::optional<std::string> Promo;       ///< a gift, until it is opened
    std::optional<std::string> Match;       ///< a room
    std::optional<std::string> FriendLink;  ///< of somebody who wants to be a friend, until he is
    std::optional<std::string> Brand;
    std::optional<std::string> KwCampaign;
};

class IDeepLinkingService : public Neighbour<IDeepLinkingService> {
public:
    virtual std::optional<DeepLink> CurrentDeepLink() const { return std::nullopt; }
    /// As if the player had come by it: the next login tells the game server.
    virtual void SetPromo(const std::string& /*promo*/) {}
    /// Each is used once.
    virtual void ClearPromo() {}
    virtual void ClearFriendLink() {}

    /// A login has told the game server of the link, or is about to. Each link is told once.
    virtual bool SentToGameServer() const { return false; }
    virtual void SetSentToGameServer(bool /*isSent*/) {}

    /// A new link is the current one.
    Kestrow::SDK::React::Event<> OnDeepLinkProcessed;
};

}  // namespace KestrowLib
