#include "client/core/react/event.h"

#include <iostream>

namespace Kestrow::SDK::React {

void LogFailedListener() { std::cerr << "Failed to invoke event. Check exception for more info.\n"; }

}  // namespace Kestrow::SDK::React
