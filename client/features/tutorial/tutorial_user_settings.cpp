#include "client/features/tutorial/tutorial_user_settings.h"

namespace KestrowLib::Settings {

void TutorialUserSettings::Describe(ClassBuilder<TutorialUserSettings>& type) {
    type.With(NameAttribute("tutorial"))
        .With(SettingAttribute(true))
        .Field("step", &TutorialUserSettings::Step)
        .Field("stepInGame", &TutorialUserSettings::StepInGame);
}

}  // namespace KestrowLib::Settings
