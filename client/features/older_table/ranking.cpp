/*
 * Ranks the players or pairs of a match by points and shows each rank in a band, for a popup and
 * for a panel that slides. Init makes the bands; UpdateData then writes the points and hands each
 * band whoever now holds its rank. Bands stay in place, and so do the entries of players_, because
 * points arrive by seat. Changed player data leads to a full rebuild from the remembered boxes,
 * options and points.
 */
#include "client/features/older_table/ranking.h"

#include <algorithm>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/older_table/end_game_rows.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

constexpr float SlideSeconds = 0.3f;
// Partners are two places apart, 0 with 2 and 1 with 3.
constexpr int Seats = 4;

bool IsSeated(const RankingPlayer& player) { return player.Points.KestrowId != 0; }

}  // namespace

void BandTemplates::Describe(engine::ClassBuilder<BandTemplates>& type) {
    type.Field("player", &BandTemplates::RankingBandWidget).Field("pair", &BandTemplates::RankingPairBandWidget);
}

RankingPlayer Ranking::CreatePlayer(const WidgetPlayerBox& box, int position) {
    const UserVariables& player = box.UserVars();
    const std::string nickname = IGameClient::Current().GetNickname(player.PlayerId);
    return {player, {player.KestrowId(), nickname, {}, 0}, position};
}

void Ranking::Init(const PlayerBoxList& boxes, const Options& options) {
    // Clear empties playerBoxes_, so boxes must not refer to that member itself.
    Clear();
    playerBoxes_ = boxes;
    options_ = options;
    Extensions::MiscExt::SetActive(owner_.GetChildSceneObject("VersusSprite"), options.pairsGame);
    for (int i = 0; i < int(boxes.size()); ++i) {
        const WidgetPlayerBox* const box = boxes[std::size_t(i)].Get();
        // Pairs keep seats whose id is 0, so that a partner is still two entries further on;
        // single play skips them. There, ids 7, 0 and 9 give players from seats 0 and 2, on bands
        // 0 and 1.
        if (!box || (options.pairsGame ? i >= Seats : box->UserVars().KestrowId() == 0)) continue;
        players_.push_back(CreatePlayer(*box, i));
        if (!options.pairsGame) AddBand(players_.back());
    }
    if (options.pairsGame) AddPairBands();
}

// The bands

/// None without a place for it.
engine::SceneObject* Ranking::MakeBand(const std::shared_ptr<engine::SceneObject>& original, const std::string& place) {
    engine::SceneObject* const anchor = owner_.GetChildSceneObject(place);
    if (!original || !anchor) return nullptr;
    engine::SceneObject& band = AddRow(owner_, *original, anchor);
    band.Transform().SetLocalScale(anchor->Transform().LocalScale());
    return &band;
}

void Ranking::AddBand(const Player& player) {
    const int rank = int(rankingBands_.size());
    auto* const made = MakeBand(templates_.RankingBandWidget, "RVirtualBand" + std::to_string(rank));
    auto* const band = made ? made->Get<MiniGameRankingBand>() : nullptr;
    if (!band) return;
    band->Init(player, rank);
    rankingBands_.emplace_back(band);
}

void Ranking::AddPairBands() {
    for (std::size_t rank = 0; rank < 2 && rank + 2 < players_.size(); ++rank) {
        auto* const made = MakeBand(templates_.RankingPairBandWidget, "RVirtualBandPair" + std::to_string(rank));
        auto* const band = made ? made->Get<MiniGameRankingPairBand>() : nullptr;
        if (!band) continue;
        band->Init({players_[rank], players_[rank + 2]}, options_.communityBoard, int(rank));
        rankingPairBands_.emplace_back(band);
    }
}

void Ranking::Clear() {
    for (const auto& band : rankingBands_)
        if (band) band->Object().Destroy();
    for (const auto& band : rankingPairBands_)
        if (band) band->Object().Destroy();
    rankingBands_.clear();
    rankingPairBands_.clear();
    players_.clear();
    playerBoxes_.clear();
    playerPoints_.clear();
}

// What the server counts

void Ranking::UpdateData(const std::vector<std::int32_t>& playerPoints) {
    playerPoints_ = playerPoints;
    if (options_.pairsGame) return UpdatePairsGameData(playerPoints);
    // Sorting pointers leaves players_ in seat order for the next update. Where the most points
    // lead, 10, 30 and 20 for seats 0, 1 and 2 put seat 1 first, then 2, then 0.
    std::vector<Player*> seated;
    for (Player& player : players_)
        if (IsSeated(player)) seated.push_back(&player);
    for (std::size_t i = 0; i < std::min(seated.size(), playerPoints.size()); ++i)
        seated[i]->Points.FinalPoints = playerPoints[i];
    std::stable_sort(seated.begin(), seated.end(), [this](const Player* a, const Player* b) {
        return (options_.descendent ? a->Points.CompareTo(&b->Points) : a->Points.ReverseCompareTo(&b->Points)) < 0;
    });
    for (int rank = 0; rank < int(seated.size()); ++rank) {
        // Position still holds the previous rank, or at first the seat, so it is replaced only
        // after the comparison. Going from 2 to 1 counts as up; an unchanged rank does not.
        Player& player = *seated[std::size_t(rank)];
        if (rank < int(rankingBands_.size()) && rankingBands_[std::size_t(rank)])
            rankingBands_[std::size_t(rank)]->UpdateWidget(player, rank, rank < player.Position);
        player.Position = rank;
    }
}

