#include "client/base/core/ioc/active_container.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"
#include "client/subsystems.h"
#include "engine/app/application.h"
#include "engine/app/main_loop.h"

int main(int argc, char** argv) {
    engine::ProgramOptions options;
    int exitCode = 0;
    if (!options.Read(argc, argv, exitCode)) return exitCode;
    RegisterTypes();
    return engine::RunProgram(
        options, "Rudivirod",
        [] {
            KestrowLib::ProjectSettings::MakeCurrent();
            const char* first = KestrowLib::ProjectSettings::STARTUP_SCENE_NAME;  // it goes on from there by itself
            if (!engine::Application::Current().Scenes().LoadNow(first))
                throw engine::EngineException("There is no first scene");
        },
        [] {
            KestrowLib::Prefs::Save(true);
            engine::Application::Current().Scenes().Clear();  // with their services still there
            KestrowLib::IOC::ActiveContainer::RemoveAll();
        });
}
