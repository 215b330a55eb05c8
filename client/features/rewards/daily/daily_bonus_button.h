#pragma once

#include "client/features/older_lobby/lobby_buttons.h"
#include "client/features/rewards/daily/daily_bonus.h"
#include "client/screens/legacy_ui/controls/timer_widget.h"

namespace KestrowLib {

/// Leads to the calendar with the presents of the days. Once today's is taken it shows how long the next one is away.
/// The backend may give it pictures of its own, a "-disabled" one included.
class DailyBonusButton : public LobbyButton {
public:
    static void Describe(engine::ClassBuilder<DailyBonusButton>& type);

protected:
    void OnStart() override;
    void OnPauseChanged(bool paused) override;
    void LaunchNative() override;

private:
    void Refresh();
    void ShowPicture(bool isReady);
    void SetTimer(std::int64_t nextCollect);

    engine::Ref<TimerWidget> timer_;
    engine::Ref<engine::SceneObject> collectedLabel_, image_, imageDisabled_, labelTitle_, labelDescription_;
};

}  // namespace KestrowLib
