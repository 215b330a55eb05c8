#pragma once

/// Makes the match screen's components known to scene files.
void RegisterMatchUiTypes();
