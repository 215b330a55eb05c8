#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/friends/match_log.h"
#include "client/features/community/friends/pop_over.h"
#include "client/screens/views/kit/layout_groups.h"

namespace KestrowLib::UI::Friends {

/// How a past match was played, beside its row.
class MatchDetails : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<MatchDetails>& type);

    /// A second time closes it.
    void Open(const Model::Match::Game& match, engine::SceneObject& row, engine::SceneObject& button);

private:
    engine::Ref<PopOver> popOver_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> lines_;
    engine::Ref<engine::TextRenderer> labelConfigTitle_;  ///< the table, or the game when it is another one
    engine::Ref<engine::SceneObject> labelPairs_, labelTurbo_;
    engine::Ref<LocalizedLabel> labelNumPlayers_, labelBetAmount_, labelRounds_, labelGameId_;
};

}  // namespace KestrowLib::UI::Friends
