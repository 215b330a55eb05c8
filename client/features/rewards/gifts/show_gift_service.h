#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/goods/records/item.h"
#include "client/features/rewards/gifts/gift_model.h"
#include "client/screens/views/ui_view_service.h"

namespace KestrowLib {

using BenefitPtr = std::shared_ptr<const Kestrow::SDK::ApiRest::Common::Models::Benefit>;

/// Shows the player one thing that was won, earned or given, at once and in front of whatever is open:
///   co_await showGift_->ShowGift(benefit, "", {});
/// The task ends when the player is done with it, or was taken away from it. What comes unasked waits in the
/// ScreenQueue before that.
class IShowGiftService : public IOC::IService {
public:
    using Collect = engine::Delegate<void(const GiftPtr& gift)>;

    /// A present that still has to be collected, which `collect` does once the player takes it.
    virtual engine::Task<> ShowGift(GiftPtr gift, std::string message, Collect collect) = 0;
    /// One that the player has already. `closed` is called when the player has seen it.
    virtual engine::Task<> ShowGift(BenefitPtr benefit, std::string message, engine::Delegate<void()> closed) = 0;
    virtual bool IsPopUpOpen() const = 0;
    virtual void ShowError(const std::string& errorText) = 0;

    /// The player has it from now on: whoever keeps an account of such things hears of it.
    static void TellReceived(const Core::IGive& give);
};

/// In a view, the CollectGiftPopup.
class ShowGiftService : public IShowGiftService {
public:
    static void Describe(engine::ClassBuilder<ShowGiftService>& type);

    engine::Task<> ShowGift(GiftPtr gift, std::string message, Collect collect) override;
    engine::Task<> ShowGift(BenefitPtr benefit, std::string message, engine::Delegate<void()> closed) override;
    bool IsPopUpOpen() const override;
    void ShowError(const std::string& errorText) override;

private:
    engine::Task<> OpenCollectGiftPopup(GiftPtr gift, BenefitPtr benefit, Collect collect);

    IOC::ServiceBridge<Kestrow::SDK::Views::IUIViewService> views_;
};

/// In the box of the older screens, the PopupPromo: for projects without views. It shows no benefits.
class LegacySpriteShowGiftService : public IShowGiftService {
public:
    static void Describe(engine::ClassBuilder<LegacySpriteShowGiftService>&) {}

    /// The player takes it by closing the popup.
    engine::Task<> ShowGift(GiftPtr gift, std::string message, Collect collect) override;
    engine::Task<> ShowGift(BenefitPtr, std::string, engine::Delegate<void()>) override {
        return engine::Task<>::Done();
    }
    bool IsPopUpOpen() const override;
    void ShowError(const std::string& errorText) override;
};

/// The player gets everything at once, without a word.
class NoFeedbackShowGiftService : public IShowGiftService {
public:
    static void Describe(engine::ClassBuilder<NoFeedbackShowGiftService>&) {}

    engine::Task<> ShowGift(GiftPtr gift, std::string message, Collect collect) override;
    engine::Task<> ShowGift(BenefitPtr benefit, std::string message, engine::Delegate<void()> closed) override;
    bool IsPopUpOpen() const override { return false; }
    void ShowError(const std::string&) override {}
};

}  // namespace KestrowLib
