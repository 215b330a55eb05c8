#pragma once

#include <string_view>

#include "client/base/core/neighbours/i_deep_linking_service.h"

namespace Kestrow::SDK::Services::DeepLinking {

/// Reads the links that the system hands to the program, from its start on.
class DeepLinkingService : public KestrowLib::IDeepLinkingService {
public:
    DeepLinkingService();

    std::optional<KestrowLib::DeepLink> CurrentDeepLink() const override { return link_; }
    void SetPromo(const std::string& promo) override {
        link_.Promo = promo;
        isSentToGameServer_ = false;
    }
    void ClearPromo() override { link_.Promo.reset(); }
    void ClearFriendLink() override { link_.FriendLink.reset(); }
    bool SentToGameServer() const override { return isSentToGameServer_; }
    void SetSentToGameServer(bool isSent) override { isSentToGameServer_ = isSent; }

    /// Links of advertisers and of social networks wrap another one, which counts. What is no address gives an empty
    /// link.
    static KestrowLib::DeepLink Read(std::string_view text);

private:
    void OnLinkActivated(const std::string& text);

    KestrowLib::DeepLink link_;
    bool isSentToGameServer_ = false;
};

}  // namespace Kestrow::SDK::Services::DeepLinking
