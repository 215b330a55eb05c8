/*
 * Defines a subsystem that sets no functions of its own.
 */
#include "client/subsystems.h"

const Subsystem Subsystems::Goods{};
