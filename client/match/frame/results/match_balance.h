#pragma once

#include "client/base/core/game_names.h"
#include "client/match/frame/results/end_game_popup_handler.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"
#include "client/servers/net/users/player_follower.h"

namespace TandrelRudivirod::Presentation {

/// The player's coins beside the results of a match. What the match has brought flies into them. While somebody holds a
/// MutedNotifications, such as a wheel that still turns, they stay as they are.
class MatchBalance : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<MatchBalance>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const KestrowLib::UserVariables& player, bool) override { CountUpTo(player.Coins); }

private:
    engine::Task<> CountUpTo(std::int64_t coins);
    void Show();

    ServiceBridge<IEndGamePopUpHandler> handler_;
    Ref<KestrowLib::RichTextWidgets::TextNumberAnimated> amount_;
    Ref<Kestrow::SDK::VFX::Particles::ParticleTweener> prize_;
    std::int64_t coins_ = 0;  ///< that it shows or is about to show
};

}  // namespace TandrelRudivirod::Presentation
