#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "client/features/older_table/player_boxes.h"
#include "client/features/older_table/player_points.h"
#include "client/features/older_table/ranking_bands.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// What the bands are copied from.
struct BandTemplates {
    std::shared_ptr<engine::SceneObject> RankingBandWidget, RankingPairBandWidget;

    static void Describe(engine::ClassBuilder<BandTemplates>& type);
};

/// Who leads a match for points, band by band, for the popup and the panel below. Places for the bands are children of
/// their owner: "RVirtualBand0" and so on for players, "RVirtualBandPair0" and "…1" for pairs. "VersusSprite" shows
/// only between pairs.
class Ranking {
public:
    struct Options {
        bool descendent = false;      ///< the fewest points lead
        bool communityBoard = false;  ///< a pair has one count, that of its first player
        bool pairsGame = false;
    };

    /// The owner and the templates outlive the ranking.
    Ranking(Node& owner, const BandTemplates& templates) : owner_(owner), templates_(templates) {}

    void Init(const PlayerBoxList& boxes, const Options& options);
    /// By seat, of those who are there; of pairs by their places at the table.
    void UpdateData(const std::vector<std::int32_t>& playerPoints);
    /// What is known of the player on that seat has changed.
    void UpdatePlayerBoxesData(const WidgetPlayerBox& box, int pos);
    void Clear();

private:
    using Player = RankingPlayer;

    static Player CreatePlayer(const WidgetPlayerBox& box, int position);
    void AddBand(const Player& player);
    void AddPairBands();
    engine::SceneObject* MakeBand(const std::shared_ptr<engine::SceneObject>& original, const std::string& place);
    void UpdatePairsGameData(const std::vector<std::int32_t>& playerPoints);
    /// The place in the list of who sits there.
    std::size_t AtTablePosition(int position) const;

    Node& owner_;
    const BandTemplates& templates_;
    Options options_;
    std::vector<Player> players_;
    PlayerBoxList playerBoxes_;
    std::vector<std::int32_t> playerPoints_;
    std::vector<engine::Ref<MiniGameRankingBand>> rankingBands_;
    std::vector<engine::Ref<MiniGameRankingPairBand>> rankingPairBands_;
};

/// The standings of a match for points. Also has "ButtonClose".
class PopupGameRanking : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupGameRanking>& type);

    /// With the points that the table knows now.
    void Init(const PlayerBoxList& boxes, const Ranking::Options& options);
    void UpdateData(const std::vector<std::int32_t>& playerPoints) { ranking_.UpdateData(playerPoints); }
    void UpdatePlayerBoxesData(const WidgetPlayerBox& box, int pos) { ranking_.UpdatePlayerBoxesData(box, pos); }
    void ClearGameState() { ranking_.Clear(); }

private:
    BandTemplates templates_;
    Ranking ranking_{*this, templates_};
};

/// Slides between where it is and a place elsewhere in the scene.
class SlidingPanel : public Node {
public:
    static void Describe(engine::ClassBuilder<SlidingPanel>& type);

    void ToggleWidget();

protected:
    void OnStart() override;
    /// The object that marks the other place.
    virtual const char* TargetName() const = 0;
    /// The button that moves it, anywhere in the scene.
    virtual const char* ButtonName() const = 0;

private:
    engine::Vec3 originalPosition_;
    bool visible_ = false;
};

/// The standings in a top bar. The button "ButtonMiniGameRanking" takes them to "MiniGameRankingPosition".
class MiniGameRanking : public SlidingPanel {
public:
    static void Describe(engine::ClassBuilder<MiniGameRanking>& type);

    void Init(const PlayerBoxList& boxes, const Ranking::Options& options) { ranking_.Init(boxes, options); }
    void UpdateData(const std::vector<std::int32_t>& playerPoints) { ranking_.UpdateData(playerPoints); }
    void UpdatePlayerBoxesData(const WidgetPlayerBox& box, int pos) { ranking_.UpdatePlayerBoxesData(box, pos); }
    void ClearGameState() { ranking_.Clear(); }

protected:
    const char* TargetName() const override { return "MiniGameRankingPosition"; }
    const char* ButtonName() const override { return "ButtonMiniGameRanking"; }

private:
    BandTemplates templates_;
    Ranking ranking_{*this, templates_};
};

}  // namespace KestrowLib
