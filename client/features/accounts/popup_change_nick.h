#pragma once

#include <map>
#include <optional>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/records/server_object.h"
#include "client/servers/net/requests/paid_once.h"
#include "client/servers/net/users/currency_type.h"

namespace KestrowLib {

class InputField;

/// Changes the player's name with the game server, which takes one use of an item for it. Without one the item is sold
/// first. A typed name is checked while the player looks at it:
///   Node::OpenPopup<PopupChangeNick>({*this, [](PopupChangeNick& popup) { popup.Init(PopupChangeNick::Unknown); }});
/// Children: "HasItemLayout", "BuyItemLayout", "TextField", "LabelNewNick", "LabelActualNick", "LabelAmount",
/// "LabelInfo", "SpriteTick", "LabelCostCoins", "LabelCostCredits", "ButtonConfirm", "ButtonHelp",
/// "ButtonHasItemCancel", "ButtonBuyItemCancel", "ButtonBuyCoins", "ButtonBuyCredits".
class PopupChangeNick : public Popup {
public:
    /// The inventory says how often the player can still do it.
    static constexpr int Unknown = -1;

    static void Describe(engine::ClassBuilder<PopupChangeNick>& type);
    void Init(int itemUsages);

protected:
    void OnAwake() override;
    void OnLateUpdate() override;
    /// Not before it is known which layout is to be seen.
    void IntroTween() override;

private:
    enum class Verdict { Unknown, Valid, Invalid };

    engine::Task<> LookForItem();
    engine::Task<std::optional<bool>> ShowOwnedItem();
    engine::Task<> OfferItem();
    engine::Task<> Buy(int itemId, CurrencyType currency);
    engine::Task<std::optional<bool>> Order(engine::GameServerObject order);
    engine::Task<> TestName(std::string name);
    engine::Task<> ChangeName(std::string name);
    engine::Task<std::optional<bool>> Rename(std::string name);
    engine::Task<std::optional<bool>> IsCalled(std::string name);

    void ShowLayout(bool hasItem);
    void SetUpNameButtons();
    void ShowPopup();
    void OnTyped(const std::string& text);
    void ScheduleCheck();
    void CheckTyped();
    void Mark(Verdict verdict, const char* key = "", const std::string& argument = {});
    void OnRenamed();
    void OnCancel(Button& button);
    std::string Typed() const;

    IOC::ServiceBridge<IGameServerClient> server_;
    engine::Color valid_{0.2f, 0.6f, 0.2f, 1}, invalid_{0.8f, 0.2f, 0.2f, 1}, neutral_{0.17f, 0.13f, 0.25f, 1};
    engine::Ref<InputField> textField_;
    std::string typed_;
    double checkTime_ = 0;  ///< when the typed name is due; 0 when none is
    std::map<std::string, bool> nicksTested_;
    int itemUsages_ = 0;
    bool isReady_ = false, isChanging_ = false;
    PaidOnce purchase_, change_;
    ServerObject answer_;  ///< to the last change; none when it got lost
};

}  // namespace KestrowLib
