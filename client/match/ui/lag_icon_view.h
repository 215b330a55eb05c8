#pragma once

#include "client/base/core/game_names.h"
#include "client/servers/net/transport/i_game_server_transport.h"
#include "engine/render/sprite_renderer.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Presentation {

/// Blinks when the game server answers slowly. Lives on in all scenes, in the corner that they leave free.
class LagIconView : public Kestrow::SDK::Behaviour::ActorBase<Kestrow::SDK::Behaviour::PersistentActor> {
public:
    static void Describe(ClassBuilder<LagIconView>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void ShowLagNotification();
    engine::Task<> Blink();

    ServiceBridge<KestrowLib::IGameServerTransport> server_;
    Ref<engine::SpriteRenderer> lagIcon_;
    float loopDurationSeconds_ = 0.5f;
    int loopCount_ = 4;
    bool isShowing_ = false;
};

}  // namespace TandrelRudivirod::Presentation
