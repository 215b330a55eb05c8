#pragma once

#include "client/features/community/friends/match_log.h"
#include "client/features/community/panel/older_bars.h"

namespace KestrowLib::UI::Friends {

/// A past match in the log of older screens. Children that it knows: "TitleBar", "LabelTitle", "LabelPriceAmount",
/// "GridPrice", "SpriteGameIcon" and "SpriteVersus".
class WidgetMatchLogBar : public OlderBar {
public:
    static void Describe(engine::ClassBuilder<WidgetMatchLogBar>& type);

    void Init(const Model::Match::Game& match);
    const Model::Match::Game& GameInfo() const { return match_; }
    bool IsLocalPlayerWinner() const;

    void Select() override { Tint(selectedColors_); }
    void Unselect() override { Tint(IsLocalPlayerWinner() ? winColors_ : lossColors_); }

private:
    /// The title's colour, and the bar's.
    void Tint(const std::vector<engine::Color>& colors);

    engine::Color winColor_, lossColor_;  ///< of the title's text
    std::vector<engine::Color> selectedColors_, winColors_, lossColors_;
    Model::Match::Game match_;
};

/// The log itself: a tab with the list "ScrollMatchLog", for screens that have matches to show:
///   tab->UpdateMatches(MatchLog::Get().MatchList());
class ContentMatchLog : public OlderBarList {
public:
    static void Describe(engine::ClassBuilder<ContentMatchLog>& type);

    /// Below those that it has.
    void UpdateMatches(const std::vector<Model::Match::Game>& matches);

protected:
    void OnAwake() override;

private:
    std::shared_ptr<engine::SceneObject> templateMatchLogBarWidget_;
};

}  // namespace KestrowLib::UI::Friends
