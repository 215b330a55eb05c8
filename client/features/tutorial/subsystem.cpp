#include "client/subsystems.h"

#include "client/features/tutorial/hide_object_on_tutorial.h"
#include "client/features/tutorial/tutorial_manager.h"
#include "client/features/tutorial/tutorial_user_settings.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace Kestrow::SDK::Tutorial;
    types.Add<TutorialView, TutorialStep, KestrowLib::Settings::TutorialUserSettings>();
    types.Add<TandrelRudivirod::Presentation::HideObjectOnTutorial>();
}

void StartServices() { engine::Application::Current().Get<TandrelRudivirod::Application::TutorialManager>().Start(); }

}  // namespace

const Subsystem Subsystems::Tutorial{.addTypes = AddTypes, .startServices = StartServices};
