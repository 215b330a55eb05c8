#pragma once

/// Makes the pawns' components known to scene files, and their services to every match.
void RegisterPawnTypes();
