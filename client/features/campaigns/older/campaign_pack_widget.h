#pragma once

#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/campaigns/older/popup_campaign.h"

namespace KestrowLib {

/// One thing that a pack holds, with "LabelItemValue" below it. Not seen before it has something to show.
class CampaignPackItemWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<CampaignPackItemWidget>& type);

    void updateItem(const ServerObject& benefit);

protected:
    void OnAwake() override;
};

/// A pack that a campaign sells: "LabelBandText", "LabelDescription", "SpriteStarterImage", what is in it, and
/// "ButtonBuyPack" with "LabelPrice". Coins and credits have "LabelCoinsValue" and "LabelCreditsValue"; the rest goes
/// into "SpriteItem1" to "SpriteItem3", which "LabelItemsDesc" counts.
class CampaignPackWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<CampaignPackWidget>& type);

    /// False when the store doesn't sell it.
    bool Init(PopupCampaign& popup, const ServerObject& pack);

private:
    /// The pack's labels may stand beside it.
    engine::TextRenderer* FindLabel(std::string_view name) const;
    void ShowBenefits(const ServerArray& benefits);
    void Buy();

    engine::Ref<PopupCampaign> popup_;
    Services::InApps::ProductPtr product_;
};

}  // namespace KestrowLib
