#pragma once

#include "client/core/behaviour/actor.h"
#include "client/core/ioc/service_bridge.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/shell/choice_row.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// The choice of a game and a table, while there is a connection to play over. Stands in until the lobby is built.
class StartMenu : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<StartMenu>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void OnConnected() { Open(true); }
    void OnLost() { Open(false); }
    void Open(bool isConnected);
    void OnPlay();
    engine::Task<> Play(Domain::Requests::PlayGameRequestData wish);

    KestrowLib::IOC::ServiceBridge<Domain::Requests::IPlayGameRequest> request_;
    engine::Ref<engine::CanvasGroup> menu_;
    engine::Ref<engine::SceneObject> problem_;  ///< seen while there is no connection
    engine::Ref<ChoiceRow> games_;
    engine::Ref<ChoiceRow> tables_;
    engine::Ref<engine::TapButton> play_;
};

}  // namespace TandrelRudivirod::Presentation
