/*
 * Gives the analytics enums their names and turns the short form of an event into a full builder.
 */
#include "client/base/core/neighbours/i_ui_analytics.h"

namespace KestrowLib {

// The pointer only selects the overload and is never read. The numbers repeat the order of the
// enum in the header, so a value inserted there shifts those after it and must be matched here.
std::vector<engine::EnumValue> EnumNames(UIType*) {
    return {{"NONE", 0},         {"BUTTON", 1},     {"SCENE", 2},         {"POPUP", 3},        {"WEBVIEW", 4},
            {"AVATAR", 5},       {"SCROLL", 6},     {"CAMPAIGN", 7},      {"UNLOCK", 8},       {"TUTORIAL", 9},
            {"LOGIN_START", 10}, {"LOGIN_END", 11}, {"LOBBY_LOADED", 12}, {"TUTORIAL_V2", 13}, {"GAME_EVENT", 14}};
}
std::vector<engine::EnumValue> EnumNames(UIAction*) {
    return {{"NONE", 0}, {"CLICK", 1}, {"SHOW", 2}, {"HIDE", 3}, {"SCROLL", 4}, {"BACK_BUTTON", 5}, {"UPDATE", 6}};
}
std::vector<engine::EnumValue> EnumNames(UITime*) {
    return {{"NONE", 0},         {"ENTRY", 1},        {"LOGIN", 2},     {"LOBBY", 3},
            {"GAME_WAITING", 4}, {"GAME_PLAYING", 5}, {"GAME_ENDED", 6}};
}

void IUIAnalytics::RegisterUIEvent(const std::string& name, const std::string& description, UIType type) {
    // LOBBY_LOADED still counts as LOGIN, not LOBBY: it closes the login steps. A BUTTON gets
    // NONE.
    const bool isLogin = type == UIType::LOGIN_START || type == UIType::LOGIN_END || type == UIType::LOBBY_LOADED;
    // The action is CLICK even for login steps, and the location stays empty.
    RegisterUIEvent(UIAnalyticsEventBuilder(UIAction::CLICK, type)
                        .SetWidgetName(name)
                        .SetObjectDesc(description)
                        .SetUITime(isLogin ? UITime::LOGIN : UITime::NONE));
}

}  // namespace KestrowLib
