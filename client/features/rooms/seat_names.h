#pragma once

#include <string>

#include "client/servers/net/users/user_variables.h"

namespace KestrowLib {

/// What somebody at the table is called on the screen. Who learns to play reads "You" and "Rival".
std::string NameAtTable(const UserVariables& player);

}  // namespace KestrowLib
