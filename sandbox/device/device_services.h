#pragma once

namespace sandbox {

class BackendServices;

/// What the game opens outside of its own screens: the terms and the page of the game, the makers' other games, and
/// what a page posts. Also hears who has accepted the terms.
void AddDeviceServices(BackendServices& services);

}  // namespace sandbox
