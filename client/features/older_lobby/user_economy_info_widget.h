#pragma once

#include "client/screens/legacy_ui/node/node.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

/// What the header of an older lobby does with the player's money besides counting it: it leads to the shop, tells how
/// much has come or gone, and that there is no room for more coins. Each of its children may be missing: the buttons
/// "ButtonCoins", "ButtonCredits", "ButtonItemShop" and "ButtonLockCoins" with its "Icon", the labels "LabelCoinsAdded"
/// and "LabelCreditsAdded".
class UserEconomyInfoWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<UserEconomyInfoWidget>& type);

protected:
    void OnStart() override;

private:
    void OnUserVariablesUpdated(const UserVariables& player, bool animate, bool);
    void ShowChange(const char* label, std::int64_t& last, std::int64_t balance, bool animate);
    void ShowLimit(const UserVariables& player);
    void TellLimit();

    std::shared_ptr<const engine::Sprite> roomFace_, fullFace_;  ///< of the button that tells the limit
    std::int64_t lastCoinAmount_ = 0, lastCreditAmount_ = 0;
};

}  // namespace KestrowLib
