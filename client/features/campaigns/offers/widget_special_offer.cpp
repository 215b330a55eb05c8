#include "client/features/campaigns/offers/widget_special_offer.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/settings/project_settings.h"
#include "engine/render/text_renderer.h"
#include "engine/text/rich_text.h"

namespace KestrowLib {

namespace MiscExt = Extensions::MiscExt;
using Services::InApps::StoreInitializedEvent;

void WidgetSpecialOffer::Describe(engine::ClassBuilder<WidgetSpecialOffer>& type) { type.Base<Node>(); }

void WidgetSpecialOffer::OnAwake() {
    Node::OnAwake();
    Transform().SetLocalScale({0, 0, 1});
}

void WidgetSpecialOffer::Configure(const engine::Table& content, engine::SceneObject* overlapped) {
    ++configurations_;
    if (covered_ && covered_.Get() != overlapped) covered_->SetActive(true);
    covered_ = overlapped;
    if (!overlapped) return;
    scale_ = float(MiscExt::GetInt(content, "scale", 100)) / 100;
    graphicResource_ = MiscExt::GetString(content, "graphicResource");
    packToRequest_ = MiscExt::GetString(content, "packToRequest");
    SetLabelColor("WidgetRewardLabel", MiscExt::GetString(content, "coinsColor"));
    SetLabelColor("WidgetCostLabel", MiscExt::GetString(content, "priceColor"));
    SetLabelColor("WidgetHeaderLabel", MiscExt::GetString(content, "titleColor"));
    const engine::Vec3 place = overlapped->Transform().Position();
    Transform().SetPosition({place.x + float(MiscExt::GetInt(content, "offsetX")),
                             place.y + float(MiscExt::GetInt(content, "offsetY")), 0});
    OnChildTouched("ButtonOffer", [this] {
        PackOffer::Tell(PackOffer::Interaction::PRESS);
        offer_.Buy();
    });

    if (IOC::ActiveContainer::Resolve<Services::InApps::IInAppsService>()->IsReady()) return LoadPicture();
    if (!std::exchange(waitsForStore_, true))
        Events::GlobalEventManager::AddListener<&WidgetSpecialOffer::OnStoreInitialized>(this);
}

void WidgetSpecialOffer::SetLabelColor(const char* name, const std::string& text) {
    auto* const label = GetChildLabel(name);
    const auto color = engine::ReadColor(text);
    if (label && color) label->SetColor(*color);
}

void WidgetSpecialOffer::OnStoreInitialized(const StoreInitializedEvent& event) {
    if (event.Success && std::exchange(waitsForStore_, false)) LoadPicture();
}

void WidgetSpecialOffer::LoadPicture() {
    Button* const button = GetChildButton("ButtonOffer");
    if (!button) return;
    const std::string resource = MiscExt::Fmt(graphicResource_, ProjectSettings::GetGameName());
    if (resource == picture_) {
        if (hasPicture_) ShowPack();  // otherwise it does as it comes
        return;
    }
    picture_ = resource;
    hasPicture_ = false;
    const auto onPicture = [this](bool success) {
        hasPicture_ = success;
        if (success)
            ShowPack();
        else
            picture_.clear();
    };
    button->UseMaxBounds = button->ContainsEvenIfNotVisible = true;  // it is its picture that is seen
    button->Object().GetOrAdd<RemoteSprite>().SetSprite(resource, {*this, onPicture});
}

engine::Task<> WidgetSpecialOffer::ShowPack() {
    const int number = configurations_;
    const bool isLoaded = co_await offer_.Load(packToRequest_);
    if (!isLoaded || number != configurations_ || !offer_.CanBeBought()) co_return;
    SetChildText("WidgetRewardLabel", MiscExt::ToStringLocale(offer_.Reward()));
    SetChildText("WidgetCostLabel", offer_.Price());
    MiscExt::SetActive(covered_, false);
    StopAllActions();
    RunAction(NodeActionScaleTo::Create(0.5f, scale_)->SetInterpolator(Interpolator::BounceOutInst));
    PackOffer::Tell(PackOffer::Interaction::SHOW);
}

}  // namespace KestrowLib
