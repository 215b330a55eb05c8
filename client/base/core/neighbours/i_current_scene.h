#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The scene that the player is in.
class ICurrentScene : public Neighbour<ICurrentScene> {
public:
    virtual bool IsLogin() const { return false; }
    virtual bool IsLobby() const { return false; }
    virtual bool IsGame() const { return false; }
    /// Without asking the game server where the player belongs.
    virtual void GoToLobby() {}
    /// Begins to let go of the assets that nothing refers to any more.
    virtual void UnloadUnusedAssets() {}
};

}  // namespace KestrowLib
