/*
 * Fills three panels whose buttons call the store, the campaigns and the social network with what
 * a tester picks or types. OnOpen adds the rows and keeps references to those that a button, an
 * answer or a purchase needs later. The two store switches also work outside their panel: static
 * functions answer for them, one from memory and one from the preferences, and both say no to
 * somebody who may not see the menu button.
 */
#include "client/features/admin/tester_menus.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/util/collections/enumerable_ext.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/data/json.h"
#include "engine/web/web_address.h"

namespace KestrowLib {

using Kestrow::SDK::Diagnostics::CoreLogger;
using Services::InApps::ProductDataPtr;

namespace {

// Held by the application object and not written to the preferences, so it starts as false with
// each new one.
struct StoreChoices {
    bool purchasesFail = false;
};

// Stops at the first text that does not parse. With two bad ones only the link is logged, as it
// comes first.
bool AreAddresses(const std::string& link, const std::string& picture) {
    for (const std::string& address : {link, picture}) {
        if (engine::WebAddress::Parse(address)) continue;
        CoreLogger::Admin().Error()("Nothing is shared: '{0}' is no address", address);
        return false;
    }
    return true;
}

}  // namespace

// Store

void AdminStoreMenu::Describe(engine::ClassBuilder<AdminStoreMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminStoreMenu::store_);
}

// The permission counts at the moment of the question: a switch left on has no effect for an
// account without it.
bool AdminStoreMenu::UsePurchaseFailed() {
    return AdminMenu::CanShowMenuButton() && engine::Application::Current().Get<StoreChoices>().purchasesFail;
}
void AdminStoreMenu::FailPurchases(bool on) { engine::Application::Current().Get<StoreChoices>().purchasesFail = on; }
bool AdminStoreMenu::UseTestPurchase() { return AdminMenu::CanShowMenuButton() && Get(TEST_PURCHASE_KEY, false); }

// Deleting the key is enough for the second choice, because UseTestPurchase reads a missing one as
// false.
void AdminStoreMenu::ResetChoices() {
    FailPurchases(false);
    Prefs::DeleteKey(GetPropKey(TEST_PURCHASE_KEY));
}

void AdminStoreMenu::OnOpen() {
    rows_.Add("Purchases fail, until the game ends")
        .WithSwitch(UsePurchaseFailed(), engine::Delegate<void(bool)>::Free(&FailPurchases));
    rows_.Add("Payments on pages are tests")
        .WithSwitch(UseTestPurchase(),
                    engine::Delegate<void(bool)>::Free([](bool isOn) { Set(TEST_PURCHASE_KEY, isOn); }));
    rows_.Title("Products");
    for (const ProductDataPtr& product : store_->Catalogue()) {
        AdminRow& row = rows_.Add(product->Sku + " " + Extensions::MiscExt::Name(product->Type, false, false) + " " +
                                  product->Price);
        // The button works long after this loop, so it holds the product and a reference to the
        // row by value, not the loop's own variables.
        row.WithButton("Buy",
                       {*this, [this, product, line = engine::Ref<AdminRow>(&row)] { Purchase(product, *line); }});
        skuItems_.emplace_back(&row);
    }
}

// Only one purchase runs at a time: all buy buttons are off until the result is in. The row's
// colour then tells success, cancelled by the user (white) and everything else apart.
void AdminStoreMenu::Purchase(ProductDataPtr product, AdminRow& row) {
    using Services::InApps::PurchaseResult;
    Enable(false);
    const auto completed = [this, line = engine::Ref<AdminRow>(&row)](PurchaseResult result,
                                                                      Services::InApps::ReceiptPtr) {
        line->SetColor(result == PurchaseResult::Success         ? engine::Color::Hex(0x7BE0AE)
                       : result == PurchaseResult::UserCancelled ? engine::Color::White()
                                                                 : engine::Color::Hex(0xFF8FB1));
        Enable(true);
    };
    const Services::InApps::OnPurchaseCompleteDelegate onComplete(*this, completed);
    // A purchase that does not start is reported here through the same delegate, or the buttons
    // would stay off. This relies on the store not calling it as well when it returns false.
    if (!store_->TryPurchase(product, Services::InApps::PaymentZone::NONE, "PLAYSTORE", onComplete))
        onComplete(PurchaseResult::ProductUnavailable, nullptr);
}

void AdminStoreMenu::Enable(bool isEnabled) {
    for (const auto& row : skuItems_) row->EnableButton(isEnabled);
}

// Campaigns

