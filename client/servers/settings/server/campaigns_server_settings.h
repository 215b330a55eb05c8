#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct CampaignOptions : Record<CampaignOptions> {
    float SecondsBetweenCampaigns = 0;
    bool UseV2 = true;
    std::string V2Url = "html5/campaigns/mobile.html";
    bool TestABV2 = true;

    static void Describe(ClassBuilder<CampaignOptions>& type);
};

/// A moment of the game at which campaigns appear only so many times.
struct UniqueDecisionPoint : Record<UniqueDecisionPoint> {
    std::string Decision;
    std::int32_t Usages = 1;

    static void Describe(ClassBuilder<UniqueDecisionPoint>& type);
};

struct CampaignsSettingsChangedEvent : BaseSettingsChangedEvent<class CampaignsServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class CampaignsServerSettings : public SettingsGroup<CampaignsServerSettings, CampaignsSettingsChangedEvent> {
public:
    CampaignOptions Options;
    std::vector<UniqueDecisionPoint> UniqueDecisionPoints;

    /// By the names of the decision points; of two with one name the later counts.
    const std::map<std::string, std::int32_t>& UsagesByDecision() const { return usagesByDecision_; }

    void Deserialize(const engine::Table& hash) override;
    static void Describe(ClassBuilder<CampaignsServerSettings>& type);

private:
    std::map<std::string, std::int32_t> usagesByDecision_;
};

}  // namespace KestrowLib::Settings
