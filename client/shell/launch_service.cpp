#include "client/shell/launch_service.h"

#include "client/content/texts/locales.h"
#include "client/core/jobs/task_runner.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Application {

void LaunchService::Launch(engine::Delegate<void()> onFinished) {
    KestrowLib::TaskRunner::Instance();  // other threads may bring it work from now on
    KestrowLib::Traveler::Instance();    // follows the player from the first room on
    KestrowLib::Locales::Instance().InitLocales();
    engine::Application::Current().Scenes().LoadNow("LobbyScene");
    onFinished();
}

}  // namespace TandrelRudivirod::Application
