#include "client/shell/boot/app_launcher.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/ioc/active_container.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/project_settings_manager.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

struct Launched {
    std::shared_ptr<IOC::Loader> loader;
    bool initialized = false;
};

std::shared_ptr<IOC::Loader> MakeLoader() {
    const std::string& name = ProjectSettings::SubsystemLoaderClass();
    const engine::Type* type = engine::TypeRegistry::Instance().Find(name);
    auto loader = type ? std::dynamic_pointer_cast<IOC::Loader>(type->Create()) : nullptr;
    if (!loader) throw engine::EngineException("The project settings name no loader of services: " + name);
    return loader;
}

}  // namespace

void AppLauncher::Launch(engine::Delegate<void()> onFinished) {
    using Kestrow::SDK::Extensions::SafeInvoke;
    auto& launched = engine::Application::Current().Get<Launched>();
    if (launched.initialized) return SafeInvoke(onFinished);
    launched.loader = MakeLoader();
    launched.loader->Load();
    const auto onLaunched = [&launched, onFinished] {
        IOC::ActiveContainer::Resolve<IProjectSettingsManager>()->InitializeSettings();
        launched.initialized = true;
        SafeInvoke(onFinished);
    };
    IOC::ActiveContainer::Resolve<IOC::ILaunchService>()->Launch(engine::Delegate<void()>::Free(onLaunched));
}

engine::Task<> AppLauncher::LaunchRuntime() {
    engine::CompletionSource<> launched;
    Launch(engine::Delegate<void()>::Free([launched]() mutable { launched.Complete(); }));
    return launched.Task();
}

}  // namespace KestrowLib
