/*
 * Keeps a switch for each wrapped service, both in a map that the application holds and as a JSON
 * table in Prefs. A proxy calls Add while it initialises, which takes over the saved value; from
 * then on IsEnabled reads only the map, and SetEnabled writes both. The menu lists what is in the
 * map when it opens, so a service that hasn't started yet is missing there.
 */
#include "client/features/admin/integration_settings.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

std::string SettingsKey() { return AdminIntegrationsMenu::GetPropKey("settings"); }

}  // namespace

std::map<std::string, bool>& IntegrationSettings::State() {
    return engine::Application::Current().Get<std::map<std::string, bool>>();
}

engine::Table IntegrationSettings::ReadSavedSettings() {
    // Text that isn't valid JSON, or is JSON but no table, gives an empty table, so each service
    // counts as on again.
    const auto stored = engine::ParseJson(Prefs::Get(SettingsKey(), "{}", true));
    const auto* table = stored ? stored->If<engine::Table>() : nullptr;
    return table ? *table : engine::Table();
}

void IntegrationSettings::Add(const std::string& integration) {
    State()[integration] = Kestrow::SDK::Extensions::HashtableExtensions::Get(ReadSavedSettings(), integration, true);
}

bool IntegrationSettings::IsEnabled(const std::string& integration) {
    const auto found = State().find(integration);
    // A name that hasn't been added is off, although Add itself takes on as the default.
    return found != State().end() && found->second;
}

void IntegrationSettings::SetEnabled(const std::string& integration, bool isEnabled) {
    State()[integration] = isEnabled;
    engine::Table settings = ReadSavedSettings();  // also of those that haven't started in this run
    // Lays the map over the saved table: with A saved as off but not started, and B started and
    // now switched off, both are written as off. Writing the map alone would forget A.
    for (const auto& [name, isOn] : State()) settings.Set(name, isOn);
    Prefs::Set(SettingsKey(), engine::WriteJson(settings).value_or("{}"), true);
}

void AnnounceIntegration(const std::string& name, const std::string& proxyVersion,
                         const IntegrationVersions& versions) {
    const auto version = [&versions](Environment platform) {
        const auto found = versions.find(platform);
        return found == versions.end() ? std::string("unsupported") : found->second;
    };
    KWLog::L(CommonLogCategories::Integrations)(
        "Initializing integration {0}, version {1}\n\tiOS version: {2}\n\tAndroid version: {3}\n", name, proxyVersion,
        version(Environment::Ios), version(Environment::Android));
}

void AdminIntegrationsMenu::Describe(engine::ClassBuilder<AdminIntegrationsMenu>& type) {
    type.Base<AdminMenuWidget>();
}

void AdminIntegrationsMenu::OnOpen() {
    if (IntegrationSettings::All().empty()) rows_.Add("The game speaks with no service of others yet");
    for (const auto& [name, isOn] : IntegrationSettings::All())
        rows_.Add(name).WithSwitch(isOn, engine::Delegate<void(bool)>::Free([name = name](bool isEnabled) {
                                       IntegrationSettings::SetEnabled(name, isEnabled);
                                   }));
}

}  // namespace KestrowLib
