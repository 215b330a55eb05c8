#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/util/collections/string_enum_base.h"
#include "client/features/goods/records/older_benefit.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Which sort of goal it is. Players don't read of a hidden one until they have reached it.
class AchievementType : public StringEnumBase {
public:
    static const AchievementType ACHIEVEMENT, CAMPAIGN, HIDDEN, UNKNOWN;

    /// The one that the game server calls so; UNKNOWN for any other text.
    static const AchievementType& Of(std::string_view name);

private:
    using StringEnumBase::StringEnumBase;
};

/// A goal that the game server has for players, and whether this one has reached it.
struct AchievementExt : ServerObjectWrapper<AchievementExt> {
    std::string Id, Title, Description, ImageUrl;
    std::int32_t Points = 0;
    bool Achieved = false;
    std::string CategoryName, SubcategoryName;
    std::int32_t CategoryOrder = 0, SubcategoryOrder = 0;
    std::vector<Core::Benefit> Benefits;     ///< what reaching it brings
    bool DirectShare = false;                ///< friends hear of it without a question
    std::optional<std::string> FacebookUrl;  ///< the page of a social network that tells of it
    AchievementType Type = AchievementType::UNKNOWN;

    bool IsValid() const { return !Id.empty() && !Title.empty(); }
    bool HasFacebookUrl() const { return FacebookUrl.has_value(); }
    bool IsHidden() const { return Type == AchievementType::HIDDEN; }
    /// The server may word the same one anew.
    friend bool operator==(const AchievementExt& a, const AchievementExt& b) { return a.Id == b.Id; }
    /// For the log.
    std::string ToString() const;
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

/// In the order that the server gives them. Those that aren't valid are left out, and hidden ones until they are
/// reached.
std::vector<AchievementCategoryData> GroupAchievements(std::vector<AchievementExt> all);

}  // namespace KestrowLib
