#pragma once

#include "client/servers/net/records/server_object_wrapper.h"

namespace Kestrow::SDK::Services::Campaign {

namespace Models {

/// One of the popups in which guests make the game their own.
struct CampaignCustomGuestConfigModel : KestrowLib::ServerObjectWrapper<CampaignCustomGuestConfigModel> {
    std::int32_t Order = 0;
    bool Enable = false;
    std::string Name;  ///< "change_nickname" or "change_avatar"
    bool HasCloseButton = true;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace Models

namespace Commands {

/// Shows those that are enabled, the lowest order first, each when the one before it is done. The faces to choose from
/// are those of the promotions that the content names.
void CustomiseGuest(const engine::Table& content, const engine::Table& data);

}  // namespace Commands
}  // namespace Kestrow::SDK::Services::Campaign
