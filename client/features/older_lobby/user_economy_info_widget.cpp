#include "client/features/older_lobby/user_economy_info_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/anim/tween_targets.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

constexpr float ChangeSeconds = 2;  ///< that a gain or a loss is seen

void BuyCoins() { IStore::Current().OpenWithCurrency(CurrencyType::Coins); }

}  // namespace

void UserEconomyInfoWidget::Describe(engine::ClassBuilder<UserEconomyInfoWidget>& type) {
    type.Base<Node>()
        .Field("roomFace", &UserEconomyInfoWidget::roomFace_)
        .Field("fullFace", &UserEconomyInfoWidget::fullFace_);
}

void UserEconomyInfoWidget::OnStart() {
    Node::OnStart();
    OnChildTouched("ButtonCoins", BuyCoins);
    OnChildTouched("ButtonCredits", [] { IStore::Current().OpenWithCurrency(CurrencyType::Credits); });
    OnChildTouched("ButtonItemShop", [] { IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true}); });
    OnChildTouched("ButtonLockCoins", [this] { TellLimit(); });
    for (const char* const label : {"LabelCoinsAdded", "LabelCreditsAdded"})
        if (auto* const added = GetChildLabel(label)) added->SetAlpha(0);
    UserVariables* const player = IGameClient::Current().PlayerVariables();
    if (!player) return;
    player->OnValuesChanged.AddListener<&UserEconomyInfoWidget::OnUserVariablesUpdated>(this);
    OnUserVariablesUpdated(*player, false, false);
}

void UserEconomyInfoWidget::OnUserVariablesUpdated(const UserVariables& player, bool animate, bool) {
    if (!IGameClient::Current().NotifyVariablesUpdated()) return;
    ShowChange("LabelCoinsAdded", lastCoinAmount_, player.Coins, animate);
    ShowChange("LabelCreditsAdded", lastCreditAmount_, player.Credits, animate);
    ShowLimit(player);
}

void UserEconomyInfoWidget::ShowChange(const char* label, std::int64_t& last, std::int64_t balance, bool animate) {
    const std::int64_t change = balance - std::exchange(last, balance);
    auto* const added = GetChildLabel(label);
    if (!added || !animate || change == 0) return;
    added->SetText((change > 0 ? "+" : "") + Extensions::MiscExt::ToStringLocale(change));
    engine::KillTweensOf(*added);
    added->SetAlpha(1);
    engine::FadeTo(*added, 0, ChangeSeconds).SetEase(engine::Ease::InCubic);
}

void UserEconomyInfoWidget::ShowLimit(const UserVariables& player) {
    Button* const button = GetChildButton("ButtonLockCoins");
    if (!button) return;
    button->Object().SetActive(player.MaxCoins > 0);
    auto* const icon = GetChildSprite("Icon", *button);
    if (icon) icon->SetSprite(player.Coins < player.MaxCoins ? roomFace_ : fullFace_);
}

void UserEconomyInfoWidget::TellLimit() {
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    const ILocales& texts = ILocales::Current();
    const std::string limit = Extensions::MiscExt::ToStringLocale(player ? player->MaxCoins : 0);
    const auto onAccept = [](bool accepts) {
        if (accepts) BuyCoins();
    };
    ShowMessage(texts.Get("LockLimit.Message", {limit}),
                {.title = texts.Get("LockLimit.Title"), .onAccept = engine::Delegate<void(bool)>::Free(onAccept)});
}

}  // namespace KestrowLib
