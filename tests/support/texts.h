#pragma once

#include "client/content/texts/locales.h"
#include "client/core/ioc/active_container.h"
#include "client/settings/project_settings_manager.h"

namespace test_support {

/// Has the screens of a test show the game's own texts, in English unless told otherwise. The application needs the
/// packaged files of the game, the container the services of the settings.
inline void ShowTexts(const char* culture = "en_GB") {
    engine::Culture::SetCurrent(engine::Culture::Find(culture).value());
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IProjectSettingsManager>()->InitializeSettings();
    KestrowLib::Locales::Instance().InitLocales();
}

}  // namespace test_support
