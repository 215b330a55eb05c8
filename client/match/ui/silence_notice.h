#pragma once

#include "client/base/core/game_names.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace TandrelRudivirod::Presentation {

/// Says in a match that the game server is silent, in place of what the player could do. A few seconds later the
/// connection counts as lost.
class SilenceNotice : public Actor {
public:
    static void Describe(ClassBuilder<SilenceNotice>& type);

protected:
    void OnStart() override;
    void Frame() override;

private:
    ServiceBridge<KestrowLib::IGameServerClient> server_;
    Ref<SceneObject> notice_;
    double lastSign_ = 0;  ///< of life, in game time
};

}  // namespace TandrelRudivirod::Presentation
