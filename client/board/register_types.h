#pragma once

/// Makes the board's components known to scene files, and its services to every match.
void RegisterBoardTypes();
