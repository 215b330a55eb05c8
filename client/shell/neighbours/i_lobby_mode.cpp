#include "client/shell/neighbours/i_lobby_mode.h"

#include "client/base/core/ioc/active_container.h"

namespace TandrelRudivirod::Domain {
namespace {

class NoLobby : public ILobbyMode {};

}  // namespace

ILobbyMode::~ILobbyMode() = default;

ILobbyMode& ILobbyMode::Current() { return KestrowLib::IOC::ActiveContainer::Resolve<ILobbyMode>().Service(); }

void ILobbyMode::Describe(engine::ClassBuilder<ILobbyMode>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<NoLobby>());
}

}  // namespace TandrelRudivirod::Domain
