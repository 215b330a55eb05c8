/*
 * Makes dlclose report success without unloading, so libraries stay loaded.
 */
#include "tests/support/kept_libraries.h"

extern "C" int dlclose(void*) { return 0; }

bool test_support::KeepLibraries() { return true; }
