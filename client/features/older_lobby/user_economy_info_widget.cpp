#include "client/features/older_lobby/user_economy_info_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/minigames/hourly/hourly_presents.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/anim/tween_targets.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

constexpr float ChangeSeconds = 2;  ///< that a gain or a loss is seen

void BuyCoins() { IStore::Current().OpenWithCurrency(CurrencyType::Coins); }

}  // namespace

void UserEconomyInfoWidget::Describe(engine::ClassBuilder<UserEconomyInfoWidget>& type) {
    type.Base<Node>()
        .Field("roomFace", &UserEconomyInfoWidget::roomFace_)
        .Field("fullFace", &UserEconomyInfoWidget::fullFace_)
        .Field("spriteBonusAlertLobbyBackCoins", &UserEconomyInfoWidget::coinPresent_)
        .Field("spriteBonusAlertLobbyBackCredits", &UserEconomyInfoWidget::creditPresent_);
}

void UserEconomyInfoWidget::OnStart() {
    Node::OnStart();
    HourlyPresents::Current().OnChanged.AddListener<&UserEconomyInfoWidget::ShowPresents>(this);
    ShowPresents();
    OnChildTouched("ButtonCoins", BuyCoins);
    OnChildTouched("ButtonCredits", [] { IStore::Current().OpenWithCurrency(CurrencyType::Credits); });
    OnChildTouched("ButtonItemShop", [] { IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true}); });
    OnChildTouched("ButtonLockCoins", [this] { TellLimit(); });
    for (const char* const label : {"LabelCoinsAdded", "LabelCreditsAdded"})
        if (auto* const added = GetChildLabel(label)) added->SetAlpha(0);
    FollowPlayer();
}

void UserEconomyInfoWidget::OnPlayerChanged(const UserVariables& player, bool animate) {
    Show(coins_, player.Coins, animate);
    Show(credits_, player.Credits, animate);
    ShowLimit(player);
}

/// Only what is gained is counted: neither what is spent nor the first balance.
void UserEconomyInfoWidget::Show(Purse& purse, std::int64_t balance, bool animate) {
    const std::int64_t before = std::exchange(purse.last, balance), change = balance - before;
    if (animate && change == 0) return;
    const bool isGain = animate && before != 0 && change > 0;
    if (auto* const number = GetChildWidget<RichTextWidgets::TextNumberAnimated>(purse.number))
        isGain ? number->SetNextValue(balance) : number->ForceValue(balance);
    if (isGain) Celebrate(purse.currency, change);
    auto* const added = GetChildLabel(purse.added);
    if (!added || !animate) return;
    added->SetText((change > 0 ? "+" : "") + Extensions::MiscExt::ToStringLocale(change));
    engine::KillTweensOf(*added);
    added->SetAlpha(1);
    engine::FadeTo(*added, 0, ChangeSeconds).SetEase(engine::Ease::InCubic);
}

void UserEconomyInfoWidget::Celebrate(CurrencyType currency, std::int64_t gain) const {
    const bool isCelebrated = engine::Application::Current().Scenes().FindObject("AnimationCoinsExplosion(Clone)");
    if (!isCelebrated || !Object().IsActiveInHierarchy()) IGameClient::Current().OpenPopupCurrencyAdded(currency, gain);
}

void UserEconomyInfoWidget::ShowPresents() {
    Extensions::MiscExt::SetActive(coinPresent_, HourlyPresents::Current().AreCoinsThere());
    Extensions::MiscExt::SetActive(creditPresent_, HourlyPresents::Current().AreCreditsThere());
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
