/*
 * Keeps the local player's user by listening to user variables: a change that names VarId makes
 * OnUserVariables take over the user of that signal.
 */
#include "client/match/model/providers/user_provider.h"

#include <algorithm>

#include "client/match/model/service/user_variables.h"

namespace TandrelRudivirod::Domain::Providers {

void UserProvider::Describe(engine::ClassBuilder<UserProvider>& type) { type.Inject(&UserProvider::signals_); }

void UserProvider::OnUserVariables(const Signals::UserVariablesSignal& signal) {
    // After a room join the signal can carry none, when no user is known yet.
    if (!signal.UserVariables) return;
    const auto& changes = signal.UserVariables->ChangedVars();
    if (std::find(changes.begin(), changes.end(), VarId) != changes.end()) currentUser_ = signal.UserVariables->User();
}

}  // namespace TandrelRudivirod::Domain::Providers
