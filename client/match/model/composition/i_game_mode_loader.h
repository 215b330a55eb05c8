#pragma once

#include "client/base/core/ioc/service.h"
#include "client/servers/net/records/game_mode.h"

namespace Kestrow::SDK::Gameplay {

/// The match that is being played.
class IGameMode : public KestrowLib::IOC::IService {
public:
    /// The server's status may have changed: look at it in the next late pass.
    virtual void UpdateState() = 0;
    /// Ends its part in the match.
    virtual void Unregister() = 0;
};

/// Puts together what one match needs, and takes it apart again.
class IGameModeProvider : public virtual engine::Tracked {
public:
    /// None between matches.
    virtual IGameMode* CurrentGameMode() const = 0;
    virtual void Init() = 0;
    virtual void Delete() = 0;
};

}  // namespace Kestrow::SDK::Gameplay

namespace TandrelRudivirod::Domain::GameFramework {

/// Knows which rules are played.
class IGameModeLoader : public KestrowLib::IOC::IService {
public:
    virtual GameMode SelectedGameMode() const = 0;
    virtual void SetSelectedGameMode(GameMode mode) = 0;
    /// The provider of the selected mode.
    virtual Kestrow::SDK::Gameplay::IGameModeProvider& GetGameModeProvider() = 0;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
