#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/bucket.h"
#include "client/features/progress/achievements/trophy_info_widget.h"
#include "client/features/progress/achievements/widget_achievement_list.h"
#include "client/features/progress/levels/level_progression_bar.h"
#include "client/features/progress/levels/level_up_popup.h"
#include "client/features/progress/levels/popup_level_up.h"
#include "client/features/progress/ranking/popup_ranking.h"
#include "client/features/progress/ranking/popup_ranking_crowns.h"
#include "client/features/progress/ranking/rank_widget.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/features/progress/ranking/ranking_player_widget.h"
#include "client/subsystems.h"

namespace {

using namespace TandrelRudivirod;

void AddTypes(engine::TypeRegistry& types) {
    using namespace Presentation;
    types.Add<LevelProgressionBar, LevelUpPopup, BenefitsPanel, BenefitItem, KestrowLib::PopupLevelUp>();
    using namespace Ui::Popups;
    types.Add<TrophyInfoWidget, WidgetAchievementList, WidgetAchievementListElement, WidgetAchievementSubcategory,
              WidgetAchievement, WidgetAchievementsBar>();
    using namespace KestrowLib;
    types.Add<WidgetRankingCrownsUser, WidgetRankingCrownsContent, PopupRankingCrowns, PopupRanking, RankWidget,
              RankingPlayerWidget>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<Domain::Levels::ISaveData, Domain::Levels::SaveData>();
}

/// A level may be announced during a match.
void StartServices() {
    KestrowLib::IOC::ActiveContainer::Resolve<Domain::Levels::ISaveData>({}, false);
    KestrowLib::RankingManager::Current().Start();
}

}  // namespace

const Subsystem Subsystems::Progress{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
