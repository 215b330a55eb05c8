#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/features/older_table/end_game_base.h"
#include "client/features/older_table/end_game_rows.h"

namespace KestrowLib {

/// How a match ended, as a table knows it.
struct EndOfTable {
    bool imWinner = false;
    std::int64_t points = 0;                ///< that the local player has earned
    PlayerBoxList playerBoxes;              ///< by seat
    std::vector<std::int32_t> finalPoints;  ///< of those who still sit there, in that order
    std::int64_t bet = 0, bag = 0;
    bool pairs = false;
    bool inverseSort = false;  ///< more points are better
    bool hasPoints = false;    ///< the match was one for points
};

/// All players, the winner first, with their points, and what the local player has won or lost. Children: "LabelTitle",
/// "LabelContinue", "LabelShare", "LabelCoins", "LabelPoints", "ButtonClose", "ButtonContinue", and places for the
/// rows: "VirtualPlayerPosition1" and so on in "2PlayersPositions", "4PlayersPositions" and "PairsPlayersPositions".
class PopupEndGame : public PopupEndGameBase {
public:
    static void Describe(engine::ClassBuilder<PopupEndGame>& type);

    void Init(const EndOfTable& end);

protected:
    void OnAwake() override;
    void HideButtonContinue() override;

    void SetPlayers(const EndOfTable& end);
    virtual void InitAsPairGame(bool inverseSort);
    virtual void CreatePlayer(engine::SceneObject* parent, const PlayerPoints& player, int numRound, int position);
    virtual void CreateDoublePlayer(engine::SceneObject* parent, const PlayerPair& pair, int numRound, int position);
    virtual void AddPlayer(std::int64_t kestrowId, const std::string& nickname, std::size_t pos);
    /// By their place among those who still sit there.
    virtual std::vector<std::int32_t> GetPlayerPointsPerRound(std::size_t /*posPlayer*/) const { return {}; }

    engine::TextRenderer* LabelTitle() const { return labelTitle_.Get(); }
    Button* ButtonContinue() const { return buttonContinue_.Get(); }

    std::vector<std::int32_t> finalPoints_;
    bool hasPoints_ = false;
    bool endGame_ = false;  ///< not only that of a round

private:
    void InitAsNonPairGame();
    EndGameRow Row(int numRound, int position) const { return {numRound, DefaultZ(), position, hasPoints_, endGame_}; }
    void ShowPrize(const EndOfTable& end);

    std::shared_ptr<engine::SceneObject> widgetEndGamePlayer_, widgetEndGameDoublePlayer_;
    std::vector<PlayerPoints> players_;
    engine::Ref<Button> buttonContinue_;
    engine::Ref<engine::TextRenderer> labelTitle_;
};

/// The standings after a round, until the next one begins; or those after the last one, for which there is the template
/// "PopupEndOfRounds". Children besides those of
/// PopupEndGame: "LabelSubtitle", "ButtonShare", "Prize", "WidgetRound1" to "…3".
class PopupEndRound : public PopupEndGame {
public:
    static void Describe(engine::ClassBuilder<PopupEndRound>& type);

    /// Points of all rounds by their order, each by seat as in EndOfTable::finalPoints.
    using Rounds = std::vector<std::vector<std::int32_t>>;

    /// Closes by itself after that many seconds; with none it waits for the server.
    void InitEndRound(const EndOfTable& standings, int numRound, const Rounds& finalPointsPerRound,
                      int inBetweenRoundsTime);
    void InitEndGame(const EndOfTable& end, const Rounds& finalPointsPerRound);

protected:
    void OnAwake() override;
    void OnUpdate() override;
    /// Who is away stays away in the next round.
    void DismissManualAbsent() override {}
    std::vector<std::int32_t> GetPlayerPointsPerRound(std::size_t posPlayer) const override;

private:
    void ShowRoundMarkers(int numRound);
    void ShowSubtitle(const std::string& time);

    float remainingTime_ = 20;
    Rounds finalPointsPerRound_;
    engine::Ref<Button> buttonClose_;
    engine::Ref<engine::TextRenderer> labelSubTitle_;
};

}  // namespace KestrowLib
