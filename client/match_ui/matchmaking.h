#pragma once

#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/match/composition/game_mode_controller.h"
#include "client/net/facade/i_game_server_client.h"

namespace TandrelRudivirod::Presentation {

/// The wait for the other players: tells the server that this client is ready, and hides when all are. Whoever comes
/// back into a running match sees nothing of it.
class Matchmaking : public Actor {
public:
    static void Describe(ClassBuilder<Matchmaking>& type);

protected:
    void OnStart() override;

private:
    void OnClientReady(const Domain::Signals::ClientReadySignal& signal);
    void Begin();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    Ref<KestrowLib::LocalizedLabel> text_;
    bool hasBegun_ = false;
};

}  // namespace TandrelRudivirod::Presentation
