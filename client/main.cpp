#include "client/core/diagnostics/kw_log.h"
#include "client/core/diagnostics/loggers.h"
#include "client/core/ioc/active_container.h"
#include "client/register_types.h"
#include "client/settings/prefs.h"
#include "client/settings/project_settings.h"
#include "client/settings/register_settings.h"
#include "client/shell/game_loader.h"
#include "engine/app/main_loop.h"
#include "engine/register_types.h"

int main(int argc, char** argv) {
    engine::ProgramOptions options;
    int exitCode = 0;
    if (!options.Read(argc, argv, exitCode)) return exitCode;
    engine::RegisterEngineTypes();
    RegisterClientTypes();
    return engine::RunProgram(
        options, "Rudivirod",
        [] {
            KestrowLib::ProjectSettings::MakeCurrent();
            Kestrow::Game::Loggers::Initialize();
            KestrowLib::KWLog::Init();
            TandrelRudivirod::Application::GameLoader().Load();
            KestrowLib::StartSettings();
            KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IOC::ILaunchService>()->Launch({});
        },
        [] {
            KestrowLib::Prefs::Save(true);
            KestrowLib::IOC::ActiveContainer::RemoveAll();
        });
}
