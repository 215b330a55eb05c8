#pragma once

#include <deque>

#include "client/features/progress/levels/save_data.h"
#include "client/match/board/pets/i_pets_data_base.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/views/ui_view_service.h"
#include "client/servers/net/users/player_follower.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/progress_bar.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The player's level in the lobby, and how far the next one is. It counts up what a match has brought when the player
/// comes back from it; a new level fills it, is celebrated, and begins anew. Only where players have pets: elsewhere
/// what it replaces stays.
class LevelProgressionBar : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<LevelProgressionBar>& type);

protected:
    void OnStart() override;
    void OnDie() override;
    /// Not before whoever shows a gain itself has done so. The silence after a new level is no reason to wait: its
    /// popup comes from here.
    void OnPlayerChanged(const KestrowLib::UserVariables& player, bool animate) override;

private:
    using Shown = Domain::Levels::ISaveData::Shown;
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;
    /// A gain that waits to be shown.
    struct UpgradeStats {
        Shown before, after;
        bool ShouldLevelUp = false;
    };

    void OnLevelUp() { LookAtPlayer(); }
    /// Without counting up to it.
    void Begin(const Shown& shown);
    bool ShouldLevelUp(const Shown& live) const;
    Shown Live() const;

    void BuildView(const Shown& shown);
    void SetFront(float part);
    engine::Task<> UpdateXp();
    engine::Task<> ExecuteFillingStateEffects(UpgradeStats stats);
    engine::Task<> ExecuteFullStateEffects(UpgradeStats stats);
    engine::Task<> PlayExperienceAnimation(float part);
    engine::Task<> ShowLevelUp(UpgradeStats stats);
    engine::Task<> GetStatus();

    ServiceBridge<Domain::Levels::ISaveData> saved_;
    ServiceBridge<Domain::Pets::IPetsRxDataBase> pets_;
    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;

    Ref<engine::TextRenderer> levelText_, currentXpText_, maxXpText_;
    Ref<engine::SpriteRenderer> frontBar_, backBar_;  ///< filled from one side
    Ref<Sequencer> shine_;
    Ref<SceneObject> replaced_, whole_;
    float catchUpDelaySeconds_ = 1, frontBarTweenDuration_ = 0.5f;

    Shown shown_;               ///< what the bar has come to, gains on their way included
    std::int64_t account_ = 0;  ///< whose level it is
    float front_ = 0;
    std::deque<UpgradeStats> upgradeStatsQueue_;
    bool isUpdating_ = false;
    bool isOn_ = false;
};

}  // namespace TandrelRudivirod::Presentation
