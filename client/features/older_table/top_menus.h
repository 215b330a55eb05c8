#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "client/features/older_table/game_info.h"

namespace KestrowLib {

/// What a top bar has to know of a match.
struct TopMenuGame {
    int numPlayersGame = 0;
    bool descendentRanking = false;  ///< the fewest points lead
    bool communityBoard = false;     ///< a pair has one count
    bool fast = false, pairs = false;
    std::int64_t bagCoins = 0;
    bool inverse = false;  ///< the pairs stand the other way round
};

/// The seats of an older table in a row, with "VS" between them; who plays is marked. Children: "PlayerBox0" to "…3",
/// each with "SpriteTurnFeedback" and "LabelNumPoints"; "VS0" to "VS2"; "LabelNumPointsPair0" and "…1"; and for each
/// number of players the places "PositionP0", "PositionVS0" and so on, in "2P", "3P", "4P" or "4PPair".
class BaseTopMenu : public Node {
public:
    static void Describe(engine::ClassBuilder<BaseTopMenu>& type);

    virtual void Init(const TopMenuGame& game);
    /// By seat.
    virtual void UpdatePoints(const std::vector<std::int32_t>& finalPoints);
    /// -1: nobody's turn.
    void ShowTurnFeedback(int boxIndex);
    virtual void UpdatePlayerBoxes(const UserVariables& userVariables, int pos);
    virtual void ClearGameState();
    void ResetPositions();

protected:
    void OnAwake() override;
    void OnStart() override;

    /// Puts the seats in use and the badges where they belong.
    void PlaceBoxes();
    /// Where the places lie.
    virtual std::string LayoutsPath() const { return {}; }
    const PlayerBoxList& Boxes() const { return playerBoxes_; }
    WidgetSmallPlayerBox* BoxAt(int pos) const;
    const TopMenuGame& Game() const { return game_; }

private:
    void InitBoxes();

    TopMenuGame game_;
    PlayerBoxList playerBoxes_;
    std::vector<engine::Ref<engine::SceneObject>> duelIcons_;
    std::array<engine::Ref<engine::TextRenderer>, 2> pairLabels_;
    engine::Vec3 offScreenPosition_;  ///< where the first seat is in the template
};

/// The menu whose places lie in "Settings".
class TopMenu : public BaseTopMenu {
public:
    static void Describe(engine::ClassBuilder<TopMenu>& type);

    void InitTopMenuPlayerBoxesPositions(int numPlayers, bool pairs);
    void UpdatePotPlayer(int pos, bool hasPot);

protected:
    std::string LayoutsPath() const override { return "Settings/"; }
};

/// Also has the panels "MiniGameRanking" and "MiniGameInfo".
class NewTopMenu : public BaseTopMenu {
public:
    static void Describe(engine::ClassBuilder<NewTopMenu>& type);

    void Init(const TopMenuGame& game) override;
    void UpdatePoints(const std::vector<std::int32_t>& finalPoints) override;
    void UpdatePlayerBoxes(const UserVariables& userVariables, int pos) override;
    void ClearGameState() override;
    /// Somebody has raised the bet.
    void UpdateBag(std::int64_t coins);
    std::vector<WidgetPlayerBox*> GetActiveBoxes() const;

protected:
    void OnAwake() override;

private:
    void InitRanking();

    engine::Ref<MiniGameRanking> ranking_;
    engine::Ref<MiniGameInfo> info_;
};

}  // namespace KestrowLib