void AdminCampaignMenu::Describe(engine::ClassBuilder<AdminCampaignMenu>& type) { type.Base<AdminMenuWidget>(); }

// The choice starts empty and is filled when the answer arrives. Until then a knock finds no text
// and only hides the window.
void AdminCampaignMenu::OnOpen() {
    points_ = &rows_.Add("Moment").WithChoice({}, 0).WithButton("Knock", {*this, [this] { KnockDecisionPoint(); }});
    GetDecisionPoints();
}

void AdminCampaignMenu::GetDecisionPoints() {
    const std::string address = ProjectSettings::GetGameHost() + "/api/campaign/" + ProjectSettings::GetGameName() +
                                "/" + ProjectSettings::GetEnvironmentLabel() + "/decisionPoints";
    const auto answered = [this](const WebResponse& response) {
        // A code above 0 means that a server answered with an error, such as 404. Otherwise the
        // request itself failed. The choice stays as it was in both cases.
        if (response.HasError())
            return CoreLogger::Admin().Error()(
                response.ResponseCode() > 0 ? ": HTTP Error: {0}" : ": Web Request error: {0}", response.Error());
        CoreLogger::Admin().Info()(": Received campaigns decision points: {0}", response.Data());
        const auto answer = engine::ParseJson(response.Data());
        const auto* list = answer ? answer->If<engine::ValueList>() : nullptr;
        std::vector<std::string> names;
        // Items without a string under "value" are passed over: from [{"value": "start"},
        // {"value": 3}, 7] only "start" is offered. An answer that is no list empties the choice.
        for (const engine::Value& item : Extensions::EnumerableExt::NullToEmpty(list))
            if (const auto* point = item.If<engine::Table>())
                if (const auto* name = (*point)["value"].If<std::string>()) names.push_back(*name);
        points_->Choice().SetOptions(names);
    };
    HTTPClient::GetStatic(address, {*this, answered}, 30);
}

void AdminCampaignMenu::KnockDecisionPoint() {
    // Read before the window is hidden, as the row belongs to it.
    const std::string point = points_->Choice().Text();
    HideWindow();
    if (!point.empty()) ICampaigns::Current().KnockDecisionPoint(point);
}

// The social network

void AdminFacebookMenu::Describe(engine::ClassBuilder<AdminFacebookMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminFacebookMenu::network_);
}

// The result has the order of names, and TextOf finds a field by its place in it. The "Clear"
// button keeps its own copy of the references, so it does not depend on where the caller stores
// the result.
AdminFacebookMenu::Fields AdminFacebookMenu::AddGroup(const char* title, std::initializer_list<const char*> names,
                                                      const char* action, engine::Delegate<void()> onAction) {
    rows_.Title(title);
    Fields fields;
    for (const char* const name : names) fields.emplace_back(&rows_.Add(name).WithField(""));
    rows_.Add("").WithButton("Clear", {*this, [fields] {
                                           for (const auto& field : fields) field->SetText({});
                                       }});
    rows_.Add("").WithButton(action, std::move(onAction));
    return fields;
}

void AdminFacebookMenu::OnOpen() {
    // FBShare and FBFeed use these names by number, so a name added or moved here changes the
    // places there too.
    share_ = AddGroup("A link", {"Title", "Body", "Picture", "Link"}, "Share", {*this, [this] { FBShare(); }});
    feed_ = AddGroup("A story", {"To", "Link", "Name", "Caption", "Description", "Picture", "Media"}, "Post",
                     {*this, [this] { FBFeed(); }});
    invite_ = AddGroup("An invitation", {"Text"}, "Invite", {*this, [this] { FBInvite(); }});
}

void AdminFacebookMenu::FBShare() {
    // Place 3 is the link and 2 the picture. Both must be addresses before anything is sent.
    if (!AreAddresses(TextOf(share_, 3), TextOf(share_, 2))) return;
    network_->ShareLink(TextOf(share_, 3), TextOf(share_, 0), TextOf(share_, 1), TextOf(share_, 2));
}
void AdminFacebookMenu::FBFeed() {
    // Here the link is at 1 and the picture at 5. The other texts go out as they were typed.
    if (!AreAddresses(TextOf(feed_, 1), TextOf(feed_, 5))) return;
    network_->FeedShare(TextOf(feed_, 0), TextOf(feed_, 1), TextOf(feed_, 2), TextOf(feed_, 3), TextOf(feed_, 4),
                        TextOf(feed_, 5), TextOf(feed_, 6));
}
void AdminFacebookMenu::FBInvite() { network_->AppRequest(TextOf(invite_, 0), {}); }

}  // namespace KestrowLib
