#pragma once

#include <string>
#include <vector>

#include "client/base/core/events/managed_event.h"
#include "client/base/core/serialization/hashable.h"

namespace KestrowLib {

/// The categories that KWLog writes have changed.
struct OnLogCategoriesChangeEvent : Events::IManagedEvent {};

/// One category of KWLog, as settings and admin screens list it. Two items are equal when their categories are.
struct LogCatItem : Kestrow::SDK::Serialization::Record<LogCatItem> {
    bool Enabled = true;       ///< in the default profile
    std::string FriendlyName;  ///< "HTTP"
    std::string Category;      ///< "kestrowlib.commonlogcategories.http"

    static void Describe(ClassBuilder<LogCatItem>& type);
    friend bool operator==(const LogCatItem& a, const LogCatItem& b) { return a.Category == b.Category; }
};

/// A named choice of categories.
struct LogProfile {
    std::string profileName;
    std::vector<std::string> logItems;  ///< category ids
    bool IsPreinstalled = false;        ///< may be neither overwritten nor deleted
};

/// Whoever looks for profiles finds all classes of this kind in the TypeRegistry.
class ILogProfileProvider : public virtual engine::Tracked {
public:
    virtual std::vector<LogProfile> CreateProfiles() = 0;
};

class CommonLogCatProvider : public ILogProfileProvider {
public:
    static void Describe(engine::ClassBuilder<CommonLogCatProvider>& type);

    /// Every category, in order.
    static std::vector<LogCatItem> GetCategories();
    std::vector<LogProfile> CreateProfiles() override;
};

}  // namespace KestrowLib
