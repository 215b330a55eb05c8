#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/rewards/daily/daily_bonus.h"
#include "client/screens/legacy_ui/controls/timer_widget.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/app/game_controller.h"
#include "engine/anim/particles.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// One day of the calendar, with its present, or a check when that was taken.
class DailyBonusDayWidget : public Node {
public:
    enum class Day { Taken, Today, Tomorrow, Later };

    static void Describe(engine::ClassBuilder<DailyBonusDayWidget>& type);

    void UpdateInfo(Day day, const DailyBonusDayInfo& info, int number, bool isRepeated);

private:
    engine::Ref<LocalizedLabel> title_;
    engine::Ref<engine::SpriteRenderer> ground_, reward_;
    engine::Ref<engine::TextRenderer> amount_, extraCredits_;
    engine::Ref<engine::SceneObject> check_, frame_;
    bool hasChest_ = false;                                       ///< for several presents; else the first one is drawn
    std::string coinsPicture_;                                    ///< in place of the usual one
    std::vector<std::shared_ptr<const engine::Sprite>> grounds_;  ///< taken, today, later
    std::vector<engine::Color> titleColors_;                      ///< in the same order
};

/// The calendar with the presents of the days. The player takes today's, the game server pays it, and the calendar
/// shows what that says. Meanwhile the counters wait: the gain flies to them when the popup closes.
class PopupDailyBonus : public Popup {
public:
    static constexpr double SECONDS_TO_ANSWER = 10;

    static void Describe(engine::ClassBuilder<PopupDailyBonus>& type);

    void Close() override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;

private:
    void LetOthersOpen();
    void InitPopup();
    void ShowExtras(const DailyBonus& bonus);
    engine::Task<> Accept();
    static void Share();

    std::optional<MutedNotifications> muted_;
    std::vector<engine::Ref<DailyBonusDayWidget>> days_;
    engine::Ref<DailyBonusDayWidget> guestDay_;  ///< guests see it in place of the fifth one
    engine::Ref<engine::ParticleEmitter> particles_;
    engine::Ref<Button> accept_;
    engine::Ref<engine::SceneObject> next_;  ///< in place of the button, with the time until the next present
    engine::Ref<TimerWidget> timer_;
    engine::Ref<LocalizedLabel> friends_, extra_;
    bool isOwner_ = false;  ///< of the mark that such a popup is open
};

}  // namespace KestrowLib
