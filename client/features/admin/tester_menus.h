#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/accounts/social_ports.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/buying/purchases/in_apps_service.h"

// Panels that drive the shop, the campaigns and the social network by hand.

namespace KestrowLib {

/// "Store (In-Apps, etc)": buys any product; purchases that fail, and those that are only tests.
class AdminStoreMenu : public AdminMenuCategory<AdminStoreMenu> {
public:
    static constexpr const char *MENU_TITLE = "Store (In-Apps, etc)", *MENU_TEMPLATE = "AdminMenu/Menus/AdminStoreMenu";
    static constexpr bool ADMIN_ONLY = true;
    static constexpr const char* TEST_PURCHASE_KEY = "admin.test.purchase";

    static void Describe(engine::ClassBuilder<AdminStoreMenu>& type);

    // Only what an administrator has chosen counts.

    /// Until the program ends: somebody would pay later, and get nothing.
    static bool UsePurchaseFailed();
    static void FailPurchases(bool on);
    static bool UseTestPurchase();
    static void ResetChoices();

    void OnOpen() override;

private:
    void Purchase(Services::InApps::ProductDataPtr product, AdminRow& row);
    void Enable(bool isEnabled);

    IOC::ServiceBridge<Services::InApps::IInAppsService> store_;
    std::vector<engine::Ref<AdminRow>> skuItems_;
};

/// "Campaign Tester": knocks any decision point that the backend knows.
class AdminCampaignMenu : public AdminMenuCategory<AdminCampaignMenu> {
public:
    static constexpr const char *MENU_TITLE = "Campaign Tester", *MENU_TEMPLATE = "AdminMenu/Menus/AdminCampaignMenu";

    static void Describe(engine::ClassBuilder<AdminCampaignMenu>& type);
    void OnOpen() override;

private:
    void GetDecisionPoints();
    void KnockDecisionPoint();

    engine::Ref<AdminRow> points_;
};

/// "Facebook tester": a shared link, a story and an invitation with texts of one's own.
class AdminFacebookMenu : public AdminMenuCategory<AdminFacebookMenu> {
public:
    static constexpr const char *MENU_TITLE = "Facebook tester", *MENU_TEMPLATE = "AdminMenu/Menus/AdminFacebookMenu";

    static void Describe(engine::ClassBuilder<AdminFacebookMenu>& type);
    void OnOpen() override;

private:
    using Fields = std::vector<engine::Ref<AdminRow>>;
    /// Ends with a line whose button empties them.
    Fields AddGroup(const char* title, std::initializer_list<const char*> names, const char* action,
                    engine::Delegate<void()> onAction);
    static std::string TextOf(const Fields& fields, std::size_t place) { return fields.at(place)->Text(); }
    void FBShare();
    void FBFeed();
    void FBInvite();

    IOC::ServiceBridge<IFacebookService> network_;
    Fields share_, feed_, invite_;
};

}  // namespace KestrowLib
