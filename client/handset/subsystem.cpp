/*
 * Gives the subsystem's record two functions: one registers the popups and widgets of this folder,
 * the other sets up its services and starts the menu destinations.
 */
#include "client/core/ioc/bucket.h"
#include "client/handset/deep_linking_service.h"
#include "client/handset/menu_destinations.h"
#include "client/handset/more_games.h"
#include "client/handset/screenshot_sharing.h"
#include "client/handset/terms_of_service.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<PopupMoreGames, MoreGamesWidget, PopupShareScreenshot, WidgetButtonScreenshot>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    // The result isn't used; the call is made only for its effect on the application.
    engine::Application::Current().Get<Kestrow::SDK::Services::DeepLinking::DeepLinkingService>();
    services.Add<KestrowLib::ITermsOfService, KestrowLib::TermsOfService>(false);
    KestrowLib::MenuDestinations::Start();
}

}  // namespace

const Subsystem Subsystems::Handset{.addTypes = AddTypes, .addServices = AddServices};
