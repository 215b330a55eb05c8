#pragma once

namespace sandbox {

class BackendServices;

/// What the game opens outside of its own screens: the terms and the page of the game, and what a page posts. Also
/// notes who has accepted the terms.
void AddDeviceServices(BackendServices& services);

}  // namespace sandbox
