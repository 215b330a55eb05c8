#pragma once

#include <string>

namespace sandbox {

class BackendServices;

/// The help desk: what it knows lies in a file, in several languages. Letters to it get a number, and nobody reads
/// them.
void AddHelpDesk(BackendServices& services, std::string articlesFile);

}  // namespace sandbox
