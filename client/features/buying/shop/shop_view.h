#pragma once

#include "client/features/buying/shop/shop_item_view.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/net/requests/ask_again.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/ui/scroll_area.h"

namespace TandrelRudivirod::Presentation::Shop {

/// Sells one currency: a grid of packs. Asks for its page each time it is shown, and shows what has changed.
class BaseShopView : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<BaseShopView>& type);

    KestrowLib::CurrencyType Currency() const { return currencyToRequest_; }
    void InitializeShop(KestrowLib::Model::Store::StorePack page);
    bool HasPacks() const { return !shopPack_.CurrencyPacks.empty(); }
    /// Has the game server send the page, while the player sees the shop.
    void RequestPage();

protected:
    void OnActiveChanged(bool active) override;

private:
    void StartStore();
    engine::Task<> Register(KestrowLib::Model::Store::StorePack page);
    void ShowPacks();
    void Resize(std::size_t count);

    KestrowLib::IOC::ServiceBridge<KestrowLib::Services::InApps::IInAppsService> store_;
    KestrowLib::IOC::ServiceBridge<Domain::ILobbyMode> lobby_;
    std::shared_ptr<const engine::SceneObject> itemTemplate_;
    KestrowLib::CurrencyType currencyToRequest_ = KestrowLib::CurrencyType::Coins;
    engine::Ref<Kestrow::SDK::UI::Layouts::GridLayoutGroup> gridContainer_;
    engine::Ref<engine::SceneObject> waiting_;  ///< seen until the first page is there
    KestrowLib::Model::Store::StorePack shopPack_;
    KestrowLib::AskAgain again_{engine::Delegate<void()>::Of<&BaseShopView::RequestPage>(this)};
    int pages_ = 0;
    bool isFirstTime_ = true;
};

/// Hands the pages that the game server sends to the shops that they are for.
class BaseShopRequests : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<BaseShopRequests>& type);

    /// The list begins with this currency when the player sees it next.
    static void BeginWith(KestrowLib::CurrencyType currency);

protected:
    void OnAwake() override;
    void LateFrame() override;

private:
    void OnCurrencyPacks(const engine::GameServerObject& page);
    /// What is sold may depend on what was bought.
    void OnPayment(const engine::GameServerObject&);

    KestrowLib::IOC::ServiceBridge<Domain::ILobbyMode> lobby_;
    engine::Ref<BaseShopView> softShop_, hardShop_;
    engine::Ref<engine::ScrollArea> list_;
};

}  // namespace TandrelRudivirod::Presentation::Shop
