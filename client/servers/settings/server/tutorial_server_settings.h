#pragma once

#include <set>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// What the tutorial does at one step. Actions and conditions are for those who carry them out: their "type" says what
/// else they hold.
struct StepConfigs : Record<StepConfigs> {
    std::string Uid;  ///< of the quest's state
    float Delay = 0;  ///< seconds before the actions
    bool LastUIStep = false;
    std::string ConditionEvalMethod = "And";  ///< or "Or"
    std::vector<engine::Table> HashActions, HashConditions;

    static void Describe(ClassBuilder<StepConfigs>& type);
};

struct TutorialServerSettingsChangedEvent : BaseSettingsChangedEvent<class TutorialServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class TutorialServerSettings : public SettingsGroup<TutorialServerSettings, TutorialServerSettingsChangedEvent> {
public:
    std::vector<StepConfigs> TutorialConfigs;
    std::vector<std::string> Categories;  ///< of the missions that belong to the tutorial

    bool IsOfTutorial(const std::string& category) const;

    void Deserialize(const engine::Table& hash) override;

    static void Describe(ClassBuilder<TutorialServerSettings>& type);

private:
    std::set<std::string> tutorialCategories_;  ///< all that were told in this run
};

}  // namespace KestrowLib::Settings
