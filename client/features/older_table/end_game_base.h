#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/older_table/player_boxes.h"
#include "client/features/older_table/player_points.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// The end of a match at an older table. It stays until the player goes back to the lobby or plays again: either way
/// the server puts them into another room, which closes it.
class PopupEndGameBase : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupEndGameBase>& type);

    /// What a player is shown to have earned: a winner the points of the match, the others a part of what was played
    /// for.
    static std::int64_t GetPoints(bool imWinner, std::int64_t points, std::int64_t bet, int numPlayers);
    /// The first and the third player against the second and the fourth, the better pair first. Without four players
    /// there are no pairs. `inverseSort`: more points are better.
    static std::vector<PlayerPair> GetOrderedPairPlayerList(const std::vector<PlayerPoints>& players, bool inverseSort);
    /// At the table now.
    static int GetNumPlayers(const PlayerBoxList& playerBoxes);

protected:
    void OnAwake() override;
    void OnStart() override;
    void RegisterServerCommands() override;

    /// For more popups at the end of a match.
    virtual void ShowEndgamePopups(bool /*imWinner*/) {}
    /// Who was away until now sees this instead.
    virtual void DismissManualAbsent();
    virtual void HideButtonContinue() {}

    void InitCommon(bool imWinner);
    void ExitGame(Button&);
    void RepeatGame(Button&);
    /// Such a match can't be played again at once.
    static bool IsCreditsPaidGame();

private:
    void OnRoomJoin(const ServerCommand&) { Close(); }
};

/// Asks whether to leave the table. Children: "ButtonYes", "ButtonNo".
class PopupExitGame : public Popup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupExitGame>& type);

    /// `gameStopped`: the match hasn't begun, so nothing is lost.
    virtual void Init(bool gameStopped);
    /// "notStarted".
    void ShowData(const engine::Table& data) override;
};

}  // namespace KestrowLib
