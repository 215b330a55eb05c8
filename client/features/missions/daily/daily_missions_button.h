#pragma once

#include <deque>

#include "client/base/core/game_names.h"
#include "client/features/missions/daily/daily_progress.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/progress_bar.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui {

/// The time until the next daily missions come: "05:59:12".
class DailyMissionsClock : public Actor {
public:
    static void Describe(ClassBuilder<DailyMissionsClock>& type);

protected:
    void Frame() override;

private:
    static constexpr std::int64_t Unknown = -1;

    Ref<SceneObject> frame_;  ///< seen while there is a time; it can't hold the clock itself
    Ref<engine::TextRenderer> text_;
    std::int64_t shown_ = -2;
};

namespace Buttons {

/// The door to the daily missions: how many are new, whether a reward waits, and when the next ones come. When the
/// player comes to the lobby, a bubble tells one after the other what has moved.
class DailyMissionsButton : public Actor {
public:
    static void Describe(ClassBuilder<DailyMissionsButton>& type);

    void OpenDailyMissionsPopup();

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    using Progress = Domain::DailyMissions::DailyMissionProgress;

    void Refresh();
    engine::Task<> ShowProgression();
    void Show(const Progress& progress);
    void HideBubble();

    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    Ref<engine::SpriteRenderer> background_;
    std::shared_ptr<const engine::Sprite> defaultSprite_, specialSprite_;
    Ref<SceneObject> badge_, bubble_;
    Ref<engine::TextRenderer> badgeText_, description_, progressText_;
    Ref<ProgressBar> slider_;
    std::deque<Progress> toShow_;
    engine::CancellationSource replay_;
};

}  // namespace Buttons
}  // namespace TandrelRudivirod::Presentation::Ui
