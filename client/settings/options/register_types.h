#pragma once

/// The components of the options screen, and the settings that it changes. Once, before the program starts.
void RegisterOptionsTypes();
