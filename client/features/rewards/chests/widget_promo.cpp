#include "client/features/rewards/chests/widget_promo.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/fx/sound/common_sfx.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/settings/project_settings.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;
using Look = WidgetPromo::Look;
using BenefitTypes = BenefitWrapper::BenefitTypes;

constexpr const char* Coins = "IconBenefit_Coin_1";
constexpr const char* Credits = "IconBenefit_Credit_0";
constexpr const char* Points = "IconBenefit_Exp_0";

/// Lives are counted in hundredths.
constexpr std::int64_t Life = 100;

/// As this game calls it.
std::string NameOf(const char* thing, const engine::ValueList& howMany = {}) {
    return ILocales::Current().Get(Fmt("{0}.{1}", ProjectSettings::GetGameName(), thing), howMany);
}

Look LookOfMoney(std::int64_t amount, const char* name, const char* sprite) {
    return {.label = Fmt("{0} {1}", Extensions::MiscExt::ToStringLocale(amount), NameOf(name, {amount})),
            .sprite = sprite};
}

std::string NameOf(const Item& item) { return item.Translated ? item.Translated->ShortDescription : item.Title; }

Look LookOfItem(const Item& item, std::string label) {
    return {.label = std::move(label),
            .sprite = item.StoreGraphicApiRest ? item.StoreGraphicApiRest->Path : item.StoreGraphic,
            .isRemote = true};
}

Look LookOfItems(const Item& item, std::int64_t amount) {
    return LookOfItem(item, Fmt(ILocales::Current().Get("Generic.Item"), NameOf(item), amount));
}

Look LookOfLives(std::int64_t value) {
    const bool isHalf = value == Life / 2;
    const char* const sprite = isHalf ? "half_heart" : "heart_complete";
    if (value > Life) return {.label = NameOf("lives", {value / Life}), .sprite = sprite};
    return {.label = NameOf(isHalf ? "half_live" : "one_live"), .sprite = sprite};
}

Look LookOfContainers(std::int64_t value) {
    constexpr const char* Sprite = "heart_container";
    if (value > Life) return {.label = NameOf("livesContainers", {value / Life}), .sprite = Sprite};
    return {.label = NameOf("one_live_container"), .sprite = Sprite};
}

}  // namespace

Look WidgetPromo::LookOf(const GiftModel& gift) {
    if (gift.GiveDesc() == Core::BenefitDesc::LobbyCoins) return LookOfMoney(gift.Value, "coins", Coins);
    if (gift.GiveDesc() == Core::BenefitDesc::LobbyCredits) return LookOfMoney(gift.Value, "credits", Credits);
    if (gift.GiveDesc() == Core::BenefitDesc::LobbyItem && gift.Item) return LookOfItems(*gift.Item, gift.Aggregation);
    if (!gift.Benefit) return {};
    const BenefitWrapper& inside = *gift.Benefit;
    if (inside.BenefitType() == BenefitTypes::COINS) return LookOfMoney(inside.IntValue(), "coins", Coins);
    if (inside.BenefitType() == BenefitTypes::CREDITS) return LookOfMoney(inside.IntValue(), "credits", Credits);
    if (!inside.Item) return {};
    return LookOfItems(*inside.Item, std::int64_t(inside.Amount()) * gift.Aggregation);
}

Look WidgetPromo::LookOf(const BenefitWrapper& benefit) {
    if (benefit.BenefitValue == Core::BenefitTypeEnum::Item && benefit.Item)
        return LookOfItem(*benefit.Item, NameOf(*benefit.Item));
    switch (benefit.BenefitType()) {
        case BenefitTypes::COINS:
            return LookOfMoney(benefit.Value(), "coins", Coins);
        case BenefitTypes::CREDITS:
            return LookOfMoney(benefit.Value(), "credits", Credits);
        case BenefitTypes::POINTS:
            return LookOfMoney(benefit.Value(), "points", Points);
        case BenefitTypes::LIVES:
            return LookOfLives(benefit.Value());
        case BenefitTypes::MAX_LIVES:
            return LookOfContainers(benefit.Value());
        default:
            return {.label = Fmt("Unexpected type of benefit {0}", benefit.Description), .sprite = Points};
    }
}

Look WidgetPromo::LookOf(const Core::Benefit& benefit) {
    const std::string& label = benefit.GetTranslation();
    if (benefit.IsItem()) return LookOfItem(*benefit.ItemValue(), Fmt("{0} x{1}", label, benefit.GetItemAmount()));
    return {.label = label, .sprite = benefit.IsCoins() ? Coins : benefit.IsCredits() ? Credits : Points};
}

void WidgetPromo::Describe(engine::ClassBuilder<WidgetPromo>& type) {
    type.Base<Node>()
        .Field("sprite", &WidgetPromo::sprite_)
        .Field("remoteSprite", &WidgetPromo::remoteSprite_)
        .Field("label", &WidgetPromo::label_)
        .Field("collect", &WidgetPromo::collect_);
}

void WidgetPromo::OnAwake() {
    Node::OnAwake();
    collect_->OnTouched += Button::Callback(*this, [this](Button&) { Collect(); });
}

engine::Task<> WidgetPromo::ShowItem(const Look& look) {
    taken_ = {};
    Object().SetActive(true);
    label_->SetText(look.label);
    sprite_->Object().SetActive(!look.isRemote);
    remoteSprite_->Object().SetActive(look.isRemote);
    if (look.isRemote)
        remoteSprite_->SetSprite(look.sprite);
    else
        sprite_->SetSprite(look.sprite.empty()
                               ? nullptr
                               : engine::Application::Current().Assets().Load<const engine::Sprite>(look.sprite));
    return taken_.Task();
}

void WidgetPromo::Collect() {
    CommonSFX::PlayOpenEgg();
    Object().SetActive(false);
    taken_.Complete();
}

}  // namespace KestrowLib
