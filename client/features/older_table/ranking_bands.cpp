/*
 * Draws one rank of the standings, for a single player or a pair: arrow, rank sign, names, levels,
 * avatars and points. Both kinds of band keep their own copy of the players, so new data shows
 * only after UpdateWidget. Init must come first, as it finds the single player's avatar or settles
 * how a pair's points are counted.
 */
#include "client/features/older_table/ranking_bands.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/older_table/end_game_rows.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

/// Only they have a sign of their own.
constexpr int RanksWithSprite = 3;

// A band may lack the label, which is then skipped. The name can be a path, such as
// "SpriteLevel/LabelLevel".
void SetText(Extensions::AnyObject band, const std::string& label, const std::string& text) {
    if (auto* const shown = Children::Get<engine::TextRenderer>(band, label)) shown->SetText(text);
}

// Ranks count from 0 and signs from 1: rank 0 shows "rank01", rank 2 "rank03", and at rank 3 the
// sign is hidden. There is no arrow for an unchanged rank; whatever is not rising gets
// "downArrow".
void ShowRank(Extensions::AnyObject band, int rank, bool rankingUp) {
    ShowSprite(Children::Get<engine::SpriteRenderer>(band, "SpriteArrow"), rankingUp ? "upArrow" : "downArrow");
    auto* const sign = Children::Get<engine::SpriteRenderer>(band, "SpriteRank");
    Extensions::MiscExt::SetActive(sign, rank < RanksWithSprite);
    if (rank < RanksWithSprite) ShowSprite(sign, "rank0" + std::to_string(rank + 1));
}

std::string PointsText(std::int64_t points) {
    return std::to_string(points) + " " + ILocales::Current().Get("PopupEndGameRound.Points");
}

}  // namespace

void MiniGameRankingBand::Describe(engine::ClassBuilder<MiniGameRankingBand>& type) { type.Base<Component>(); }

void MiniGameRankingBand::Init(const RankingPlayer& player, int r) {
    avatar_ = Children::Get<WidgetUserCircleAvatar>(Object(), "Avatar");
    // Makes SetInfo draw the rank although r equals rank_ by then; UpdateLabelsAndAvatar resets
    // it.
    init_ = true;
    rank_ = r;
    player_ = player;
    SetInfo(r, r == 0);
}

void MiniGameRankingBand::UpdateWidget(const RankingPlayer& player, int r, bool rankingUp) {
    player_ = player;
    SetInfo(r, rankingUp);
}

void MiniGameRankingBand::SetInfo(int r, bool rankingUp) {
    if (r != rank_ || init_) ShowRank(Object(), rank_, rankingUp);
    UpdateLabelsAndAvatar();
}

void MiniGameRankingBand::UpdateLabelsAndAvatar() {
    SetText(Object(), "LabelUserName", player_.Points.Nickname);
    SetText(Object(), "SpriteLevel/LabelLevel", std::to_string(player_.UserVars.Level()));
    SetText(Object(), "LabelPoints", PointsText(player_.Points.FinalPoints));
    if (avatar_) avatar_->Init(player_.Points.KestrowId);
    init_ = false;
}

void MiniGameRankingPairBand::Describe(engine::ClassBuilder<MiniGameRankingPairBand>& type) { type.Base<Node>(); }

void MiniGameRankingPairBand::Init(const RankingPair& players, bool isCommunityBoard, int rank) {
    // Must be set before UpdateWidget, whose sum of points depends on it.
    communityBoard_ = isCommunityBoard;
    UpdateWidget(players, rank, rank == 0);
}

void MiniGameRankingPairBand::UpdateWidget(const RankingPair& players, int rank, bool rankingUp) {
    players_ = players;
    ShowRank(Object(), rank, rankingUp);
    UpdateLabelsAndAvatar();
}

void MiniGameRankingPairBand::UpdateLabelsAndAvatar() {
    const RankingPlayer* const players[] = {&players_.first, &players_.second};
    std::int64_t points = 0;
    for (int i = 0; i < 2; ++i) {
        const RankingPlayer& player = *players[i];
        SetText(Object(), "LabelUserName" + std::to_string(i), player.Points.Nickname);
        SetText(Object(), "LabelLevel" + std::to_string(i), std::to_string(player.UserVars.Level()));
        // Players with 40 and 15 points show 55 together, or 40 on a community board, where the
        // second count is left out.
        if (i == 0 || !communityBoard_) points += player.Points.FinalPoints;
        if (auto* const avatar = GetChildWidget<WidgetUserCircleAvatar>("Avatar" + std::to_string(i)))
            avatar->Init(player.Points.KestrowId);
    }
    SetText(Object(), "LabelPoints", PointsText(points));
}

}  // namespace KestrowLib
