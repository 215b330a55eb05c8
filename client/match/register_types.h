#pragma once

/// Makes the components of the match known to scene files.
void RegisterMatchTypes();
