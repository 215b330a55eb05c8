#pragma once

#include <optional>

#include "client/features/adverts/ad_ticket.h"
#include "client/features/missions/progress/mission.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

/// Offers a video. Whoever sees it to the end has done what a mission asks for, and gets its reward here: as long as
/// the popup is open it collects whatever missions end.
class PopupWatchVideo : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupWatchVideo>& type);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    engine::Task<> TryOpenAd();
    void OnMissionCompleted(const Quests::UserMissionPtr& mission) { CollectMissionRewards(mission); }
    engine::Task<> CollectMissionRewards(Quests::UserMissionPtr mission);
    void AddAdRewardTracks(const Quests::UserMission& mission) const;

    std::optional<AdTicket> adTicket_;  ///< of the last video
    Quests::UserMissionPtr earned_;     ///< its reward has to be asked for again, without another video
    engine::Ref<Button> watch_;
};

}  // namespace KestrowLib
