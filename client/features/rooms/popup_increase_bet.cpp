#include "client/features/rooms/popup_increase_bet.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void PopupIncreaseBet::Describe(engine::ClassBuilder<PopupIncreaseBet>& type) { type.Base<Popup>(); }

void PopupIncreaseBet::ShowData(const engine::Table& data) { Init(Extensions::MiscExt::GetLong(data, "bel")); }

engine::ValueList PopupIncreaseBet::Words() const {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    return {2 * betCoins_, player ? player->NickName() : std::string()};
}

void PopupIncreaseBet::Init(std::int64_t betCoins) {
    betCoins_ = betCoins;
    const std::pair<const char*, const char*> texts[] = {{"LabelTitle", "PopupIncreaseBet.Title"},
                                                         {"LabelText", "PopupIncreaseBet.Message"}};
    for (const auto& [label, key] : texts) SetChildText(label, ILocales::Current().Get(key, Words()));
    OnChildTouched("AcceptButton", [this] { OnAccept(); });
    OnChildTouched("CancelButton", [this] { Close(); });
}

void PopupIncreaseBet::OnAccept() {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (player && player->Coins >= 2 * betCoins_) {
        ILobbyClient::Current().RequestIncreaseBet(betCoins_);
    } else {
        IToasts::Current().FireErrorToast("", ILocales::Current().Get("ToastIncreaseBet.NoCoins", Words()));
        ICampaigns::Current().KnockDecisionPoint("NO_COINS");
    }
    Close();
}

}  // namespace KestrowLib
