/*
 * Names a class that overrides nothing as the service's null implementation, so its ids are the
 * empty defaults of the interface.
 */
#include "client/servers/settings/i_facebook_settings_service.h"

namespace KestrowLib {
namespace {

class NoFacebookSettings : public IFacebookSettingsService {};

}  // namespace

IFacebookSettingsService::~IFacebookSettingsService() = default;

void IFacebookSettingsService::Describe(engine::ClassBuilder<IFacebookSettingsService>& type) {
    type.With(IOC::ServiceAttribute().Null<NoFacebookSettings>());
}

}  // namespace KestrowLib
