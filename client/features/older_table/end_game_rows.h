#pragma once

#include <string>

#include "client/features/older_table/player_points.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"

namespace KestrowLib {

/// What a row of the standings shows besides the player.
struct EndGameRow {
    int numRound = 0;  ///< how many rounds were played
    int defaultZ = 0;  ///< of the popup
    int position = 1;  ///< its place, the winner's is 1
    bool hasPoints = false;
    bool endGame = true;  ///< false between two rounds: nobody has won yet
};

/// A player at the end of a match. Children: "SpriteAvatar", "SpriteCrown", "SpriteIconPosition", "LabelName",
/// "LabelTotalPoints", "LabelPointsRound1" to "…3".
class WidgetEndGamePlayer : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetEndGamePlayer>& type);

    /// In a pair, the pair shows the points.
    void Init(const PlayerPoints& player, const EndGameRow& row, bool pairs);
    void SetNick(const std::string& nick);

    PlayerPoints Player;

protected:
    void OnAwake() override;
    void RegisterServerCommands() override;

private:
    /// Who has left the table is asked for at the server.
    void OnBasicVariables(const engine::GameServerObject& params);
    void ShowMedal(const EndGameRow& row, bool pairs);
    void ShowPoints(const EndGameRow& row, bool pairs);

    engine::Ref<AvatarRemoteSprite> avatar_;
    engine::Ref<engine::SceneObject> spriteCrown_;
    engine::Ref<engine::TextRenderer> labelName_, labelTotalPoints_;
};

/// Two players who play together. Children: "Player1", "Player2", "LabelTotalPairsPoints", "LabelPairsPointsRound1" to
/// "…3".
class WidgetEndGameDoublePlayer : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetEndGameDoublePlayer>& type);

    void Init(const PlayerPair& pair, const EndGameRow& row);
};

/// One of the rounds of a match, played or still to come. Children: "LabelRoundTitle", "SpriteCheck", "SpriteClock".
class EndRoundRoundWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<EndRoundRoundWidget>& type);

    /// `pos` is its own number, `numRound` that of the last round that was played.
    void Init(int numRound, int pos);
};

/// A row or band below the anchor, drawn in the layer of the popup or panel.
engine::SceneObject& AddRow(Node& owner, const engine::SceneObject& original, engine::SceneObject* anchor);

}  // namespace KestrowLib
