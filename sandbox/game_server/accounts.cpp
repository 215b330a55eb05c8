#include "sandbox/game_server/accounts.h"

#include <stdexcept>

namespace sandbox {

Account& Accounts::Add(std::string user, std::string password) {
    const std::int64_t id = static_cast<std::int64_t>(accounts_.size()) + 1;
    if (!idsByUser_.emplace(user, id).second) throw std::invalid_argument("The user name is taken");
    Account& account = accounts_[id];
    account.id = id;
    account.nickname = user;
    account.user = std::move(user);
    account.password = std::move(password);
    return account;
}

Account* Accounts::Find(std::string_view user) {
    const auto found = idsByUser_.find(user);
    return found == idsByUser_.end() ? nullptr : Find(found->second);
}

Account* Accounts::Find(std::int64_t id) {
    const auto found = accounts_.find(id);
    return found == accounts_.end() ? nullptr : &found->second;
}

}  // namespace sandbox
