/*
 * Keeps a stored list of purchases that have begun and not yet arrived, each with the payment
 * endpoint it was begun at. StartPurchase adds an entry and FinishPurchase removes it; both are
 * static, work on the group that Instance() gives and do nothing without one. A change of the list
 * goes through Save, which waits at most LongestSave for the backend. ActivePurchases reads the
 * same list, narrowed to the current endpoint.
 */
#include "client/features/buying/pending/store_user_settings.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/collections/list_extensions.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/user_settings_manager.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Settings::User {
namespace {

/// Seconds for the backend, while a player waits to pay.
constexpr float LongestSave = 3;

}  // namespace

ActivePurchase::ActivePurchase(std::string sku, PurchaseType type)
    : Endpoint(ProjectSettings::GetPaymentEndpoint()), Sku(std::move(sku)), Type(type) {}

// A field added here belongs in operator== too, or StartPurchase would drop a purchase that
// differs only in that field.
void ActivePurchase::Describe(ClassBuilder<ActivePurchase>& type) {
    type.Field("endpoint", &ActivePurchase::Endpoint, HashableField("").Named("Endpoint"))
        .Field("sku", &ActivePurchase::Sku, HashableField("").Named("Sku"))
        .Field("type", &ActivePurchase::Type, HashableField(PurchaseType::Consumable).Named("Type"));
}

void StoreUserSettings::Describe(ClassBuilder<StoreUserSettings>& type) {
    type.With(NameAttribute("store"))
        .With(SettingAttribute(true, "store"))
        .Field("activePurchases", &StoreUserSettings::activePurchases_, HashableField().Named("ActivePurchase"));
}

std::vector<ActivePurchase> StoreUserSettings::ActivePurchases() const {
    std::vector<ActivePurchase> ofThisStore;
    const std::string endpoint = ProjectSettings::GetPaymentEndpoint();
    // Entries of other endpoints are left out of the answer but stay in the list.
    for (const ActivePurchase& purchase : activePurchases_)
        if (purchase.Endpoint == endpoint) ofThisStore.push_back(purchase);
    return ofThisStore;
}

engine::Task<> StoreUserSettings::StartPurchase(ProductPtr product) {
    StoreUserSettings* const group = Instance();
    if (!group) co_return;
    const ActivePurchase purchase(product->Data().Sku, product->Data().Type);
    auto& known = group->activePurchases_;
    // A second tap for the same product leaves one entry and saves nothing. The same SKU with
    // another type counts as a new entry.
    if (std::find(known.begin(), known.end(), purchase) != known.end()) co_return;
    known.push_back(purchase);
    co_await group->Save();
}

engine::Task<> StoreUserSettings::FinishPurchase(ReceiptPtr receipt) {
    StoreUserSettings* const group = Instance();
    if (!group || !receipt) co_return;
    const std::string sku = receipt->Sku();
    // Only the SKU is compared, not the endpoint or type, so one receipt can remove several
    // entries.
    if (std::erase_if(group->activePurchases_, [&](const auto& purchase) { return purchase.Sku == sku; }) > 0)
        co_await group->Save();
}

engine::Task<> StoreUserSettings::Save() {
    SetProperty(activePurchases_, activePurchases_, true);
    engine::CompletionSource<> saved;
    const auto onSaved = ISettingsManager::OnFinished::Free([saved](bool) mutable { saved.Complete(); });
    try {
        StoreAtOnce();  // the backend may be slow, and the program may end before it answers
        IOC::ActiveContainer::Resolve<IUserSettingsManager>()->SyncSettings(SyncSettingsState::SaveOnly, onSaved);
        // The answer or these three seconds, whichever comes first, ends the wait. The answer's
        // bool isn't looked at, so a refusal ends it as well.
        engine::TaskScheduler::Current().Call(LongestSave, [saved]() mutable { saved.Complete(); });
    } catch (...) {
        KWLog::F(CommonLogCategories::Store, std::current_exception())("The active purchases can't be saved");
        return engine::Task<>::Done();
    }
    return saved.Task();
}

}  // namespace KestrowLib::Settings::User
