/*
 * Reads the "campaigns" group and derives from its list of decision points a map from decision to
 * usages, so that a lookup needs no search of the list. The map is no described field: it is
 * rebuilt at each Deserialize and does not follow later changes of the list.
 */
#include "client/servers/settings/server/campaigns_server_settings.h"

namespace KestrowLib::Settings {

void CampaignsServerSettings::Deserialize(const engine::Table& hash) {
    // The base has to run first, since it fills the list that the loop reads.
    SettingsGroup::Deserialize(hash);
    // Without this, decisions of an earlier load would stay. Entries "A" with 1 and then "A" with
    // 3 leave 3.
    usagesByDecision_.clear();
    for (const UniqueDecisionPoint& point : UniqueDecisionPoints)
        if (point.Decision != "NONE") usagesByDecision_[point.Decision] = point.Usages;
}

void CampaignOptions::Describe(ClassBuilder<CampaignOptions>& type) {
    type.Field("seconds_between_campaigns", &CampaignOptions::SecondsBetweenCampaigns)
        .Field("use_v2", &CampaignOptions::UseV2)
        .Field("v2_url", &CampaignOptions::V2Url)
        .Field("test_ab_v2", &CampaignOptions::TestABV2);
}

void UniqueDecisionPoint::Describe(ClassBuilder<UniqueDecisionPoint>& type) {
    type.Field("decision", &UniqueDecisionPoint::Decision).Field("usages", &UniqueDecisionPoint::Usages);
}

void CampaignsServerSettings::Describe(ClassBuilder<CampaignsServerSettings>& type) {
    type.With(NameAttribute("campaigns"))
        .With(SettingAttribute())
        .Field("options", &CampaignsServerSettings::Options)
        .Field("unique_decision_points", &CampaignsServerSettings::UniqueDecisionPoints);
}

}  // namespace KestrowLib::Settings
