#pragma once

#include "client/turn/neighbours/i_match_tutorial.h"

namespace TandrelRudivirod::Domain {

/// What a player still has to learn, as the scenes have to know it.
class ILobbyMode : public KestrowLib::Neighbour<ILobbyMode> {
public:
    /// Where the player is: a section of the lobby, or a match.
    enum class SceneTypes { Home, Pets, Shop, Inventory, Social, Game };
    SceneTypes CurrentSceneType = SceneTypes::Home;

    /// The match that the player is in is the first one, with help.
    bool IsInTutorialGame = false;

    virtual bool IsTutorialActive() const { return IMatchTutorial::Current().IsTutorialActive(); }
    /// The player has come to the lobby.
    virtual void TriggerLobbyTutorial() {}
};

}  // namespace TandrelRudivirod::Domain
