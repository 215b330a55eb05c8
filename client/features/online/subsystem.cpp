#include "client/base/core/ioc/bucket.h"
#include "client/features/online/analytics/kestrow_analytics.h"
#include "client/features/online/cloud/cloud_stand_in.h"
#include "client/features/online/cloud/online_analytics.h"
#include "client/features/online/cloud/online_system_service.h"
#include "client/features/online/deep_linking_service.h"
#include "client/features/online/providers/attribution_provider.h"
#include "client/features/online/providers/player_analytics_library.h"
#include "client/features/online/rating/in_app_rating_provider.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<Kestrow::SDK::Analytics::KestrowAnalytics, KestrowLib::Settings::AttributionBuildSettings>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace Kestrow::SDK;
    using namespace Kestrow::SDK::Services::OnlineSystem;
    services.Add<Cloud::ICloudLibrary, Cloud::CloudStandIn>()
        .Add<Analytics::PlayerAnalytics::IPlayerAnalyticsLibrary, Analytics::PlayerAnalytics::PlayerAnalyticsStandIn>()
        .Add<Analytics::Attribution::IAttributionLibrary, Analytics::Attribution::AttributionStandIn>()
        .Add<KestrowLib::IOnlineSystemService, OnlineSystemService>(false)
        .Add<KestrowLib::IOnlineSystemAnalytics, OnlineSystemAnalytics>(false)
        .Add<IOnlineSystemMessaging, OnlineSystemMessaging>()
        .Add<KestrowLib::IOutsideIds, CloudOutsideIds>(false)
        .Add<KestrowLib::Services::Rating::IReviewManager, KestrowLib::Services::Rating::ReviewStandIn>()
        .Add<KestrowLib::Services::Rating::IInAppRatingProvider,
             KestrowLib::Services::Rating::GooglePlayInAppRatingProvider>()
        .Add<UI::ITouchAnalyticsEventsService, Analytics::TouchAnalyticsEventsService>(false);
}

void StartServices() { engine::Application::Current().Get<Kestrow::SDK::Services::DeepLinking::DeepLinkingService>(); }

}  // namespace

const Subsystem Subsystems::Online{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
