#pragma once

#include <utility>

#include "client/features/older_table/player_points.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/net/users/user_variables.h"

namespace KestrowLib {

/// Somebody in the standings.
struct RankingPlayer {
    UserVariables UserVars;
    PlayerPoints Points;
    int Position = 0;  ///< their seat at first, then their last rank: 0 leads
};
using RankingPair = std::pair<RankingPlayer, RankingPlayer>;

/// A rank in the standings of single players. Children: "SpriteArrow", "SpriteRank", "Avatar", "LabelUserName",
/// "SpriteLevel/LabelLevel", "LabelPoints".
class MiniGameRankingBand : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<MiniGameRankingBand>& type);

    /// The band's rank stays; 0 leads.
    void Init(const RankingPlayer& player, int r);
    void UpdateWidget(const RankingPlayer& player, int r, bool rankingUp);

private:
    void SetInfo(int r, bool rankingUp);
    void UpdateLabelsAndAvatar();

    RankingPlayer player_;
    engine::Ref<WidgetUserCircleAvatar> avatar_;
    int rank_ = 0;
    bool init_ = false;  ///< it has shown nothing yet
};

/// A rank in the standings of pairs. Children: "SpriteArrow", "SpriteRank", "LabelPoints", and for each of the two
/// "Avatar0", "LabelUserName0", "LabelLevel0".
class MiniGameRankingPairBand : public Node {
public:
    static void Describe(engine::ClassBuilder<MiniGameRankingPairBand>& type);

    void Init(const RankingPair& players, bool isCommunityBoard, int rank);
    void UpdateWidget(const RankingPair& players, int rank, bool rankingUp);

private:
    void UpdateLabelsAndAvatar();

    RankingPair players_;
    bool communityBoard_ = false;
};

}  // namespace KestrowLib
