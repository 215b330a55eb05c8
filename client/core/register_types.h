#pragma once

/// Makes the core's classes known by name: to data assets, to scene files and to whoever looks for all of a kind.
void RegisterCoreTypes();
