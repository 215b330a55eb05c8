#include "client/servers/settings/server/tutorial_server_settings.h"

namespace KestrowLib::Settings {

void StepConfigs::Describe(ClassBuilder<StepConfigs>& type) {
    type.Field("uid", &StepConfigs::Uid)
        .Field("delay", &StepConfigs::Delay)
        .Field("last_step", &StepConfigs::LastUIStep)
        .Field("condition_eval", &StepConfigs::ConditionEvalMethod)
        .Field("actions", &StepConfigs::HashActions)
        .Field("conditions", &StepConfigs::HashConditions);
}

void TutorialServerSettings::Describe(ClassBuilder<TutorialServerSettings>& type) {
    type.With(NameAttribute("tutorial_settings"))
        .With(SettingAttribute())
        .Field("stepconfigs", &TutorialServerSettings::TutorialConfigs)
        .Field("categories", &TutorialServerSettings::Categories);
}

/// A mission that has begun as one of them stays one, whatever the server says later.
void TutorialServerSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    tutorialCategories_.insert(Categories.begin(), Categories.end());
}

bool TutorialServerSettings::IsOfTutorial(const std::string& category) const {
    return tutorialCategories_.contains(category);
}

}  // namespace KestrowLib::Settings
