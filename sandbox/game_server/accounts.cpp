#include "sandbox/game_server/accounts.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <stdexcept>

namespace sandbox {

Account& Accounts::Add(std::string user, std::string password) {
    Account account;
    const auto next = accounts_.upper_bound(kLastPlayer);
    account.id = next == accounts_.begin() ? 1 : std::prev(next)->first + 1;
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

bool Accounts::IsName(std::string_view nickname) {
    constexpr std::string_view Signs = "|.-_";
    const auto isPart = [&](char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || Signs.find(c) != Signs.npos;
    };
    return nickname.size() >= 4 && nickname.size() <= 11 && std::all_of(nickname.begin(), nickname.end(), isPart);
}

Account* Accounts::FindByNickname(std::string_view nickname) {
    for (auto& [id, account] : accounts_)
        if (account.nickname == nickname) return &account;
    return nullptr;
}

Account* Accounts::FindByAnyName(std::string_view name) {
    std::int64_t id = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), id);
    const bool isNumber = error == std::errc() && end == name.data() + name.size();
    if (Account* const account = isNumber ? Find(id) : nullptr) return account;
    Account* const account = Find(name);
    return account ? account : FindByNickname(name);
}

bool Accounts::IsTaken(const Account& account, std::string_view nickname) const {
    return std::any_of(accounts_.begin(), accounts_.end(), [&](const auto& other) {
        return other.first != account.id && other.second.nickname == nickname;
    });
}

bool Accounts::Rename(Account& account, const std::string& nickname) {
    if (!IsName(nickname) || IsTaken(account, nickname)) return false;
    account.nickname = nickname;
    return true;
}

}  // namespace sandbox
