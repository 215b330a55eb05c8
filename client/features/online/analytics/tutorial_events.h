#pragma once

#include <string>

namespace TandrelRudivirod::Application::Analytics {

/// How far new players get.
struct ZuruvevTutorialAnalyticsEvents {
    /// Of players who aren't new any more, and of rookies, only what is forced.
    static void RegisterEvent(const std::string& eventName, const std::string& description, bool isRookie, bool force);
    /// "Step1.V2.Roll" becomes "step1_roll": versions are left out.
    static std::string ConvertToAnalyticsNomenclature(const std::string& data, char separator);
};

}  // namespace TandrelRudivirod::Application::Analytics
