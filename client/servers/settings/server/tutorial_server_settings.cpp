#include "client/servers/settings/server/tutorial_server_settings.h"

#include <algorithm>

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

bool TutorialServerSettings::IsOfTutorial(const std::string& category) const {
    return std::ranges::find(Categories, category) != Categories.end();
}

}  // namespace KestrowLib::Settings
