#pragma once

#include "client/base/core/game_names.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/shell/choice_row.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// The choice of the rules for the next match, also for one that the player sets up: where the server's settings offer
/// the rules as modes, that one becomes the current.
class RulesChoice : public Actor {
public:
    static void Describe(ClassBuilder<RulesChoice>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    static bool IsLudoWanted();
    void OnChosen(int index);

    ServiceBridge<Domain::GameFramework::IGameModeLoader> rules_;
    Ref<ChoiceRow> row_;
};

/// While there is no connection nothing can be played: says so, and keeps the player from trying.
class LineNotice : public Actor {
public:
    static void Describe(ClassBuilder<LineNotice>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void OnConnected() { Open(true); }
    void OnLost() { Open(false); }
    void Open(bool isConnected);

    Ref<engine::CanvasGroup> tables_;
    Ref<SceneObject> notice_;
};

}  // namespace TandrelRudivirod::Presentation
