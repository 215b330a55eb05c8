#pragma once

#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/net/users/player_follower.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

/// The player's money in the header of an older lobby: it counts it, tells how much has come or gone, and that there is
/// no room for more coins, and leads to the shop. Each of its children may be missing: the numbers "LabelNumCoins" and
/// "LabelNumCredits", the labels "LabelCoinsAdded" and "LabelCreditsAdded", the buttons "ButtonCoins", "ButtonCredits",
/// "ButtonItemShop" and "ButtonLockCoins" with its "Icon".
class UserEconomyInfoWidget : public Node, public PlayerFollower {
public:
    static void Describe(engine::ClassBuilder<UserEconomyInfoWidget>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const UserVariables& player, bool animate) override;

private:
    struct Purse {
        const CurrencyType currency;
        const char* const number;
        const char* const added;
        std::int64_t last = 0;
    };

    void Show(Purse& purse, std::int64_t balance, bool animate);
    void Celebrate(CurrencyType currency, std::int64_t gain) const;
    void ShowPresents();
    void ShowLimit(const UserVariables& player);
    void TellLimit();

    std::shared_ptr<const engine::Sprite> roomFace_, fullFace_;     ///< of the button that tells the limit
    engine::Ref<engine::SceneObject> coinPresent_, creditPresent_;  ///< signs that the shop has a present
    Purse coins_{CurrencyType::Coins, "LabelNumCoins", "LabelCoinsAdded"};
    Purse credits_{CurrencyType::Credits, "LabelNumCredits", "LabelCreditsAdded"};
};

}  // namespace KestrowLib
