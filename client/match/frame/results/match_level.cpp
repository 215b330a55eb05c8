/*
 * Shows the player's level, the points still missing and a bar between the two bounds of the
 * level, and fills them again whenever the followed player changes.
 */
#include "client/match/frame/results/match_level.h"

#include "client/base/core/neighbours/i_game_client.h"

namespace TandrelRudivirod::Presentation {

void MatchLevel::Describe(ClassBuilder<MatchLevel>& type) {
    type.Base<Actor>()
        .Field("level", &MatchLevel::level_)
        .Field("next", &MatchLevel::next_)
        .Field("bar", &MatchLevel::bar_);
}

void MatchLevel::OnStart() {
    Actor::OnStart();
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    // Equal bounds would make OnPlayerChanged divide by zero, so the object goes off before it
    // follows anybody.
    if (!player || player->LevelPointsMax <= player->LevelPointsMin) return Object().SetActive(false);
    FollowPlayer(Patience::None);
}

void MatchLevel::OnPlayerChanged(const KestrowLib::UserVariables& player, bool) {
    const std::int64_t points = player.UserPoints();
    if (level_) level_->SetLabelText("EndGame.Level", {player.Level()});
    if (next_) next_->SetLabelText("EndGame.ToNextLevel", {player.LevelPointsMax - points, player.Level() + 1});
    // With bounds of 100 and 300, 150 points fill a quarter of the bar, and the label says 150 to
    // go.
    const auto part = float(points - player.LevelPointsMin) / float(player.LevelPointsMax - player.LevelPointsMin);
    if (bar_) bar_->SetProgress(part);
}

}  // namespace TandrelRudivirod::Presentation
