#pragma once

namespace engine {
class TypeRegistry;
}
namespace KestrowLib::IOC {
class BucketBuilder;
}

/// What one folder of the client brings into the program. The folder tells it in its subsystem.cpp, the list below
/// names it: that is all that a new subsystem needs.
struct Subsystem {
    /// Classes that scenes, settings and other data name, and those that are looked for by kind: match modules, groups
    /// of settings.
    void (*addTypes)(engine::TypeRegistry& types) = nullptr;
    /// Services that live as long as the program. Those of one match come from the folder's MatchModule.
    void (*addServices)(KestrowLib::IOC::BucketBuilder& services) = nullptr;
    /// Called once all services are there: for those that have to hear of something before anybody asks for them.
    void (*startServices)() = nullptr;
};

/// All of them. A service registered with `Add<…>(false)` replaces that of an earlier line.
// clang-format off
#define EACH_SUBSYSTEM(Is) \
    Is(Core) \
    Is(Settings) \
    Is(Net) \
    Is(Match) \
    Is(Turn) \
    Is(Board) \
    Is(Shell) \
    Is(Content) \
    Is(LegacyUi) \
    Is(Fx) \
    Is(MatchUi) \
    Is(Views) \
    Is(Connection) \
    Is(Accounts) \
    Is(GameClient) \
    Is(Lobby) \
    Is(Online) \
    Is(Goods) \
    Is(Buying) \
    Is(Native) \
    Is(WebPages) \
    Is(Options) \
    Is(Rooms) \
    Is(OlderLobby) \
    Is(OlderTable) \
    Is(MatchFrame) \
    Is(Rewards) \
    Is(Chat) \
    Is(Community) \
    Is(Missions) \
    Is(Tutorial) \
    Is(Pets) \
    Is(Progress) \
    Is(BattlePass) \
    Is(Minigames) \
    Is(Campaigns) \
    Is(Admin) \
    Is(Adverts) \
    Is(Start) \
    /* the next one goes above this line */
// clang-format on

namespace Subsystems {
#define DECLARE_SUBSYSTEM(Name) extern const Subsystem Name;
EACH_SUBSYSTEM(DECLARE_SUBSYSTEM)
#undef DECLARE_SUBSYSTEM
}  // namespace Subsystems

/// Makes the classes of the engine and of all subsystems known by name. Calling it again changes nothing.
void RegisterTypes();
/// The services of all subsystems.
void AddAllServices(KestrowLib::IOC::BucketBuilder& services);
void StartAllServices();
