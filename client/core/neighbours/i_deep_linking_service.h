#pragma once

#include <optional>
#include <string>

#include "client/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The link by which the player came into the game.
struct DeepLink {
    std::optional<std::string> Affiliate;
    std::optional<std::string> Match;
    std::optional<std::string> Brand;
};

class IDeepLinkingService : public Neighbour<IDeepLinkingService> {
public:
    virtual std::optional<DeepLink> CurrentDeepLink() const { return std::nullopt; }
    /// The game client says so once a login has told the link to the game server.
    virtual bool SentToGameServer() const { return false; }
    virtual void SetSentToGameServer() {}
};

}  // namespace KestrowLib
