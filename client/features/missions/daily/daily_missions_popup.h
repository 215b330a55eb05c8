#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/missions/daily/daily_progress.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/shell/progress_bar.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {

/// One of the daily missions: how far it is and what it pays, with a button to take the reward or to change it for
/// another mission.
class DailyMissionItem : public Actor {
public:
    static void Describe(ClassBuilder<DailyMissionItem>& type);

    void SetData(KestrowLib::Quests::UserMissionPtr mission);

protected:
    void OnAwake() override;

private:
    using Text = Ref<engine::TextRenderer>;
    using KitButton = Ref<Kestrow::SDK::UI::Button>;

    void ShowProgress();
    void ShowRewards();
    engine::Task<> CollectMission();
    engine::Task<> CancelMission();

    KestrowLib::Quests::UserMissionPtr mission_;
    Text description_, progressText_;
    Ref<ProgressBar> slider_;
    Ref<engine::SpriteRenderer> fill_;
    Ref<SceneObject> newMark_, completedLayer_, inProgressLayer_;
    std::vector<Ref<SceneObject>> rewards_;  ///< coins, credits and what moves the season's pass on
    std::vector<Text> rewardTexts_;
    KitButton collectButton_, cancelButton_;
    Ref<Kestrow::SDK::UI::RemoteImage> categoryImage_;
};

/// All daily missions, with the time until the next ones and how many the player may still change.
class DailyMissionsPopup : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(ClassBuilder<DailyMissionsPopup>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;

protected:
    void OnDie() override;
    void Frame() override;

private:
    void OnMissions(const KestrowLib::MissionsUpdatedSignal& signal);
    void Refresh();
    /// As high as the missions are, as long as the screen has room for them.
    void Fit();

    ServiceBridge<ISignalBus> signals_;
    Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> container_;
    Ref<engine::RectTransform> card_;
    std::shared_ptr<const SceneObject> itemTemplate_;
    Ref<SceneObject> allCompleted_;
    Ref<KestrowLib::LocalizedLabel> allCompletedText_, cancellations_;
    Ref<Kestrow::SDK::UI::Button> closeButton_;
    std::vector<Ref<DailyMissionItem>> items_;
    float room_ = 0;  ///< height of the screen that the card was fitted to
};

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
