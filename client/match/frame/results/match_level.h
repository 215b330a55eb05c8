#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/servers/net/users/player_follower.h"
#include "client/shell/progress_bar.h"

namespace TandrelRudivirod::Presentation {

/// The player's level, and how far the next one is. It follows what the match has brought.
class MatchLevel : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<MatchLevel>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const KestrowLib::UserVariables& player, bool animate) override;

private:
    Ref<KestrowLib::LocalizedLabel> level_, next_;
    Ref<ProgressBar> bar_;
};

}  // namespace TandrelRudivirod::Presentation
