#include "client/features/campaigns/older/campaign_pack_widget.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;
using Services::InApps::IInAppsService;

constexpr int MostItems = 3;

constexpr struct {
    const char* benefit;
    const char* sprite;
    engine::Color color;
    const char* label;  ///< of the pack, where it has one
    const char* place;  ///< that the label stands in
} Moneys[] = {
    {"lobby.coins", "campaign-item_coins", engine::Color::Hex(0xFCB669), "LabelCoinsValue", "Coins"},
    {"lobby.credits", "campaign-iItem_credits", engine::Color::Hex(0x008EDF), "LabelCreditsValue", "Credits"}};

}  // namespace

void CampaignPackItemWidget::Describe(engine::ClassBuilder<CampaignPackItemWidget>& type) { type.Base<Node>(); }

void CampaignPackItemWidget::OnAwake() {
    Node::OnAwake();
    Transform().SetLocalScale({0, 0, 1});
}

void CampaignPackItemWidget::updateItem(const ServerObject& benefit) {
    const std::string kind = benefit.GetString("de");
    auto* const label = GetChildLabel("LabelItemValue");
    for (const auto& money : Moneys) {
        if (kind != money.benefit) continue;
        ShowSprite(Get<engine::SpriteRenderer>(), money.sprite);
        if (!label) return;
        label->SetText(MiscExt::ToStringLocale(benefit.GetInt("int", 0)));
        label->SetColor(money.color);
        return;
    }
    if (kind != "lobby.item") return;
    if (label) label->SetText("");
    Transform().SetLocalScale({1, 1, 1});
    DownloadImage(benefit.GetObject("item").GetString("storeGraphic"), &Object());
}

void CampaignPackWidget::Describe(engine::ClassBuilder<CampaignPackWidget>& type) { type.Base<Node>(); }

engine::TextRenderer* CampaignPackWidget::FindLabel(std::string_view name) const {
    if (auto* const own = GetChildLabel(name)) return own;
    return Object().Parent() ? GetChildLabel(name, *Object().Parent()) : nullptr;
}

bool CampaignPackWidget::Init(PopupCampaign& popup, const ServerObject& pack) {
    popup_ = &popup;
    product_ = IOC::ActiveContainer::Resolve<IInAppsService>()->TryRequestProduct(pack.GetString("paymentUid"),
                                                                                  pack.GetString("paymentPlatform"));
    if (!product_) return false;
    OnChildTouched("ButtonBuyPack", [this] { Buy(); });
    const auto show = [this](const char* name, const std::string& text) {
        if (auto* const label = FindLabel(name)) label->SetText(text);
    };
    show("LabelBandText", pack.GetString("title"));
    show("LabelDescription", pack.GetString("description"));
    show("LabelPrice", product_->Data().Price);
    if (const std::string image = pack.GetString("imagePack"); !image.empty())
        DownloadImage(image, GetChildSceneObject("SpriteStarterImage"));
    ShowBenefits(pack.GetCollection("be"));
    return true;
}

void CampaignPackWidget::ShowBenefits(const ServerArray& benefits) {
    int items = 0;
    for (std::size_t i = 0; i < benefits.Size(); ++i) {
        const ServerObject benefit = benefits.GetObject(i);
        const auto money = std::ranges::find(Moneys, benefit.GetString("de"),
                                             [](const auto& each) { return std::string(each.benefit); });
        auto* const label = money == std::end(Moneys) ? nullptr : FindLabel(money->label);
        if (label) {
            label->SetText(MiscExt::ToStringLocale(benefit.GetInt("int", 0)));
            MiscExt::SetActive(GetChildSceneObject(money->place), true);
        } else if (items < MostItems) {
            const std::string name = "SpriteItem" + std::to_string(++items);
            MiscExt::SetActive(GetChildSceneObject(name), true);
            auto* const icon = GetChildWidget<CampaignPackItemWidget>(name);
            if (icon) icon->updateItem(benefit);
        }
    }
    if (auto* const label = FindLabel("LabelItemsDesc"))
        label->SetText("+" + std::to_string(items) + " " + ILocales::Current().Get("PopupCampaignSingle.extras"));
}

/// The store asks, also when the popup has gone.
void CampaignPackWidget::Buy() {
    IOC::ActiveContainer::Resolve<IInAppsService>()->Purchase(product_, Services::InApps::PaymentZone::CAMPAIGN);
    if (popup_) popup_->Close(true);
}

}  // namespace KestrowLib