std::size_t Ranking::AtTablePosition(int position) const {
    const auto found = std::find_if(playerBoxes_.begin(), playerBoxes_.end(),
                                    [position](const auto& box) { return box && box->TablePosition() == position; });
    // With no match the index equals the number of boxes, which is never below that of players, so
    // the position itself is returned. The caller has made sure of four players, which keeps 0 to
    // 3 in range.
    const auto index = std::size_t(found - playerBoxes_.begin());
    return index < players_.size() ? index : std::size_t(position);
}

void Ranking::UpdatePairsGameData(const std::vector<std::int32_t>& playerPoints) {
    if (players_.size() < Seats) return;
    std::vector<RankingPair> pairs;
    for (int pair = 0; pair < 2; ++pair) {
        Player& first = players_[AtTablePosition(pair)];
        Player& second = players_[AtTablePosition(pair + 2)];
        // Points go in before the pair is made, because RankingPair holds copies. Counts 0 and 2
        // belong to one pair, 1 and 3 to the other; a community board uses just counts 0 and 1.
        first.Points.FinalPoints = PointsAt(playerPoints, std::size_t(pair));
        if (!options_.communityBoard) second.Points.FinalPoints = PointsAt(playerPoints, std::size_t(pair) + 2);
        pairs.emplace_back(first, second);
    }
    const auto pointsOf = [this](const RankingPair& pair) {
        const std::int64_t second = options_.communityBoard ? 0 : pair.second.Points.FinalPoints;
        return pair.first.Points.FinalPoints + second;
    };
    // Counts of 10, 20, 15 and 30 make 25 against 50, a lead of -25, so the pairs change places
    // unless the fewest points lead. A tie keeps the order.
    const std::int64_t lead = pointsOf(pairs[0]) - pointsOf(pairs[1]);
    if (options_.descendent ? lead > 0 : lead < 0) std::swap(pairs[0], pairs[1]);
    for (std::size_t rank = 0; rank < rankingPairBands_.size(); ++rank)
        if (rankingPairBands_[rank]) rankingPairBands_[rank]->UpdateWidget(pairs[rank], int(rank), rank == 0);
}

void Ranking::UpdatePlayerBoxesData(const WidgetPlayerBox& box, int pos) {
    if (pos < 0 || pos >= int(playerBoxes_.size()) || box.UserVars().KestrowId() == 0) return;
    // Init clears playerPoints_ and playerBoxes_, so both are copied first; otherwise the rebuild
    // would find neither boxes nor points.
    const auto points = playerPoints_;
    Init(PlayerBoxList(playerBoxes_), Options(options_));
    UpdateData(points);
}

// The popup

void PopupGameRanking::Describe(engine::ClassBuilder<PopupGameRanking>& type) {
    type.Base<Popup>().Field("bands", &PopupGameRanking::templates_);
}

void PopupGameRanking::Init(const PlayerBoxList& boxes, const Ranking::Options& options) {
    ranking_.Init(boxes, options);
    if (Button* const close = GetChildButton("ButtonClose")) close->OnTouched += {*this, [this](Button&) { Close(); }};
    // Outside a GameScene the bands keep the zero points that CreatePlayer gave them.
    if (const auto* const table = dynamic_cast<const GameScene*>(CurrentScene::Get()))
        UpdateData(options.pairsGame ? table->PairPoints() : table->FinalPoints);
}

// The panel

void MiniGameRanking::Describe(engine::ClassBuilder<MiniGameRanking>& type) {
    type.Base<SlidingPanel>().Field("bands", &MiniGameRanking::templates_);
}

void SlidingPanel::Describe(engine::ClassBuilder<SlidingPanel>& type) { type.Base<Node>(); }

void SlidingPanel::OnStart() {
    Node::OnStart();
    originalPosition_ = Transform().LocalPosition();
    if (Button* const button = GetWidget<Button>(ButtonName()))
        button->OnTouched = Button::Callback(*this, [this](Button&) { ToggleWidget(); });
}

void SlidingPanel::ToggleWidget() {
    const auto* const target = Children::FindInScenes(TargetName());
    // Without a target the panel goes to its original place. A slide under way is stopped before
    // the next one starts, so that two moves do not pull at the panel after a quick second touch.
    const engine::Vec3 place = visible_ || !target ? originalPosition_ : target->Transform().LocalPosition();
    StopAction<NodeActionMoveTo>();
    RunAction(NodeActionMoveTo::Create(SlideSeconds, place.Xy(), false, Interpolator::FadeInst));
    visible_ = !visible_;
}

}  // namespace KestrowLib
