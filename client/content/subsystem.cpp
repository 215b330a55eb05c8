/*
 * Registers the locale settings, the localized sprite and the font loader as types, and binds the
 * localization service to LocalesAdapter. Code that needs texts can ask for ILocalizationService
 * without knowing the adapter.
 */
#include "client/content/texts/locale_font_loader.h"
#include "client/content/texts/locale_settings.h"
#include "client/content/texts/locales_adapter.h"
#include "client/content/texts/localized_sprite.h"
#include "client/core/ioc/bucket.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::Settings::Project::LocaleSettings, LocalizedSprite,
              Kestrow::SDK::Localization::LocaleFontLoader>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<Kestrow::SDK::Core::Localization::ILocalizationService, KestrowLib::LocalesAdapter>();
}

}  // namespace

const Subsystem Subsystems::Content{.addTypes = AddTypes, .addServices = AddServices};
