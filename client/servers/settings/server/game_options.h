#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"
#include "engine/culture/regex.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct ChangeNickOptions : Record<ChangeNickOptions> {
    bool ChangeNickForAll = false;
    bool ChangeNickIsActive = false;

    static void Describe(ClassBuilder<ChangeNickOptions>& type);
};

struct LobbyButtonsOptionsElement : Record<LobbyButtonsOptionsElement> {
    std::vector<std::string> Buttons;

    static void Describe(ClassBuilder<LobbyButtonsOptionsElement>& type);
};

struct LobbyButtonsOptions : Record<LobbyButtonsOptions> {
    std::vector<LobbyButtonsOptionsElement> Newbie, Normal;

    static void Describe(ClassBuilder<LobbyButtonsOptions>& type);
};

/// Switches and amounts that the server turns for everybody.
struct GameOptions : Record<GameOptions> {
    GameOptions();

    std::int32_t FbConnectReward = 900;
    bool CreateGameItemsPreferCredits = false;
    std::int64_t RoundsGameMinimumBet = 0;
    ChangeNickOptions ChangeNick;
    bool EnableLagDisconnect = true;  ///< a game server that answers too late counts as lost
    LobbyButtonsOptions LobbyButtons;
    bool ShowSpecialOfferSticker = false;
    float MinilobbyRefreshTime = 0;
    std::string SpecialOfferPackId = "PACK-ITEMPACK-GENERIC-LABEL";
    bool ShowPopupNoAds = true;
    std::string PopupNoAdsPackId = "PACK-ITEMPACK-GENERIC-SP1";
    bool ShowPiggyButton = false;
    bool IncreaseBetButtonEnabled = false;
    bool MinislotsNative = false;
    bool EnablePromotionalCode = false;
    bool ShowLobbyMinigame = true;
    bool ShowWelcomePopup = true;
    bool RookieHideButtons = false;
    bool RookieShowWaiting = true;
    bool FeaturesNoPersonalizationMode = false;
    bool ShareButtonEnabled = false;
    bool HasInitConfig = true;
    bool UseLobbyPayments = true;  ///< false: a payment notice from the game server carries the payment itself
    bool EnablePredictiveSegments = true;
    std::string InitialSkuRegexText;

    /// The products that the store registers at its start besides those it must; none when the server names none, or
    /// something that is no expression.
    const engine::Regex* InitialSkuRegex() const;

    static void Describe(ClassBuilder<GameOptions>& type);

private:
    mutable std::optional<engine::Regex> initialSkuRegex_;
    mutable bool isRegexBuilt_ = false;
};

}  // namespace KestrowLib::Settings
