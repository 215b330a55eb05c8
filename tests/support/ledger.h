#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "sandbox/backend/backend.h"
#include "sandbox/buying/store.h"
#include "sandbox/game_server/game_server.h"

namespace test_support {

/// Keeps what the servers give and take, and for what: each call, each command and each match has its entry. Takes the
/// place of the servers' mishaps; its own go through it.
class Ledger {
public:
    struct Entry {
        std::int64_t account;
        std::string what;  ///< "POST /web/items/5/buy", "room.play", "match"
        std::int64_t coins, credits;
    };

    Ledger(sandbox::GameServer& server, sandbox::Backend& backend) : server_(server), backend_(backend) {
        backend.Options().mishap = [this](const sandbox::BackendCall& call) {
            std::string what = call.method + " " + call.path;
            if (call.query["premium"] == engine::Value("True")) what += " premium";  // pays besides the free one
            Book(what);
            ++asked_[WithoutNumbers(what)];
            return callMishap ? callMishap(call) : sandbox::CallMishap();
        };
        server.Options().mishap = [this](const std::string& command) {
            Book(command);
            ++asked_[command];
            return commandMishap ? commandMishap(command) : sandbox::Mishap::None;
        };
        server.Network().faults.delay = Listener();
        server.Options().matchEnded.push_back([this](const sandbox::Account&, bool) { Book("match"); });
    }

    /// For the game server's faults, whenever they are set anew: some commands are known only by what it says to them.
    std::function<std::optional<std::chrono::milliseconds>(const engine::GameServerUser&, const std::string&)>
    Listener() {
        return [this](const engine::GameServerUser&, const std::string& command) {
            ++asked_[command];
            return std::optional(std::chrono::milliseconds(0));
        };
    }
    /// When the servers have had their turn.
    void Close() { Book(""); }

    /// What was given twice, or taken from somebody who didn't have it.
    std::vector<std::string> FindFaults() const {
        static constexpr const char* Once[] = {"/missions/collect/", "/milestone/", "/collections/"};
        std::vector<std::string> faults;
        std::map<std::pair<std::int64_t, std::string>, int> given;
        std::size_t payments = 0;
        for (const Entry& entry : entries_) {
            const bool isGift = entry.coins > 0 || entry.credits > 0;
            const auto isMeant = [&](const char* words) { return entry.what.find(words) != entry.what.npos; };
            payments += isGift && isMeant("POST /api/payment");
            if (isGift && std::ranges::any_of(Once, isMeant) && ++given[{entry.account, entry.what}] == 2)
                faults.push_back("paid twice: " + entry.what);
        }
        if (payments > backend_.Store().Credited().Size()) faults.push_back("a purchase was credited twice");
        for (const auto& [account, balance] : balances_)
            if (balance.coins < 0 || balance.credits < 0)
                faults.push_back("account " + std::to_string(account) + " has less than nothing");
        return faults;
    }
    /// How often the servers were asked for it: "POST /web/items/#/buy", with that sign for each number.
    const std::map<std::string, int>& Asked() const { return asked_; }

    static std::string WithoutNumbers(const std::string& text) {
        std::string result;
        for (const char c : text) {
            const bool isDigit = c >= '0' && c <= '9';
            if (!isDigit) result += c;
            if (isDigit && !result.ends_with('#')) result += '#';
        }
        return result;
    }

    std::function<sandbox::CallMishap(const sandbox::BackendCall&)> callMishap;
    std::function<sandbox::Mishap(const std::string& command)> commandMishap;

private:
    struct Balance {
        std::int64_t coins, credits;
    };
    /// What has changed since the last entry belongs to what came before.
    void Book(const std::string& next) {
        const std::string what = std::exchange(present_, next);
        for (std::int64_t id = 1; const sandbox::Account* const account = server_.People().Find(id); ++id) {
            const auto [known, isNew] = balances_.try_emplace(id, Balance{account->coins, account->credits});
            Balance& balance = known->second;
            const std::int64_t coins = account->coins - balance.coins, credits = account->credits - balance.credits;
            balance = {account->coins, account->credits};
            if (coins != 0 || credits != 0) entries_.push_back({id, what.empty() ? "server" : what, coins, credits});
        }
    }
    sandbox::GameServer& server_;
    sandbox::Backend& backend_;
    std::map<std::int64_t, Balance> balances_;
    std::vector<Entry> entries_;
    std::map<std::string, int> asked_;
    std::string present_;
};

}  // namespace test_support
