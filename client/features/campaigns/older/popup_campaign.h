#pragma once

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/records/server_object.h"

namespace KestrowLib {

class CampaignGenericWidget;

/// What the game server has to say to players of older lobbies: a text with a picture and one button, or up to two
/// packs. It opens by itself once all that it shows is there; what can't be shown goes without having been seen. The
/// game server hears of both. Children: "ButtonClose", "ButtonBuy", "WidgetCampaignGeneric", "WidgetCampaignPack1" and
/// "WidgetCampaignPack2".
class PopupCampaign : public Popup {
public:
    static constexpr int MOST_PACKS = 2;

    static void Describe(engine::ClassBuilder<PopupCampaign>& type);

    /// Makes one in the scene that is on. Ends when the popup is gone.
    static engine::Task<> Show(ServerObject campaign);

    /// Once. `forceOpen`: over other popups.
    void Init(ServerObject campaign, bool forceOpen = false);
    using Popup::Close;
    void Close(bool accepted);

    const ServerObject& Campaign() const { return campaign_; }
    /// What it does; its "id" is that of the campaign.
    const ServerObject& A() const { return action_; }
    std::int32_t Id() const { return action_.GetInt("id", -1); }
    bool IsGeneric() const { return action_.GetBool("gr", false); }

    bool DelayedPreInit() const override { return true; }

private:
    bool ShowGeneric();
    bool ShowPacks();
    void GiveUp(const std::string& why);
    engine::Routine OpenWhenReady();
    void OpenCampaign();

    ServerObject campaign_, action_;
    engine::Ref<CampaignGenericWidget> generic_;
};

/// Shows what the game server lists, one after the other, when the player is free.
class OlderCampaigns : public virtual engine::Tracked {
public:
    static OlderCampaigns& Get();

    /// Listens from now on.
    void Start();
    /// The game server has answered once.
    bool HasList() const { return hasList_; }

private:
    void OnList(const engine::GameServerObject& answer);

    bool hasList_ = false;
};

}  // namespace KestrowLib
