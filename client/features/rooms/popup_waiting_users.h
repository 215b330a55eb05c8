#pragma once

#include <memory>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/rooms/waiting_seats.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// Lies over an older table while it waits for its players, and counts down once all are there. Whoever made the room
/// may begin earlier, if all agree. The table opens it with what it says of the room: pairs, fast, ro, mp, bel,
/// maxPlayers and loading; later it says only whether it is loading.
/// Children: "LabelWaitingUsersTitle" or "LabelLoadingGameTitle" with "LabelCountDown", "LabelTypeValue",
/// "LabelPlayersValue", "LabelBetValue", "ButtonClose", "ButtonStart", "ButtonInviteFriends", and a grid "Buttons".
class PopupWaitingUsers : public Popup, public IShowsData {
public:
    static constexpr int LOADING_TIME = 10;  ///< seconds

    static void Describe(engine::ClassBuilder<PopupWaitingUsers>& type);

    struct Room {
        int maxPlayers = 2;
        bool pairs = false, fast = false;
        int rounds = 0, maxPoints = 0;
        std::int64_t bet = 0;
    };
    void Init(const Room& room);
    /// All players are there: counts down from LOADING_TIME.
    void SetLoadingGame(bool load);
    void ShowData(const engine::Table& data) override;

    void Close() override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void RegisterServerCommands() override;
    void RegisterDelegates() override;
    void UnregisterDelegates() override;

private:
    static std::string DescribeRoom(const Room& room);

    void UpdatePlayers(const GameScene::Seats& players);
    void ShowButtons();
    void OnClientReady(const engine::GameServerObject& params);

    // Somebody wants to begin with fewer players.

    void OnStartTouched(Button&);
    void AskToStart(const engine::GameServerObject&);
    void ShowStartIsAsked();
    engine::Routine EndWaitForStart();
    void CloseStartPopups();

    void OnLeaveTouched(Button&);

    /// Templates of the seats: for two, three or four players, and for two pairs.
    std::shared_ptr<const engine::SceneObject> widgetVs2_, widgetVs3_, widgetVs4_, widgetPairs_;
    bool hasStartNow_ = false;  ///< this game can begin with fewer players
    engine::Ref<WaitingUsersPlayerWidget> widget_;
    engine::Ref<Button> buttonStart_, buttonInviteFriends_;
    Room room_;
    bool isLoading_ = false;
    int currentSeconds_ = LOADING_TIME;
    float counterTime_ = 0;
    bool useClientReady_ = false;
    bool allPlayersReady_ = false;
    engine::RoutineHandle startWait_;
};

}  // namespace KestrowLib
