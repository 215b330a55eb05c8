#pragma once

#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/servers/net/users/player_follower.h"

namespace KestrowLib {

/// Level and experience of the player on this device, in the labels "levelStarLabel", "levelUpPercentage",
/// "LabelTotalPoints" and "LabelNextLevel", and in the ProgressBarMask "levelBar" or the picture "levelBarBar".
class UserLevelInfoWidget : public WidgetContainer, public PlayerFollower {
public:
    static void Describe(engine::ClassBuilder<UserLevelInfoWidget>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const UserVariables& player, bool) override { SetUIElements(player); }
    virtual void SetUIElements(const UserVariables& player);

private:
    void ShowIn(const char* label, const std::string& text) const;

    bool useDefaultColors_ = true;
    std::int64_t cacheUserPoints_ = -1;
};

}  // namespace KestrowLib
