#pragma once

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/settings/project_settings_manager.h"

namespace test_support {

/// Has the screens of a test show the game's own texts, in English unless told otherwise. The application needs the
/// packaged files of the game, the container the services of the settings.
inline void ShowTexts(const std::string& culture = "en_GB") {
    engine::Culture::SetCurrent(engine::Culture::Find(culture).value());
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IProjectSettingsManager>()->InitializeSettings();
    using KestrowLib::IProjectSettings;
    IProjectSettings* const project = IProjectSettings::HasCurrent() ? &IProjectSettings::Current() : nullptr;
    IProjectSettings::SetCurrent(nullptr);  // without a back office nobody asks it for newer texts
    KestrowLib::Locales::Instance().InitLocales();
    IProjectSettings::SetCurrent(project);
}

}  // namespace test_support
