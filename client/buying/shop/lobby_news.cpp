/*
 * Turns two server extensions and the app's own purchase event into events that the lobby can
 * listen to.
 */
#include "client/buying/shop/lobby_news.h"

#include "client/core/neighbours/i_server_events.h"
#include "client/settings/project_settings.h"

namespace TandrelRudivirod::Domain {

void LobbyNews::Describe(engine::ClassBuilder<LobbyNews>& type) {
    type.Inject(&LobbyNews::server_).Inject(&LobbyNews::events_);
}

// Subscribes only here because events_ is injected and can't be used in the constructor.
void LobbyNews::PostInjection() {
    using Handler = KestrowLib::ServerExtensionHandler;
    const auto onLevelUp = [this](const Payload& levelUp) { LevelUpReceived.InvokeSafe(levelUp); };
    events_->SubscribeToServerExtension(*this, "lobby.levelUp", Handler(*this, onLevelUp));
    events_->SubscribeToServerExtension(*this, "currency.packs", Handler::Of<&LobbyNews::OnPacks>(this));
    AddEventListener<&LobbyNews::OnPurchase>(this);
}

void LobbyNews::OnPacks(const Payload& page) {
    if (!page.ContainsKey("zone")) CurrencyPacksReceived.InvokeSafe(page);
}

// Returns nothing: the answer comes back under the same extension name and reaches listeners
// through OnPacks.
void LobbyNews::RequestCurrencyPacks(std::int32_t currency) {
    server_->SendRequest("currency.packs",
                         {{"pm", KestrowLib::ProjectSettings::GetPaymentPlatform()}, {"ct", currency}});
}

}  // namespace TandrelRudivirod::Domain
