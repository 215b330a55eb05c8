#pragma once

/// Makes the client's components known to scene files.
void RegisterClientTypes();
