#include "client/features/campaigns/older/popup_campaign.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/campaigns/older/campaign_generic_widget.h"
#include "client/features/campaigns/older/campaign_pack_widget.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

constexpr float BesideTheScreen = 10000;
constexpr double LongestAnswer = 30;  ///< seconds: whatever else wants to open waits behind it

/// Some servers write "null" for nothing.
std::string TextOf(const ServerObject& action, std::string_view key) {
    const std::string text = action.GetString(key);
    return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(text, "null") ? "" : text;
}

}  // namespace

void PopupCampaign::Describe(engine::ClassBuilder<PopupCampaign>& type) { type.Base<Popup>(); }

engine::Task<> PopupCampaign::Show(ServerObject campaign) {
    auto* const scene = CurrentScene::Get();
    if (!scene) co_return;
    struct Life {
        engine::Ref<PopupCampaign> popup;
        bool isMade = false;
    };
    const auto life = std::make_shared<Life>();
    const Node::PopupLoaded<PopupCampaign> onLoaded =
        Node::PopupLoaded<PopupCampaign>::Free([life, campaign](PopupCampaign& popup) {
            life->popup = &popup;
            life->isMade = true;
            popup.Init(campaign);
        });
    const engine::Ref<engine::Component> host = &scene->Host();
    PopupLoads::Start(scene->Host(), Node::MakeRequest<PopupCampaign>(onLoaded));
    const std::function<bool()> isOver = [life, host] {
        if (!host) return true;
        return life->isMade ? !life->popup : !PopupLoads::IsLoading(engine::TypeOf<PopupCampaign>(), {});
    };
    co_await engine::Until(isOver);
}

void PopupCampaign::Init(ServerObject campaign, bool forceOpen) {
    campaign_ = std::move(campaign);
    action_ = campaign_.GetObject("a");
    Closable = false;
    IsStackable = !forceOpen;
    OnChildTouched("ButtonClose", [this] { Close(false); });
    OnChildTouched("ButtonBuy", [this] {
        IStore::Current().OpenWithCurrency(CurrencyType::Coins);
        Close(false);
    });
    generic_ = GetChildWidget<CampaignGenericWidget>("WidgetCampaignGeneric");
    if (!(IsGeneric() ? ShowGeneric() : ShowPacks())) return;
    StartRoutine(OpenWhenReady());
}

bool PopupCampaign::ShowGeneric() {
    const std::string image = action_.GetString("g");
    if (image.empty()) {
        GiveUp(Extensions::MiscExt::Fmt("Generic campaign [{0}] has no valid campaign image.", Id()));
        return false;
    }
    for (int i = 1; i <= MOST_PACKS; ++i)
        Extensions::MiscExt::SetActive(GetChildSceneObject("WidgetCampaignPack" + std::to_string(i)), false);
    if (generic_) generic_->Init(*this, TextOf(action_, "tit"), TextOf(action_, "m"), image);
    return true;
}

bool PopupCampaign::ShowPacks() {
    const ServerArray packs = campaign_.GetCollection("pk");
    int shown = 0;
    for (int i = 1; i <= MOST_PACKS; ++i) {
        const ServerObject pack = i <= int(packs.Size()) ? packs.GetObject(std::size_t(i - 1)) : ServerObject();
        auto* const widget = GetChildWidget<CampaignPackWidget>("WidgetCampaignPack" + std::to_string(i));
        const bool isUsed = widget && !pack.GetString("paymentUid").empty() && widget->Init(*this, pack);
        Extensions::MiscExt::SetActive(widget, isUsed);
        shown += isUsed;
    }
    Extensions::MiscExt::SetActive(generic_, false);
    generic_ = nullptr;
    if (shown) return true;
    GiveUp(Extensions::MiscExt::Fmt(packs.Size() ? "Starter Pack [{0}] has no valid paymentUid in it's pack (pk) list."
                                                 : "Starter Pack [{0}] does not have any pack (pk is empty)",
                                    Id()));
    return false;
}

void PopupCampaign::GiveUp(const std::string& why) {
    KWLog::W(CommonLogCategories::Campaigns)("{0}", why);
    KWLog::W(CommonLogCategories::Campaigns)("(AutoClosingPopup) Couldn't show campaign [{0}] with A:{1}", Id(),
                                             action_.ToJson());
    Object().Destroy();
}

engine::Routine PopupCampaign::OpenWhenReady() {
    // Nobody sees it yet, but its parts have to be on.
    const engine::Vec3 place = Transform().LocalPosition();
    Transform().SetLocalPosition(place + engine::Vec3{0, BesideTheScreen, 0});
    if (generic_) {
        generic_->PostInit();
        co_await engine::UntilOrAfter(LongestAnswer, [this] { return !generic_ || generic_->IsReady(); });
        if (!generic_ || !generic_->CanShow()) {
            KWLog::W(CommonLogCategories::Campaigns)(
                "(AutoClosingPopup) Couldn't show campaign [{0}], rejected by widget with A:{1}", Id(),
                action_.ToJson());
            Object().Destroy();
            co_return;
        }
        generic_->OnReady();
    }
    co_await engine::Until([] {
        return PendingDownloads() == 0 && !IsPopupOpen<PopupSystem>() && !IsLoadingShown() &&
               !IPopups::Current().IsOpen("PopupDailyBonus");
    });
    Transform().SetLocalPosition(place);
    OpenCampaign();
}

void PopupCampaign::OpenCampaign() {
    Open();
    if (campaign_.GetBool("onlyShow", false)) GameRequests::RequestCampaignShowed(Id());
}

void PopupCampaign::Close(bool accepted) {
    if (IsClosing()) return;
    if (accepted) GameRequests::RequestCampaignAccepted(Id());
    Close();
}

// All of them

OlderCampaigns& OlderCampaigns::Get() { return engine::Application::Current().Get<OlderCampaigns>(); }

void OlderCampaigns::Start() {
    IOC::ActiveContainer::Resolve<IServerEvents>()->SubscribeToServerExtension(
        *this, "campaign.list", ServerExtensionHandler::Of<&OlderCampaigns::OnList>(this));
}

void OlderCampaigns::OnList(const engine::GameServerObject& answer) {
    hasList_ = true;
    if (ICampaigns::Current().GameFeaturesV2Campaigns()) return;
    const ServerArray campaigns = ServerObject(answer).GetCollection("c");
    for (std::size_t i = 0; i < campaigns.Size(); ++i) {
        const auto show = [campaign = campaigns.GetObject(i)] { return PopupCampaign::Show(campaign); };
        Kestrow::SDK::Views::ScreenQueue::Current().Add(*this, show, ScreenMoment::InLobby);
    }
}

}  // namespace KestrowLib
