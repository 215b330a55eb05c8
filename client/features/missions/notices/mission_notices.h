#pragma once

#include "client/features/missions/progress/missions_manager.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"

namespace KestrowLib {

/// Tells the player on whatever screen how far a mission has come, when something has just moved it on.
class NotificationsMissionsProgressManager : public virtual engine::Tracked {
public:
    static constexpr const char *REMOTE_URL_MISSIONS = "{0}", *REMOTE_URL_FILLMETERS = "{0}/notificationicon";

    /// Once the services are there.
    void Start();

private:
    void OnProgress(const MissionsProgressUpdateSignal& signal);
    /// Of the fill meters of a kind only the one that is full next is shown.
    static bool IsShown(const Quests::UserMission& mission);
};

/// The panel that says it. A touch leads to the missions.
class MissionNotificationProgressWidget : public NotificationProgressWidget {
public:
    static void Describe(engine::ClassBuilder<MissionNotificationProgressWidget>& type);

protected:
    void OnStart() override;

private:
    void OnNotificationTouched(Button&);
};

}  // namespace KestrowLib
