#include "client/shell/boot/app_services.h"

#include "client/base/core/diagnostics/loggers.h"
#include "client/shell/boot/open_neighbours.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Services::App {

void IAppEventService::Describe(engine::ClassBuilder<IAppEventService>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<AppEventService>());
}

void BaseAppService::Describe(engine::ClassBuilder<BaseAppService>& type) {
    type.Implements<IAppService>().Inject(&BaseAppService::connection_);
}

void BaseAppService::Startup() {
    AppActor::Instance();  // none outside the game
    Game::Loggers::Initialize();
}

void BaseAppService::Entry() {
    if (engine::Application::IsPlaying()) connection_->Initialize();
    KestrowLib::LogOpenNeighbours();
}

void AppActor::Describe(engine::ClassBuilder<AppActor>& type) { type.Inject(&AppActor::appEvents_); }

}  // namespace Kestrow::SDK::Services::App
