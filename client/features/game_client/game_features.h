#pragma once

#include <cstdint>

namespace KestrowLib {

/// What this game has of all that the shared screens could show. A game with more, or less, says so in its own client.
class GameFeatures {
public:
    virtual ~GameFeatures() = default;

    /// New players are welcomed, if the server's options say so.
    virtual bool FeaturesWelcomePopup() const;
    virtual bool FeaturesTutorial() const { return false; }
    virtual bool LobbyHasEnvInfo() const { return true; }

    /// Players meet only those who speak their language.
    virtual bool FeaturesLocalizedRooms() const { return false; }
    /// Players choose a mode before a quick match.
    virtual bool FeaturesGameModes() const { return false; }
    /// The levels from which on players make rooms of their own, and join those for the rich.
    virtual std::int32_t GetMinLevelCreateGame() const { return 0; }
    virtual std::int32_t GetMinLevelForVipMatch() const { return 0; }

    virtual bool FeaturesLobbyChat() const { return true; }
    virtual bool FeaturesFriends() const { return true; }
    virtual bool FriendListWidget() const { return true; }
    virtual bool FeaturesFriendsConnectionToasts() const { return FeaturesFriends(); }
    virtual bool FeaturesChallengeButton() const { return true; }
    virtual bool FeaturesGiveCardButton() const { return false; }

    virtual bool FeaturesMiniGameQuiz() const { return true; }
    /// Adverts pay.
    virtual bool ShowRewards() const { return true; }
};

namespace GameRequests {
/// Not while the popup with the daily bonus is open.
bool RequestDailyBonus();
}  // namespace GameRequests

}  // namespace KestrowLib
