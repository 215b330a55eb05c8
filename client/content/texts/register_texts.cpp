/*
 * Makes the text types known to the engine's type registry and, separately, binds the localization
 * interface to LocalesAdapter in whichever bucket builder the caller passes in.
 */
#include "client/content/texts/register_texts.h"

#include "client/content/texts/locale_settings.h"
#include "client/content/texts/locales_adapter.h"
#include "client/content/texts/localized_label.h"
#include "client/core/ioc/bucket.h"

void RegisterTextTypes() {
    engine::TypeRegistry::Instance().Add<KestrowLib::Settings::Project::LocaleSettings, KestrowLib::LocalizedLabel>();
}

void RegisterTextServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<Kestrow::SDK::Core::Localization::ILocalizationService, KestrowLib::LocalesAdapter>();
}
