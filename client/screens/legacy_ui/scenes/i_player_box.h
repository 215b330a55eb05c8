#pragma once

#include "client/servers/net/users/player_status.h"
#include "client/servers/net/users/user_variables.h"

namespace KestrowLib {

class GameScene;

/// A component that shows who sits on a seat of an older table.
class IPlayerBox : public virtual engine::Tracked {
public:
    virtual void Init(GameScene* gameScene) = 0;
    virtual void UpdatePlayerStatusInfo(const PlayerStatusDataWrapper& player) = 0;
    /// What is drawn of the player lies in that order.
    virtual void UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) = 0;
    /// Who was shown last; nobody has the account 0.
    virtual const UserVariables& UserVars() const = 0;
    /// 0 is the local player's place; the others follow around the table.
    virtual void SetTablePosition(int position) = 0;
    virtual void StartCountdown(bool showsLabel) = 0;
    virtual void StopCountdown(bool isInitial) = 0;
};

}  // namespace KestrowLib
