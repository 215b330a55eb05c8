#include "client/features/missions/progress/mission_progression.h"
#include "client/features/missions/progress/mission_system.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) { types.Add<KestrowLib::Quests::UserMissionsProgressionSettings>(); }

/// Missions count whatever happens, whether somebody looks at them or not.
void StartServices() { engine::Application::Current().Get<TandrelRudivirod::Application::MissionSystem>().Start(); }

}  // namespace

const Subsystem Subsystems::Missions{.addTypes = AddTypes, .startServices = StartServices};
