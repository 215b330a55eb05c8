/*
 * Sends tutorial steps as user interface events, and turns the names of steps into lower-case
 * names joined by underscores.
 */
#include "client/features/online/analytics/tutorial_events.h"

#include <sstream>

#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/culture/culture.h"

namespace TandrelRudivirod::Application::Analytics {

void ZuruvevTutorialAnalyticsEvents::RegisterEvent(const std::string& eventName, const std::string& description,
                                                   bool isRookie, bool force) {
    // A forced event skips both tests, so the lobby client isn't asked for it, nor is it for a
    // rookie.
    if (force || (!isRookie && KestrowLib::ILobbyClient::Current().IsNewbiePlayer()))
        KestrowLib::IUIAnalytics::Current().RegisterUIEvent(eventName, description, KestrowLib::UIType::TUTORIAL_V2);
}

/// A version in front leaves its "_" behind: the services know those names.
std::string ZuruvevTutorialAnalyticsEvents::ConvertToAnalyticsNomenclature(const std::string& data, char separator) {
    std::istringstream pieces(data);
    std::string result;
    bool isFirst = true;
    // "V2.Step1" gives "_step1": isFirst is cleared after each piece, also after one that was left
    // out.
    for (std::string piece; std::getline(pieces, piece, separator); isFirst = false)
        if (!piece.starts_with('V')) result += (isFirst ? "" : "_") + piece;
    // Lower case comes last, because the test for versions looks for a capital "V".
    return engine::Culture::Invariant().ToLower(result);
}

}  // namespace TandrelRudivirod::Application::Analytics
