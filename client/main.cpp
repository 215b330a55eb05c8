#include "client/core/diagnostics/kw_log.h"
#include "client/core/diagnostics/loggers.h"
#include "client/core/ioc/active_container.h"
#include "client/core/ioc/loader.h"
#include "client/settings/prefs.h"
#include "client/settings/project_settings.h"
#include "client/settings/start_settings.h"
#include "client/subsystems.h"
#include "engine/app/application.h"
#include "engine/app/main_loop.h"

namespace {

void LoadServices() {
    const std::string& name = KestrowLib::ProjectSettings::SubsystemLoaderClass();
    const engine::Type* type = engine::TypeRegistry::Instance().Find(name);
    const auto loader = type ? std::dynamic_pointer_cast<KestrowLib::IOC::Loader>(type->Create()) : nullptr;
    if (!loader) throw engine::EngineException("The project settings name no loader of services: " + name);
    loader->Load();
}

}  // namespace

int main(int argc, char** argv) {
    engine::ProgramOptions options;
    int exitCode = 0;
    if (!options.Read(argc, argv, exitCode)) return exitCode;
    RegisterTypes();
    return engine::RunProgram(
        options, "Rudivirod",
        [] {
            KestrowLib::ProjectSettings::MakeCurrent();
            Kestrow::Game::Loggers::Initialize();
            KestrowLib::KWLog::Init();
            LoadServices();
            KestrowLib::StartSettings();
            KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IOC::ILaunchService>()->Launch({});
        },
        [] {
            KestrowLib::Prefs::Save(true);
            engine::Application::Current().Scenes().Clear();  // with their services still there
            KestrowLib::IOC::ActiveContainer::RemoveAll();
        });
}
