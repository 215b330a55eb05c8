#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/behaviour/localized_label.h"
#include "client/features/buying/records/currency_pack.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/requests/ask_again.h"
#include "client/servers/net/users/player_follower.h"
#include "client/shell/neighbours/i_purchases.h"

namespace KestrowLib {

/// One pack of the popup below. The first one has the flag of the best offer, the third that of the top seller.
class StoreBandWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<StoreBandWidget>& type);
    /// Positions count from 1; the last pack of the page comes first.
    void Init(const Model::Store::StorePack& page, std::size_t position);

private:
    engine::Ref<engine::SceneObject> flag_;
    engine::Ref<LocalizedLabel> labelFlag_;
};

/// The shop for places without a tab for it: matches, and scenes of the older family. One tab sells coins, the other
/// credits, each with its packs, as many as there are places for them, and its present. Children: the buttons
/// "ButtonClose", "ButtonCoinStore" and "ButtonCreditStore", each with its "PlaceSelector…" for the
/// "SpriteSelectorStore", the balances "LabelCoinsValue" and "LabelCreditsValue" with their icons, "HourlyCoins" and
/// "HourlyCredits", the places in "VirtualBandsList", and a "Spinner" for the time until a page is there.
class PopupStore : public Popup, public PlayerFollower {
public:
    static void Describe(engine::ClassBuilder<PopupStore>& type);

    /// One that is open goes to that tab.
    static void OpenWithCurrency(CurrencyType currency);
    /// The tab that is open, or was the last one.
    static CurrencyType StoreType();

    /// The game server has sent a page, and the app store knows its packs.
    void Refresh(const engine::GameServerObject& params);

protected:
    void OnStart() override;
    void OnDie() override;
    void OnPlayerChanged(const UserVariables& player, bool animate) override;

private:
    void Select(CurrencyType currency);
    void PrepareTab(bool moves);
    void RequestPage();
    void SetLoading(bool isLoading);
    void DrawBands(const Model::Store::StorePack& page);
    void ShowPresent();
    void OnPurchaseReceived(const Services::InApps::StoreControllerOnPurchaseReceivedEvent&);

    AskAgain again_{engine::Delegate<void()>::Of<&PopupStore::RequestPage>(this)};
    std::shared_ptr<const engine::SceneObject> band_;
    std::vector<engine::Ref<engine::SceneObject>> bands_;
};

}  // namespace KestrowLib
