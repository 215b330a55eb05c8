#include "sandbox/game_server/accounts.h"

#include <stdexcept>

namespace sandbox {

Account& Accounts::Add(std::string user, std::string password) {
    Account account;
    account.id = accounts_.empty() ? 1 : accounts_.rbegin()->first + 1;
    account.nickname = user;
    account.user = std::move(user);
    account.password = std::move(password);
    return Add(std::move(account));
}

Account& Accounts::Add(Account account) {
    if (accounts_.contains(account.id) || !idsByUser_.emplace(account.user, account.id).second)
        throw std::invalid_argument("The user name or the id is taken");
    return accounts_[account.id] = std::move(account);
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
