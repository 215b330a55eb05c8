// What scenes of the older family open, by themselves or when they are asked.

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/scenes/sprite_scene.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/travel/traveler.h"

namespace KestrowLib {
namespace {

/// Errors of the game server that lead to the store, or need more than a line.
constexpr int SystemErrors[] = {2, 15, 27, 35};
constexpr int SilentError = 999;

/// Waits for the next scene that looks for it.
struct FrontendError {
    // An empty message means that no error is waiting, whatever the code says.
    std::string message;
    int code = 0;

    // Held by the application and not by a scene, so it outlasts the change from one scene to the
    // next. There is one slot: a newer error replaces one that nobody has shown yet.
    static FrontendError& Pending() { return engine::Application::Current().Get<FrontendError>(); }
};

void ShowSystemPopup(const std::string& text, PopupSystem::Options options) {
    const auto init = [text, options = std::move(options)](PopupSystem& popup) { popup.Init(text, options); };
    Node::OpenPopup<PopupSystem>(engine::Delegate<void(PopupSystem&)>::Free(init));
}

}  // namespace

// What the game server tells

void SpriteScene::OnAdminMessage(const ServerCommand& command) {
    const std::string key = ServerObjectUtils::GetString(command.ClientEvent()->parameters, "message", "");
    ShowSystemPopup(ILocales::Current().Get(key), {.type = PopupSystem::SimpleMessage});
}

void SpriteScene::OnReceivedError(const ServerCommand& command) {
    const engine::GameServerObject params = command.Params();
    // An error without an id becomes -1, which opens nothing below, just as SilentError does; both
    // still reach IScene at the end.
    const int id = ServerObjectUtils::GetInt(params, "idMessage", -1);
    const std::string key = "PopupSystem.ErrorMessage." + std::to_string(id);
    // An id in the list also serves as the popup's type: 15 opens a system popup of type 15 with
    // the translated text. Another one, such as 7, shows an error message and hands over the key
    // "PopupSystem.ErrorMessage.7" itself.
    if (std::find(std::begin(SystemErrors), std::end(SystemErrors), id) != std::end(SystemErrors)) {
        const int currency = ServerObjectUtils::GetByte(params, "currencyType", 0);
        ShowSystemPopup(ILocales::Current().Get(key), {.type = id, .currencyType = currency});
    } else if (id >= 0 && id != SilentError) {
        Node::ShowErrorMessage(key);
    }
    IScene::OnReceivedError(command);
}

void SpriteScene::OpenPopupLevelUp(const engine::GameServerObject& params) {
    IPopups::Current().Open({.popup = "PopupLevelUp",
                             .data = ServerObjectHelpers::ToHash(params),
                             .moment = ScreenMoment::InLobbyOrMatch,
                             .delay = LevelUpSeconds});
}

void SpriteScene::OnPurchaseFeedback(const Services::InApps::StoreControllerOnPurchaseReceivedEvent& event) {
    // A purchase that arrives while feedback is muted gets no popup later either, as nothing is
    // stored here.
    if (!BaseScene().PurchaseFeedbackMuted) OpenNamed("PopupPurchaseFeedback", event.Payment);
}

// What others ask for

void SpriteScene::OnPlayNowRequest() {
    if (ILobbyClient::Current().OffersChoiceOfRooms())
        OpenNamed("PopupPlayNow");
    else
        IScene::OnPlayNowRequest();
}

void SpriteScene::ShowExpiredMessage() {
    const ILocales& texts = ILocales::Current();
    Node::ShowMessage(texts.Get("PopupSystem.ExpiredMessage"), {.title = texts.Get("PopupSystem.ExpiredTitle")});
}

// Both a system popup and the loading display stand in the way of gifts.
bool SpriteScene::CanHandleGifts() const { return !Node::IsPopupOpen<PopupSystem>() && !Node::IsLoadingShown(); }

// Errors that outlive a scene

void SpriteScene::SetFrontendErrorStatic(const std::string& message, int code) {
    FrontendError::Pending() = {message, code};
}

void SpriteScene::SetFrontendError(const std::string& message, int code, bool logout, bool showNow) {
    KWLog::E(CommonLogCategories::Scene)("SetFrontendError: {0}", message);
    // Stored before the branches: CheckForFrontendError takes the error from this slot, and after
    // a disconnect it has to be waiting for the scene that follows.
    SetFrontendErrorStatic(message, code);
    // Logging out wins over showing at once. With neither, the error stays in the slot until a
    // scene calls CheckForFrontendError.
    if (logout)
        IConnectionStateService::Current().ForceDisconnect();
    else if (showNow)
        CheckForFrontendError();
}

bool SpriteScene::CheckForFrontendError() {
    // Taking the error empties the slot, so it is shown once. As this happens before the event is
    // triggered, a new error set by a listener stays pending and isn't wiped out.
    const FrontendError error = std::exchange(FrontendError::Pending(), {});
    if (error.message.empty()) return false;
    Events::GlobalEventManager::TriggerEvent(Events::FrontendErrorEvent(error.message, error.code));
    KWLog::D(CommonLogCategories::Scene)("CheckForFrontendError: {0} [{1}]", error.message, error.code);
    // The loading display is closed before the message opens.
    Node::CloseLoading();
    Node::ShowErrorMessage(error.message, FeedbackType::Error, false);
    return true;
}

}  // namespace KestrowLib
