#include "client/features/progress/achievements/achievement.h"

#include <algorithm>
#include <tuple>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/servers/net/requests/requests.h"
#include "engine/tasks/scheduler.h"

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

const AchievementType AchievementType::ACHIEVEMENT("ACHIEVEMENT"), AchievementType::CAMPAIGN("CAMPAIGN"),
    AchievementType::HIDDEN("HIDDEN"), AchievementType::UNKNOWN("UNKNOWN");

const AchievementType& AchievementType::Of(std::string_view name) {
    for (const AchievementType* type : {&ACHIEVEMENT, &CAMPAIGN, &HIDDEN})
        if (type->ToString() == name) return *type;
    return UNKNOWN;
}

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
    Benefits = Core::Benefit::CreateFromArray(source.GetCollection("ben"));
    DirectShare = source.GetBool("directShare", false);
    FacebookUrl = source.ContainsKey("fb") ? std::optional(source.GetString("fb")) : std::nullopt;
    Type = AchievementType::Of(source.GetString("t"));
}

std::string AchievementExt::ToString() const {
    std::string text = "\nAchievement [id=" + Id + ", imageUrl=" + ImageUrl + ", points=" + std::to_string(Points) +
                       ", title=" + Title + ", description=" + Description + ", category=" + CategoryName +
                       ", [benefits=";
    for (const Core::Benefit& benefit : Benefits) text += benefit.ToString();
    return text + "] - [Achieved=" + (Achieved ? "True" : "False") + ", categoryName=" + CategoryName +
           ", categoryOrder=" + std::to_string(CategoryOrder) + ", subcategoryName=" + SubcategoryName +
           ", subcategoryOrder=" + std::to_string(SubcategoryOrder) + "]\n";
}

/// Nothing can be asked while somebody else waits for an answer of the same name.
engine::Task<std::optional<std::vector<AchievementExt>>> AskForAchievements(std::int64_t account) {
    constexpr int MostTries = 6;
    constexpr float Pause = 1;  // in seconds
    for (int i = 0; i < MostTries; ++i) {
        const auto answer = co_await GameRequests::RequestAchievementList.Ask(account);
        if (answer.Success()) {
            std::vector<AchievementExt> all;
            ServerObject(answer.Result->Params()).Read("achievements", all);
            for (const AchievementExt& one : all) KWLog::L(CommonLogCategories::GameServer)("{0}", one.ToString());
            co_return all;
        }
        if (answer.Error != AsyncExtensionRequestResult::Repeated) break;
        co_await engine::Delay(Pause);
    }
    co_return std::nullopt;
}

std::vector<AchievementCategoryData> GroupAchievements(std::vector<AchievementExt> all) {
    std::erase_if(all, [](const AchievementExt& one) { return !one.IsValid() || (one.IsHidden() && !one.Achieved); });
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
