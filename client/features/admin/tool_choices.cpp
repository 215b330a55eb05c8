/*
 * Sums up in one line which admin choices differ from the delivered state, and puts them back.
 * Describe and Reset go through the same groups, so a new kind of choice needs a place in both.
 */
#include "client/features/admin/tool_choices.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/admin/account_menus.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/features/admin/general_menu.h"
#include "client/features/admin/integration_settings.h"
#include "client/features/admin/tester_menus.h"
#include "client/servers/settings/server/feature_flag_settings.h"
#include "client/servers/settings/server/feature_service.h"

namespace KestrowLib::ToolChoices {

std::string Describe() {
    std::vector<std::string> changes = AdminGameMenu::Changes();
    const auto add = [&changes](bool isChanged, const char* name) {
        if (isChanged) changes.push_back(name);
    };
    const auto isOff = [](const auto& integration) { return !integration.second; };
    add(AdminStoreMenu::UsePurchaseFailed() || AdminStoreMenu::UseTestPurchase(), "purchases");
    add(std::ranges::any_of(IntegrationSettings::All(), isOff), "integrations");
    add(AdminQaMenu::HasChanges(), "matches");
    const auto* const features = Settings::FeatureFlagUserSettings::Instance();
    // Without user settings no feature counts as switched. Otherwise it is enough that they hold
    // its name, whatever the value.
    const auto isSwitched = [features](const Settings::Feature& known) {
        return features && features->FeatureExists(known.FeatureName());
    };
    add(std::ranges::any_of(Settings::FeatureFlagServerSettings::Current().Features(), isSwitched), "features");
    add(!KWLog::EnabledCategories().empty(), "log");
    std::string text;
    // The first change brings the heading, later ones a comma: "purchases" and "log" give "Not as
    // delivered: purchases, log".
    for (const std::string& change : changes) text += (text.empty() ? "Not as delivered: " : ", ") + change;
    return text.empty() ? "All is as it was delivered" : text;
}

void Reset() {
    AdminGameMenu::ResetChoices();
    AdminStoreMenu::ResetChoices();
    AdminQaMenu::ResetChoices();
    // Goes over a copy, because SetEnabled may change the map during the loop.
    for (const auto& [integration, isOn] : std::map(IntegrationSettings::All()))
        if (!isOn) IntegrationSettings::SetEnabled(integration, true);
    IOC::ActiveContainer::Resolve<Settings::IFeatureService>()->Reset();
    KWLog::DisableAll();
    // With no category enabled, the next login of an administrator calls UseLastProfile, so the
    // profile has to go together with the categories.
    if (auto* const settings = Settings::DebugUserSettings::Instance()) settings->ForgetProfile();
}

}  // namespace KestrowLib::ToolChoices
