#include "client/features/campaigns/offers/lobby_offer_buttons.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/servers/settings/project_settings.h"
#include "engine/render/text_renderer.h"
#include "engine/text/rich_text.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

bool IsShowingCampaign() {
    const IPopups& popups = IPopups::Current();
    return popups.IsOpen("PopupCampaignWebview") || popups.IsOpen("PopupCampaign");
}

}  // namespace

// A pack

void LobbySpecialOfferButton::StickerConfig::Describe(ClassBuilder<StickerConfig>& type) {
    type.Field("scale", &StickerConfig::Scale)
        .Field("posx", &StickerConfig::PosX)
        .Field("posy", &StickerConfig::PosY)
        .Field("onlyprice", &StickerConfig::OnlyPrice)
        .Field("onlycurrency", &StickerConfig::OnlyCurrency)
        .Field("packtorequest", &StickerConfig::PackToRequest)
        .Field("decisionpoint", &StickerConfig::DecisionPoint);
}

void LobbySpecialOfferButton::Describe(engine::ClassBuilder<LobbySpecialOfferButton>& type) {
    type.Base<LobbyButton>();
}

LobbySpecialOfferButton::Label LobbySpecialOfferButton::FindLabel(const std::string& name) const {
    return {GetChildLabel(name), GetChildLabel(name + "Shadow")};
}

void LobbySpecialOfferButton::Label::SetText(const std::string& value) const {
    if (text) text->SetText(value);
    if (shadow) shadow->SetText(value);
}

void LobbySpecialOfferButton::Label::Style(const LabelConfig& look) const {
    const auto style = [&look](engine::TextRenderer* label, const std::string& colorText, engine::Vec3 place) {
        if (!label) return;
        if (const auto color = engine::ReadColor(colorText)) label->SetColor(*color);
        label->Object().Transform().SetLocalScale({look.Scale, look.Scale, look.Scale});
        label->Object().Transform().SetLocalPosition(place);
    };
    style(text.Get(), look.Color, {look.PosX, look.PosY, 0});
    style(shadow.Get(), look.ShadowColor, {look.ShadowOffsetX, look.ShadowOffsetY, 0});
}

void LobbySpecialOfferButton::Label::Hide() const {
    MiscExt::SetActive(text, false);
    MiscExt::SetActive(shadow, false);
}

void LobbySpecialOfferButton::Init(const Settings::ButtonComponent& component, bool lowPriorityInput) {
    LobbyButton::Init(component, lowPriorityInput);
    OnTouched.Clear();  // it can be tapped once its pack has come
    Transform().SetLocalScale({0, 0, 1});
    ShowPack();
}

engine::Task<> LobbySpecialOfferButton::ShowPack() {
    using Kestrow::SDK::Extensions::HashtableExtensions::GetHash;
    using Kestrow::SDK::Serialization::Hashable;
    const int number = ++configurations_;
    const engine::Table looks = GetHash(Config().JsonHash, "specialOffer");
    config_ = Hashable::CreateOrNull<StickerConfig>(looks, true);
    const bool hasLoaded = co_await offer_.Load(config_.PackToRequest);
    if (!hasLoaded || number != configurations_) co_return;

    const Label title = FindLabel("Title"), coins = FindLabel("Coins"), price = FindLabel("Price");
    if (title.text) title.SetText(title.text->Text());
    coins.SetText(MiscExt::ToStringLocale(offer_.Reward()));
    price.SetText(offer_.Price());
    title.Style(Hashable::CreateOrNull<LabelConfig>(GetHash(looks, "title"), true));
    coins.Style(Hashable::CreateOrNull<LabelConfig>(GetHash(looks, "currency"), true));
    price.Style(Hashable::CreateOrNull<LabelConfig>(GetHash(looks, "price"), true));
    if (config_.OnlyPrice) coins.Hide();
    if (config_.OnlyCurrency) price.Hide();

    Transform().SetLocalPosition({config_.PosX, config_.PosY, 0});
    OnTouched = Callback::Of<&LobbySpecialOfferButton::OnTap>(this);
    if (offer_.Price().empty()) co_return;
    RunAction(NodeActionScaleTo::Create(0.5f, config_.Scale)->SetInterpolator(Interpolator::BounceOutInst));
    PackOffer::Tell(PackOffer::Interaction::SHOW);
}

void LobbySpecialOfferButton::OnTap(Button&) {
    PackOffer::Tell(PackOffer::Interaction::PRESS);
    if (config_.DecisionPoint.empty()) return offer_.Buy();
    ICampaigns::Current().KnockDecisionPoint(config_.DecisionPoint);
}

// What there is today

engine::Routine OpenDailyOffer(CurrencyType soldInShop) {
    if (IsShowingCampaign()) co_return;
    if (ICampaigns::Current().GameFeaturesV2Campaigns()) {
        ICampaigns::Current().KnockDecisionPoint("OPEN_OFFERS_LOBBY");
        co_return;
    }
    co_await engine::NextFrame();
    if (!IsShowingCampaign()) IStore::Current().OpenWithCurrency(soldInShop);
}

void LobbyDailyOfferButton::Describe(engine::ClassBuilder<LobbyDailyOfferButton>& type) { type.Base<LobbyButton>(); }

void LobbyDailyOfferButton::LaunchCommand() { StartRoutine(OpenDailyOffer(CurrencyType::Credits)); }

// The event

void AdventButton::Describe(engine::ClassBuilder<AdventButton>& type) { type.Base<Button>(); }

void AdventButton::OnAwake() {
    Button::OnAwake();
    UseMaxBounds = ContainsEvenIfNotVisible = true;  // it is its picture that is seen
    Object().GetOrAdd<RemoteSprite>().SetSprite(
        MiscExt::Fmt("graphicsResources/mobile/{0}/extraEventButton", ProjectSettings::GetGameName()));
}

void AdventButton::OnStart() {
    Button::OnStart();
    OnTouched = Callback{*this, [](Button&) { ICampaigns::Current().KnockDecisionPoint("EXTRA_ACTION"); }};
}

}  // namespace KestrowLib
