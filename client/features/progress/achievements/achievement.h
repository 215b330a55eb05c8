#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// A goal that the game server has for players, and whether this one has reached it.
struct AchievementExt : ServerObjectWrapper<AchievementExt> {
    std::string Id, Title, Description, ImageUrl;
    std::int32_t Points = 0;
    bool Achieved = false;
    std::string CategoryName, SubcategoryName;
    std::int32_t CategoryOrder = 0, SubcategoryOrder = 0;

    bool IsValid() const { return !Id.empty() && !Title.empty(); }
    void UpdateObject(const ServerObject& source);
};

struct AchievementSubcategoryData {
    std::string SubcategoryName;
    std::vector<AchievementExt> Achievements;
};
struct AchievementCategoryData {
    std::string CategoryName;
    std::vector<AchievementSubcategoryData> Subcategories;
};

/// All that there are, and which of them this account has. Nothing when the game server doesn't say it.
engine::Task<std::optional<std::vector<AchievementExt>>> AskForAchievements(std::int64_t account);

/// In the order that the server gives them. Those that aren't valid are left out.
std::vector<AchievementCategoryData> GroupAchievements(std::vector<AchievementExt> all);

}  // namespace KestrowLib
