#include "client/base/core/ioc/bucket.h"
#include "client/features/adverts/ad_service.h"
#include "client/features/adverts/ad_stats.h"
#include "client/features/adverts/advertising_id.h"
#include "client/features/adverts/aero_box.h"
#include "client/features/adverts/aero_widget.h"
#include "client/features/adverts/popup_watch_video.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

using namespace KestrowLib;

void AddTypes(engine::TypeRegistry& types) {
    types.Add<AdStatsUserSettings, AeroManager, AeroWidget, AeroWidgetCanvas, AeroWidgetContainer, PopupWatchVideo>();
}

void AddServices(IOC::BucketBuilder& services) { services.Add<IAdvertisingIdService, AdvertisingIdService>(); }

/// The network takes its time, and every video counts.
void StartServices() {
    engine::Application::Current().Get<AdUsageTracker>().Start();
    AdService::Current().Start();
}

}  // namespace

const Subsystem Subsystems::Adverts{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
