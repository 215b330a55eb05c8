#pragma once

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_listeners.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/features/buying/market/app_store.h"

namespace KestrowLib::AppStore {

/// Plays the part of the app store where there is none. Whoever sits at the computer decides in a dialog: pay, don't,
/// or pay later, which is asked again when something else is bought. The test servers say what is sold, and vouch for
/// what was paid.
///
/// It is as unreliable as the real ones: each purchase is delivered twice, and again at every start and after every
/// pause until it is confirmed. A file keeps what has been paid.
class AppStoreStandIn : public IAppStore, public IOC::IPostInjectionHook, private Events::GlobalListeners {
public:
    static void Describe(engine::ClassBuilder<AppStoreStandIn>& type);
    ~AppStoreStandIn() override { ClearEventListeners(); }
    void PostInjection() override;

    engine::Task<bool> Start(std::vector<Definition> products) override;
    engine::Task<bool> Add(std::vector<Definition> products) override;
    std::vector<Product> Products() const override;
    bool Buy(const std::string& id, const std::string& developerPayload) override;
    void Confirm(const std::string& transactionId) override;

private:
    enum class Answer { Pay, Cancel, Later };

    engine::Task<> Sell(Product product);
    engine::Task<Answer> AskPerson(Product product, bool isOld);
    engine::Task<bool> Pay(Product product);
    engine::Task<> Deliver();
    const Product* Find(const std::string& id) const;
    void OnAppPause(const Events::AppLifeCyclePauseEvent& event);
    void Load();
    void Save() const;

    IOC::ServiceBridge<INativeDialogs> dialogs_;
    std::vector<Product> range_;      ///< everything that is sold
    std::vector<std::string> known_;  ///< what the game has asked for
    std::vector<Product> purchases_;  ///< without a receipt: to be paid later
};

}  // namespace KestrowLib::AppStore
