#include "client/features/campaigns/engine/own_answers.h"

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/scenes/current_scene.h"

namespace Kestrow::SDK::Campaign {
namespace {

using KestrowLib::CurrencyType;
using KestrowLib::GameClient;

template <CurrencyType Currency>
void OpenStore(const KnockData&) {
    KestrowLib::IStore::Current().OpenWithCurrency(Currency);
}

template <auto Operation>
void AskGame(const KnockData&) {
    if (GameClient* const game = GameClient::Get()) (game->*Operation)();
}

void Play(const KnockData&) {
    if (GameClient* const game = GameClient::Get()) game->Rooms().CampaignLobbyPlayFallback();
}

void SellPowerUps(const KnockData&) { KestrowLib::GameRequests::RequestCurrencyPacks(CurrencyType::PowerUps); }

/// From the options and the season it is about the game as a whole, from a match about its rules.
void Help(const KnockData& knock) {
    const std::string subject = KestrowLib::Extensions::MiscExt::GetString(knock.ClientData, "help_name");
    const bool isAboutRules = !subject.empty() && subject != "game_options" && subject != "battle_pass";
    if (!isAboutRules && KestrowLib::Doors::Current().Open("help")) return;
    const char* const page = isAboutRules ? "game.url_howto" : "game.url_help";
    KestrowLib::Utils::OpenInWebView(KestrowLib::ILocales::Current().Get(page), {.enableEscapeKey = true});
}

void WriteToSupport(const KnockData&) {
    if (KestrowLib::Doors::Current().Open("support")) return;
    const auto& texts = KestrowLib::ILocales::Current();
    KestrowLib::Utils::SendSupportMail(texts.Get("Settings.Support"), "", "");
}

void OpenMakersPage(const KnockData&) { KestrowLib::Settings::WebPageSettings::OpenMakerPage("system.follow.url"); }

void RefuseCode(const KnockData& knock) {
    const char* const text = knock.IsKnownToBackend ? "PopupStore.UnknownCode" : "PopupError.ConnectionLost";
    if (KestrowLib::CurrentScene::Get()) KestrowLib::NodePopups::ShowMessage(KestrowLib::ILocales::Current().Get(text));
}

constexpr struct {
    std::string_view decisionPoint;
    void (*answer)(const KnockData& knock);
} OwnAnswers[] = {
    {"NO_COINS", OpenStore<CurrencyType::Coins>},
    {"NO_CREDITS", OpenStore<CurrencyType::Credits>},
    {"OPEN_OFFERS_LOBBY", OpenStore<CurrencyType::Coins>},
    {"CLOSE_COINS_STORE", AskGame<&GameClient::OpenPopupFreeCoins>},
    {"NO_LIVES", AskGame<&GameClient::OpenPopupFreeLives>},
    {"NO_POWERUPS", SellPowerUps},
    {"LOBBY_PLAY", Play},
    {"DISCOUNT_CODE", RefuseCode},
    {"HELP", Help},
    {"CONTACT_SUPPORT", WriteToSupport},
    {"SOCIAL_NETWORK_FOLLOW_US", OpenMakersPage},
};

}  // namespace

void ProcessFallbackDecision(const KnockData& knock) {
    for (const auto& [decisionPoint, answer] : OwnAnswers)
        if (knock.DecisionPoint == decisionPoint)
            Extensions::SafeInvoke(engine::Delegate<void()>::Free([&knock, answer = answer] { answer(knock); }));
}

}  // namespace Kestrow::SDK::Campaign
