/*
 * Binds the keys of the general game options to their members and turns one of them, the product
 * expression, into a regex on demand. The text is read like any other field; InitialSkuRegex
 * compiles it at the first call and keeps the outcome for later ones. The text must therefore be
 * in place before anyone asks for the expression.
 */
#include "client/servers/settings/server/game_options.h"

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib::Settings {

const engine::Regex* GameOptions::InitialSkuRegex() const {
    // An empty text is never compiled, so it yields null and not an expression that matches
    // everything.
    if (!isRegexBuilt_ && !InitialSkuRegexText.empty()) {
        try {
            // If the constructor throws, the optional stays empty, and that is what turns an
            // unreadable text into null below.
            initialSkuRegex_.emplace(InitialSkuRegexText);
        } catch (const engine::EngineException& problem) {
            // Other exception types pass through to the caller, and the flag below then stays
            // unset.
            KWLog::E(CommonLogCategories::Settings)("The server's expression for products can't be read: {0}",
                                                    problem.what());
        }
    }
    // Set after a failure too. The empty optional alone couldn't tell "not tried yet" from "tried
    // and failed", and a bad text would be compiled and logged again at every call.
    isRegexBuilt_ = true;
    // The pointer leads into this object: it must not outlive it, and a copy of the options has an
    // expression of its own.
    return initialSkuRegex_ ? &*initialSkuRegex_ : nullptr;
}

void ChangeNickOptions::Describe(ClassBuilder<ChangeNickOptions>& type) {
    type.Field("change_nick_for_all", &ChangeNickOptions::ChangeNickForAll)
        .Field("change_nick_is_active", &ChangeNickOptions::ChangeNickIsActive);
}

void LobbyButtonsOptionsElement::Describe(ClassBuilder<LobbyButtonsOptionsElement>& type) {
    type.Field("buttons", &LobbyButtonsOptionsElement::Buttons);
}

void LobbyButtonsOptions::Describe(ClassBuilder<LobbyButtonsOptions>& type) {
    type.Field("newbie", &LobbyButtonsOptions::Newbie).Field("normal", &LobbyButtonsOptions::Normal);
}

GameOptions::GameOptions() = default;

// The compiled expression and its flag are left out on purpose of the list: they are derived from
// InitialSkuRegexText and have no key.
void GameOptions::Describe(ClassBuilder<GameOptions>& type) {
    using Self = GameOptions;
    type.Field("fb_connect_reward", &Self::FbConnectReward)
        .Field("create_game_items_prefer_credits", &Self::CreateGameItemsPreferCredits)
        .Field("rounds_game_minimum_bet", &Self::RoundsGameMinimumBet)
        .Field("change_nick", &Self::ChangeNick)
        .Field("enable_lag_disconnect", &Self::EnableLagDisconnect)
        .Field("lobby_buttons", &Self::LobbyButtons)
        .Field("show_special_offer_sticker", &Self::ShowSpecialOfferSticker)
        .Field("minilobby_refresh_time", &Self::MinilobbyRefreshTime)
        .Field("special_offer_pack_id", &Self::SpecialOfferPackId)
        .Field("show_popup_no_ads", &Self::ShowPopupNoAds)
        .Field("popup_no_ads_pack_id", &Self::PopupNoAdsPackId)
        .Field("show_piggy_button", &Self::ShowPiggyButton)
        .Field("increase_bet_button_enabled", &Self::IncreaseBetButtonEnabled)
        .Field("minislots_native", &Self::MinislotsNative)
        .Field("enable_promotional_code", &Self::EnablePromotionalCode)
        .Field("show_lobby_minigame", &Self::ShowLobbyMinigame)
        .Field("show_welcome_popup", &Self::ShowWelcomePopup)
        .Field("rookie_hide_buttons", &Self::RookieHideButtons)
        .Field("rookie_show_waiting", &Self::RookieShowWaiting)
        .Field("features_no_personalization_mode", &Self::FeaturesNoPersonalizationMode)
        .Field("share_button_enabled", &Self::ShareButtonEnabled)
        .Field("has_init_config", &Self::HasInitConfig)
        .Field("use_lobby_payments", &Self::UseLobbyPayments)
        .Field("enable_predictive_segments", &Self::EnablePredictiveSegments)
        .Field("initial_sku_regex", &Self::InitialSkuRegexText);
}

}  // namespace KestrowLib::Settings
