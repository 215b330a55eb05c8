#include "client/features/missions/daily/daily_missions_button.h"
#include "client/features/missions/daily/daily_missions_popup.h"
#include "client/features/missions/daily/daily_progress.h"
#include "client/features/missions/notices/mission_notices.h"
#include "client/features/missions/progress/mission_progression.h"
#include "client/features/missions/progress/mission_system.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::MissionNotificationProgressWidget, KestrowLib::Quests::UserMissionsProgressionSettings>();
    using namespace TandrelRudivirod::Presentation::Ui;
    types.Add<DailyMissionsClock, Buttons::DailyMissionsButton, Popups::DailyMissionItem, Popups::DailyMissionsPopup>();
}

/// Missions count whatever happens, whether somebody looks at them or not.
void StartServices() {
    engine::Application::Current().Get<TandrelRudivirod::Application::MissionSystem>().Start();
    TandrelRudivirod::Domain::DailyMissions::DailyMissionsCacheProgress::Get().Start();
    engine::Application::Current().Get<KestrowLib::NotificationsMissionsProgressManager>().Start();
}

}  // namespace

const Subsystem Subsystems::Missions{.addTypes = AddTypes, .startServices = StartServices};
