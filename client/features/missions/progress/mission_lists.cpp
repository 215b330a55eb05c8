#include "client/features/missions/progress/mission_lists.h"

#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib::Quests {
namespace {

bool IsCollected(const UserMission& mission) { return mission.Status() == UserMission::MissionStatus::Collected; }

bool ComesFirst(const UserMissionProvider& a, const UserMissionProvider& b) {
    if (!a.UserMission || !b.UserMission) return a.UserMission && !b.UserMission;
    const UserMission &x = *a.UserMission, &y = *b.UserMission;
    if (x.Mission.Type() != y.Mission.Type()) return x.Mission.Type() > y.Mission.Type();
    if (IsCollected(x) != IsCollected(y)) return IsCollected(y);
    return x.Position < y.Position;
}

}  // namespace

void MissionListProvider::UpdateMissions(const std::vector<UserMissionPtr>& missions, std::int32_t emptyPlaces) {
    Clear();
    for (const UserMissionPtr& mission : missions) Add(std::make_shared<UserMissionProvider>(mission));
    UpdateEmptyMissions(emptyPlaces);
    SortMissionList();
    NotifyChanged();
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().UpdateNotifications();
}

void MissionListProvider::UpdateEmptyMissions(std::int32_t count) {
    std::vector<Item> empty;
    for (const Item& item : GetListData())
        if (!item->UserMission) empty.push_back(item);
    const auto present = std::int32_t(empty.size());
    if (present == count) return;
    for (std::int32_t i = present; i < count; ++i) Add(std::make_shared<UserMissionProvider>());
    for (std::int32_t i = 0; i < present - count; ++i) Remove(empty[std::size_t(i)]);
    NotifyChanged();
}

void MissionListProvider::SortMissionList() { Sort(ComesFirst); }

void MissionListProvider::UpdateMission(std::int32_t userMission) {
    bool isListed = false;
    for (const Item& item : GetListData()) {
        if (!item->UserMission || item->UserMission->Id != userMission) continue;
        item->SetDirty(true);
        isListed = true;
    }
    if (!isListed) return;
    SortMissionList();
    NotifyChanged();
}

}  // namespace KestrowLib::Quests
