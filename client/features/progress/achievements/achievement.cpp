#include "client/features/progress/achievements/achievement.h"

#include <algorithm>
#include <tuple>

namespace KestrowLib {
namespace {

/// The one of that name, made at the end when there is none.
template <class Group>
Group& FindOrAdd(std::vector<Group>& groups, std::string Group::*nameOf, const std::string& name) {
    const auto found = std::ranges::find(groups, name, nameOf);
    if (found != groups.end()) return *found;
    groups.emplace_back().*nameOf = name;
    return groups.back();
}

}  // namespace

void AchievementExt::UpdateObject(const ServerObject& source) {
    Id = source.GetString("id");
    Title = source.GetString("title");
    Description = source.GetString("description");
    ImageUrl = source.GetString("image");
    Points = source.GetInt("points", 0);
    Achieved = source.GetBool("achieved", false);
    CategoryName = source.GetString("category");
    CategoryOrder = source.GetInt("c_ord", 0);
    SubcategoryName = source.GetString("subcategory");
    SubcategoryOrder = source.GetInt("ord", 0);
}

std::vector<AchievementCategoryData> GroupAchievements(std::vector<AchievementExt> all) {
    std::erase_if(all, [](const AchievementExt& one) { return !one.IsValid(); });
    std::ranges::stable_sort(
        all, {}, [](const AchievementExt& one) { return std::tuple(one.CategoryOrder, one.SubcategoryOrder); });
    std::vector<AchievementCategoryData> categories;
    for (AchievementExt& one : all) {
        auto& category = FindOrAdd(categories, &AchievementCategoryData::CategoryName, one.CategoryName);
        auto& block =
            FindOrAdd(category.Subcategories, &AchievementSubcategoryData::SubcategoryName, one.SubcategoryName);
        block.Achievements.push_back(std::move(one));
    }
    return categories;
}

}  // namespace KestrowLib
