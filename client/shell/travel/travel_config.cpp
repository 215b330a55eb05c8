/*
 * Builds the description of a travel: where to go, how the screen is covered and which content is
 * needed. The two factories fill in a style, and the chained setters then refine the same object.
 * Most setters skip empty input, so callers can pass on optional settings unchecked.
 */
#include "client/shell/travel/travel_config.h"

#include <algorithm>

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib {

TravelStyle::TravelStyle(int fadeTime, engine::Color fadeColor, bool showLoading, std::string loadingMsg)
    : FadeTime(fadeTime), FadeColor(fadeColor), ShowLoading(showLoading), LoadingMsg(std::move(loadingMsg)) {
    // The text is looked up here and stored, not at the time it is shown, so the locales must be
    // available when a style is made, even for one that shows no loading screen.
    if (LoadingMsg.empty()) LoadingMsg = ILocales::Current().Get("PopupLoading.loading");
}

TravelConfig::TravelConfig(std::string sceneName, engine::Delegate<void()> onFinished, bool waitForGlobalServices,
                           TravelStyle style)
    : SceneName(std::move(sceneName)),
      OnFinished(std::move(onFinished)),
      WaitForGlobalServices(waitForGlobalServices),
      Style(std::move(style)) {}

TravelConfig TravelConfig::Default(std::string sceneName, engine::Delegate<void()> onFinished,
                                   bool waitForGlobalServices, std::optional<engine::Color> fadeColor) {
    return {std::move(sceneName), std::move(onFinished), waitForGlobalServices,
            TravelStyle(1, DefaultColor(fadeColor), true)};
}

TravelConfig TravelConfig::Transparent(std::string sceneName, engine::Delegate<void()> onFinished,
                                       bool waitForGlobalServices) {
    // A fade time of 0 makes the cover leave out the dim, and false leaves out the loading screen
    // unless somebody is waiting behind it already.
    return {std::move(sceneName), std::move(onFinished), waitForGlobalServices, TravelStyle(0, DefaultColor(), false)};
}

TravelConfig& TravelConfig::SetMessage(const std::string& localeKey, const engine::ValueList& args) {
    if (!localeKey.empty()) Style.LoadingMsg = ILocales::Current().Get(localeKey, args);
    return *this;
}

TravelConfig& TravelConfig::AddMasterBundle(const std::string& name) {
    // Unlike the resources below, a name added twice is listed twice.
    if (!name.empty()) MasterBundles.push_back(name);
    return *this;
}

TravelConfig& TravelConfig::SetLoadingBundle(const std::string& name) {
    if (!name.empty()) LoadingBundle = name;
    return *this;
}

TravelConfig& TravelConfig::AddAddressableResource(const std::vector<TravelResources>& resources) {
    // Compares with what is already in the list, including entries added by this very loop, so
    // duplicates within the argument are dropped as well. The order of first mention is kept.
    for (const TravelResources& wanted : resources)
        if (std::find(Resources.begin(), Resources.end(), wanted) == Resources.end()) Resources.push_back(wanted);
    return *this;
}

}  // namespace KestrowLib
