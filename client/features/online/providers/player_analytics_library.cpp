/*
 * Records events locally, a UI interaction in words and other events as their name followed by
 * their parameters in JSON.
 */
#include "client/features/online/providers/player_analytics_library.h"

#include "engine/data/json.h"

namespace Kestrow::SDK::Analytics::PlayerAnalytics {
namespace {

/// What the player did, for people: "click button Play at Home, lobby: 2 seats".
std::string InWords(const engine::Table& interaction) {
    // The rest of the event, such as the player's level and balances that the provider adds, stays
    // out of the words.
    constexpr std::pair<const char*, const char*> Parts[] = {
        {"", "uiAction"}, {" ", "uiType"},    {" ", "uiName"},     {" at ", "uiLocation"},
        {", ", "uiTime"}, {" #", "idObject"}, {": ", "descObject"}};
    std::string words;
    // A missing part takes its separator with it: uiAction "click" and uiLocation "Home" alone
    // give "click at Home".
    for (const auto& [before, name] : Parts)
        if (const auto* const text = interaction[name].If<std::string>()) words += before + *text;
    return words;
}

}  // namespace

void PlayerAnalyticsStandIn::Describe(engine::ClassBuilder<PlayerAnalyticsStandIn>& type) {
    type.Implements<IPlayerAnalyticsLibrary>();
}

void PlayerAnalyticsStandIn::Record(const AnalyticsEvent& event) {
    lines_.Write(event.EventName == "uiInteraction"
                     ? InWords(event.Parameters)
                     : event.EventName + " " + engine::WriteJson(event.Parameters).value_or("{}"));
}

}  // namespace Kestrow::SDK::Analytics::PlayerAnalytics
