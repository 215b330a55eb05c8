#include "client/features/rewards/gifts/show_gift_service.h"

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/rewards/chests/popup_promo.h"
#include "client/features/rewards/gifts/collect_gift_popup.h"
#include "client/screens/views/screen_queue.h"
#include "client/shell/neighbours/i_toasts.h"

namespace KestrowLib {

using TandrelRudivirod::Presentation::Ui::Popups::CollectGiftPopup;

void IShowGiftService::TellReceived(const Core::IGive& give) {
    using Kestrow::SDK::ApiRest::Common::Signals::BenefitReceived;
    BenefitReceived received;
    received.BenefitDesc = give.GiveDesc();
    IOC::ActiveContainer::Resolve<Kestrow::SDK::React::ISignalBus>()->Publish(received);
    if (give.GiveDesc() == Core::BenefitDesc::PetUnlock)
        IOC::ActiveContainer::Resolve<TandrelRudivirod::Domain::Pets::IPetsRxDataBase>()->TryBuild(true);
}

void ShowGiftService::Describe(engine::ClassBuilder<ShowGiftService>& type) { type.Inject(&ShowGiftService::views_); }

engine::Task<> ShowGiftService::ShowGift(GiftPtr gift, std::string, Collect collect) {
    return OpenCollectGiftPopup(std::move(gift), nullptr, std::move(collect));
}

engine::Task<> ShowGiftService::ShowGift(BenefitPtr benefit, std::string, engine::Delegate<void()> closed) {
    TellReceived(*benefit);
    return OpenCollectGiftPopup(nullptr, std::move(benefit),
                                Collect::Free([closed = std::move(closed)](const GiftPtr&) { closed(); }));
}

engine::Task<> ShowGiftService::OpenCollectGiftPopup(GiftPtr gift, BenefitPtr benefit, Collect collect) {
    const auto request = views_->CreateViewRequest<CollectGiftPopup>();
    request->AddViewParameter(CollectGiftPopup::GIFT_KEY, std::move(gift))
        .AddViewParameter(CollectGiftPopup::BENEFIT_KEY, std::move(benefit))
        .AddViewParameter(CollectGiftPopup::COLLECT_KEY, std::move(collect));
    return Kestrow::SDK::Views::ShowView(views_.Service(), request);
}

bool ShowGiftService::IsPopUpOpen() const { return views_->IsViewOpen<CollectGiftPopup>(); }

void ShowGiftService::ShowError(const std::string& errorText) {
    IToasts::Current().FireErrorToast(ILocales::Current().Get("CollectGiftPopup.Failed"), errorText);
}

// Other ways

engine::Task<> LegacySpriteShowGiftService::ShowGift(GiftPtr gift, std::string message, Collect collect) {
    engine::CompletionSource<> seen;
    const auto onClosed = [=]() mutable {
        collect(gift);
        seen.Complete();
    };
    const auto fill = [=](PopupPromo& popup) { popup.Init(message, *gift, engine::Delegate<void()>::Free(onClosed)); };
    if (!NodePopups::OpenPopup<PopupPromo>(NodePopups::PopupLoaded<PopupPromo>::Free(fill))) seen.Complete();
    return seen.Task();
}

bool LegacySpriteShowGiftService::IsPopUpOpen() const { return NodePopups::IsPopupOpen<PopupPromo>(); }

void LegacySpriteShowGiftService::ShowError(const std::string& errorText) {
    NodePopups::ShowErrorMessage(errorText, FeedbackType::Error, false);
}

engine::Task<> NoFeedbackShowGiftService::ShowGift(GiftPtr gift, std::string, Collect collect) {
    collect(gift);
    return engine::Task<>::Done();
}

engine::Task<> NoFeedbackShowGiftService::ShowGift(BenefitPtr benefit, std::string, engine::Delegate<void()> closed) {
    TellReceived(*benefit);
    closed();
    return engine::Task<>::Done();
}

}  // namespace KestrowLib
