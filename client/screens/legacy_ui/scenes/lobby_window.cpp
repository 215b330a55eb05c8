#include "client/screens/legacy_ui/scenes/lobby_window.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/string_extensions.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/culture/number_text.h"

namespace KestrowLib {

LobbyWindow::LobbyWindow(const engine::GameServerObject& params) {
    using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
    const auto words = Read::GetStringArray(params, "x", {});
    if (words.size() < 2) return;
    type_ = Read::GetString(params, "t", "");
    text_ = words[0];
    amount_ = engine::ParseInt64(words[1]).value_or(0);
    constexpr std::pair<const char*, Kind> kinds[] = {{"login.extracoins", Kind::ExtraCoins},
                                                      {"login.destroycoins", Kind::DestroyedCoins},
                                                      {"login.extracredits", Kind::ExtraCredits}};
    for (const auto& [name, kind] : kinds)
        if (EqualsIgnoreCase(type_, name)) kind_ = kind;
}

std::optional<CurrencyType> LobbyWindow::Currency() const {
    if (kind_ == Kind::Message) return std::nullopt;
    return kind_ == Kind::ExtraCredits ? CurrencyType::Credits : CurrencyType::Coins;
}

void LobbyWindow::HoldBack() {
    UserVariables* const player = IGameClient::Current().PlayerVariables();
    const auto currency = Currency();
    if (!currency || amount_ == 0 || !player || !player->IsLocalPlayer()) return;
    heldBack_ = {player->KestrowId(), player->Version};
    player->IncrementCurrency(*currency, -amount_, false, true);
}

void LobbyWindow::GiveBack() const {
    UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (player && heldBack_ == Balances{player->KestrowId(), player->Version})
        player->IncrementCurrency(*Currency(), amount_, true, true);
}

}  // namespace KestrowLib
