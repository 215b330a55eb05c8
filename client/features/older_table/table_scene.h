#pragma once

#include <vector>

#include "client/features/older_table/popup_basic_end_game.h"
#include "client/features/older_table/popup_end_game.h"
#include "client/features/older_table/timer_mecha.h"
#include "client/features/older_table/top_menus.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/servers/net/users/player_follower.h"
#include "client/shell/neighbours/i_notice_place.h"

namespace KestrowLib {

/// An older table that follows a match as the room's variables tell it: who plays and for how long, the points of the
/// rounds, the end. A project plays here when its settings name this scene. Children: "TopMenu", "TimerMecha" and
/// "LocalPlayerBox".
class TableScene : public GameScene, public INoticePlace, public PlayerFollower {
public:
    static void Describe(engine::ClassBuilder<TableScene>& type);

    /// Over the picture in the middle of the table.
    std::optional<engine::Rect> Room() const override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void RegisterServerCommands() override;
    void OnRoomJoin() override;
    void OnReceivedPlayerStatus(const ServerCommand& command) override;
    void OnRoomChangedVariable(const engine::GameServerValue& variable, const std::string& name) override;
    void StartGame() override;
    void StartCounter() override;
    void StopAllPlayerCounters(bool isInitial) override;
    std::vector<std::int32_t> SetRoundPoints() override;
    /// The stakes are paid meanwhile, and the slots may have brought something.
    void OnPlayerChanged(const UserVariables& player, bool animate) override;

private:
    void TellReady();
    void StartWhenReady();
    /// Of a match that goes on already.
    void TakeUpTurn();
    void OnSeatTold(const UserVariables& player, int seat);
    void OnTurnTimer(const engine::GameServerObject& timer);
    void BeginTurn(float seconds);
    void OnRoundResults();
    void ShowPoints();
    void OnWinners(const engine::GameServerObject& params);
    /// Nobody is left to play against.
    engine::Task<> AcceptWin();

    PopupEndRound::Rounds RoundResults() const;
    EndOfTable Standings() const;

    bool acceptsWin_ = false;
    engine::Ref<NewTopMenu> topMenu_;
    engine::Ref<engine::SceneObject> tableTop_;
    engine::Ref<TimerMecha> timer_;
    engine::Ref<WidgetBigPlayerBox> localPlayerBox_;
};

}  // namespace KestrowLib
