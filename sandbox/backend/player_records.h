#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "engine/data/value.h"
#include "engine/files/files.h"
#include "sandbox/game_server/accounts.h"

namespace sandbox {

/// What the backend keeps of a player, besides the account that the game server knows.
struct PlayerRecord {
    std::int64_t account = 0;
    std::string secret;       ///< by which a guest comes back
    std::string token;        ///< of the login
    std::string formerToken;  ///< still good, since the answer with the new one may have got lost
    engine::Table settings;   ///< what the client stores here, by the path that it stores it under
    engine::Table actions;    ///< periodic actions by their names
    engine::Table more;       ///< what other folders of the sandbox keep of the player, by the name of the folder
};

/// What a folder keeps in `more`, or a part of it, to be changed; made when there is none.
template <class T = engine::Table>
T& Kept(engine::Table& table, std::string_view key) {
    engine::Value& value = table[key];
    if (!value.If<T>()) value = T();
    return *value.If<T>();
}

/// All players. With a file they, and their accounts, are there again after the next start.
class PlayerRecords {
public:
    /// An empty file name keeps them in memory. Throws when there is a file that can't be read.
    PlayerRecords(Accounts& accounts, std::string file);

    /// The player with this secret, made if there is none.
    PlayerRecord& Find(const std::string& secret);
    bool Has(const std::string& secret) const { return players_.contains(secret); }
    /// The player comes back by another secret from now on, and with a new token.
    void Rename(const std::string& secret, const std::string& to, bool keepsFormerToken = false);
    /// Whoever logged in with the token, or none.
    PlayerRecord* FindByToken(std::string_view token);
    /// Whoever has the account, or none.
    PlayerRecord* FindByAccount(std::int64_t account);
    Account& AccountOf(const PlayerRecord& player) { return *accounts_.Find(player.account); }
    /// The same number for the same device.
    std::int64_t DeviceId(const std::string& device);

    /// What other folders of the sandbox keep of nobody in particular, by the name of the folder.
    engine::Table more;

    /// What is changed in a player's record has to be saved by whoever changes it; for accounts see SaveAccounts.
    /// What can't be written, as on a full disk, is tried again at each SaveAccounts.
    void Save();
    /// The same at the next SaveAccounts: for changes that come often.
    void SaveSoon() { isChanged_ = true; }
    /// The same when an account isn't as it was saved last: the game server changes them in matches and elsewhere.
    void SaveAccounts();
    /// Of the last Save. Whoever wants to know whether one fails resets it first.
    engine::FileProblem problem;

private:
    void Load();

    Accounts& accounts_;
    std::string file_;
    std::map<std::string, PlayerRecord> players_;  ///< by secret
    engine::Table devices_;
    bool isChanged_ = false;
    std::map<std::int64_t, Account> saved_;  ///< the accounts as the file has them, or as writing them has failed
};

}  // namespace sandbox
