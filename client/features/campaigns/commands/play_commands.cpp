#include "client/base/core/events/i_command_service.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/campaigns/commands/command_rows.h"
#include "client/features/campaigns/commands/guest_customisation.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/campaigns/promotions/hints.h"
#include "client/features/game_client/game_client.h"
#include "client/features/minigames/pages/minigame_carousel.h"
#include "client/features/online/rating/in_app_rating_provider.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/neighbours/i_device_services.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/theme/theme_manager.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Services::Campaign::Commands {
namespace {

using engine::Table;
using KestrowLib::GameClient;
namespace Fields = KestrowLib::Extensions::MiscExt;

template <auto Operation>
void AskGame(const Table&, const Table&) {
    if (GameClient* const game = GameClient::Get()) (game->*Operation)();
}

// Messages

void ShowToast(const Table& content, const Table&) {
    constexpr float Seconds = 3;
    constexpr std::pair<std::string_view, KestrowLib::MessageType> Kinds[] = {
        {"Chat", KestrowLib::MessageType::Chat},
        {"Warning", KestrowLib::MessageType::Warning},
        {"Error", KestrowLib::MessageType::Error},
        {"Gift", KestrowLib::MessageType::Gift}};
    const std::string wanted = Fields::GetString(content, "type", "Info");
    KestrowLib::MessageType type = KestrowLib::MessageType::Info;
    for (const auto& [name, kind] : Kinds)
        if (name == wanted) type = kind;
    KestrowLib::ToastManager::FireToast(type, Fields::GetString(content, "title", "Title"),
                                        Fields::GetString(content, "message", "Body"), Seconds);
}

void ShowHint(const Table& content, const Table&) {
    const std::string message = Fields::GetString(content, "message");
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::Events::ICommandService>()->Trigger(
        KestrowLib::HintMessageEvent(message));
    KestrowLib::IToasts::Current().FireInfoToast(KestrowLib::ILocales::Current().Get("Hint.Title"), message);
}

/// One of several addresses, by the player's choice on the page.
void FollowLink(const Table& content, const Table& data) {
    const auto addresses = Fields::GetList<std::string>(content, "URI");
    if (addresses.empty()) return;
    const int chosen = Fields::GetInt(data, "uri_data.uri");
    const bool isThere = Fields::InRange(addresses, chosen);
    const std::string& address = addresses[std::size_t(isThere ? chosen : 0)];
    Fields::GetBool(content, "webView") ? KestrowLib::Utils::OpenInWebView(address)
                                        : KestrowLib::Utils::OpenInBrowser(address);
}

void Knock(const Table& content, const Table&) {
    CampaignManagerService::Get().KnockAtOnce(Fields::GetString(content, "decisionPoint", "NONE"));
}

// Accounts and friends

void LinkAccount(const Table&, const Table&) { KestrowLib::ConnectionHelpers::MergeToFacebook(); }
void LogOut(const Table&, const Table&) {
    if (KestrowLib::ConnectionHelpers::IsLoggedWithFacebook()) KestrowLib::ConnectionHelpers::ForceDisconnect(true);
}
void AskForAdvertisingId(const Table&, const Table&) {
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IAdvertisingIdService>()->RequestAdvertisingIdentifier(
        "Campaigns");
}
void InviteFriends(const Table& content, const Table&) {
    KestrowLib::FacebookController::Current().OpenAppRequest(Fields::GetString(content, "message", "Kestrow"));
}

// Matches

void StartGame(const Table& content, const Table&) {
    GameClient* const game = GameClient::Get();
    if (game && Fields::GetString(content, "call") == "room.play") game->Rooms().RoomPlay(content);
}

/// The player may still think better of it.
void ProposeStake(const Table&, const Table&) {
    constexpr float Seconds = 180;
    const std::int64_t bet = KestrowLib::RoomInfo::Current().BetCoins;
    const std::string message = KestrowLib::ILocales::Current().Get(
        "ToastIncreaseBet.DoBet", {2 * bet, KestrowLib::IGameClient::Current().GetPlayerName()});
    const auto decide = [bet](bool accept) {
        if (accept) KestrowLib::ILobbyClient::Current().RequestIncreaseBet(bet);
    };
    KestrowLib::IToasts::Current().AddBetRaise(message, Seconds, engine::Delegate<void(bool)>::Free(decide));
}

void JoinTournament(const Table&, const Table&) { KestrowLib::GameRequests::RequestTournamentJoin(); }

/// As the back key does, which the page of the campaign that wants it would take.
engine::Task<> GoBackWhenFree() {
    const std::function<bool()> isFree = [] { return !KestrowLib::IPopups::Current().IsOpen("PopupCampaignWebview"); };
    co_await engine::Until(isFree);
    engine::Application::Current().Get<engine::Input>().PressKey(engine::Key::Escape);
}
void GoBack(const Table&, const Table&) {
    if (KestrowLib::CurrentScene::Get()) GoBackWhenFree();
}

void ChangeTheme(const Table& content, const Table&) {
    const std::string theme = Fields::GetString(content, "theme");
    if (!theme.empty() && KestrowLib::ThemeManager::HasInstance())
        KestrowLib::ThemeManager::Instance().UpdateTheme(theme);
}

void AskForRating(const Table&, const Table&) {
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::Services::Rating::IInAppRatingProvider>()
        ->OpenInAppRatingPopup();
}

/// For later: nothing opens now.
void ChooseMinigame(const Table& content, const Table&) {
    KestrowLib::WidgetMiniGameCarousel::MinigameUid() = Fields::GetString(content, "uid", "minislots");
}

/// Known, and without a meaning in this game.
void DoNothing(const Table&, const Table&) {}

}  // namespace

std::span<const Row> Play() {
    static constexpr Row Rows[] = {
        {"toast", ShowToast},
        {"show.hint", ShowHint},
        {"link", FollowLink},
        {"knock_decision_point", Knock},
        {"guest.custom_popups", CustomiseGuest},
        {"login.facebook", LinkAccount},
        {"login.facebook.cancel", LogOut},
        {"facebook.app_request", InviteFriends},
        {"request.idfa", AskForAdvertisingId},
        {"share", AskGame<&GameClient::ShareGame>},
        {"reconnect", AskGame<&GameClient::Reconnect>},
        {"game", StartGame},
        {"increaseBet", ProposeStake},
        {"tournament.register", JoinTournament},
        {"game.exit", GoBack},
        {"theme", ChangeTheme},
        {"open.no_lives", AskGame<&GameClient::OpenPopupFreeLives>},
        {"open.play_now", AskGame<&GameClient::OpenPlayNow>},
        {"open.native_ratings", AskForRating},
        {"open.ios_ratings", AskGame<&GameClient::RequestOpenIOSRatings>},
        {"game.activate_assist", AskGame<&GameClient::ToggleGameAssist>},
        {"open.tutorial", DoNothing},
        {"game.settings", DoNothing},
        {"metro", DoNothing},
        {"reload", DoNothing},
        {"minigame", DoNothing},
        {"open.minigames", ChooseMinigame},
    };
    return Rows;
}

}  // namespace Kestrow::SDK::Services::Campaign::Commands
