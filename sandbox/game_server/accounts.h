#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>

namespace sandbox {

/// A player as the sandbox's servers know it.
struct Account {
    std::int64_t id = 0;
    std::string user;  ///< for the login at the game server
    std::string password;
    std::string nickname;
    std::string avatar;
    std::string country;
    std::string language = "en";  ///< of the texts that the player is sent; the game tells it at each start
    bool isAdmin = false;

    std::int64_t coins = 10'000;
    std::int32_t credits = 100;
    std::int64_t experience = 0;
    std::int32_t gamesPlayed = 0;
    std::int32_t gamesWon = 0;
    std::int32_t trophies = 0;
    std::int64_t petExperience = 20;
    std::int64_t energy = 10, energyTime = 0;  ///< of the pets, and since when it grows; 0: the player is new
    std::int64_t infiniteEnergyUntil = 0;
    std::int64_t cupFee = 0;           ///< paid for a cup that isn't over for the player
    std::int64_t stake = 0;            ///< the same for the match at whose table the player sits
    std::int64_t stars = 0;            ///< that move the season's pass on
    std::int64_t celebratedLevel = 1;  ///< whose presents the player has had
    std::int32_t nameChanges = 0;      ///< that the player has bought and not used
    std::set<std::int32_t> options{};  ///< of own rooms that the player has bought, by their items
    std::int64_t lastPayment = 0;      ///< its key: whoever got no answer asks for it

    static constexpr std::int64_t kExperiencePerLevel = 100;
    std::int64_t Level() const { return 1 + experience / kExperiencePerLevel; }
    /// No more than there is.
    void PayStake(std::int64_t bet) {
        const std::int64_t paid = std::min(coins, bet);
        coins -= paid;
        stake += paid;
    }
    void TakeStakeBack() { coins += std::exchange(stake, 0); }
    /// That of a guest, who can choose another one for nothing.
    std::string FirstName() const { return "Guest" + std::to_string(id); }
    bool HasChosenName() const { return nickname != FirstName(); }
    std::int32_t PossibleNameChanges() const { return nameChanges + (HasChosenName() ? 0 : 1); }
    friend bool operator==(const Account&, const Account&) = default;
};

/// What somebody has done since Monday.
struct WeekOfPlayer {
    std::int64_t experience = 0;
    std::int32_t gamesPlayed = 0, gamesWon = 0, trophies = 0;
};

/// All accounts. They stay where they are, so a reference lives as long as the accounts.
class Accounts {
public:
    /// Above it are those who live in the sandbox.
    static constexpr std::int64_t kLastPlayer = 900'000;

    /// The user name has to be new.
    Account& Add(std::string user, std::string password);
    /// One that was kept, with the id that it had.
    Account& Add(Account account);

    Account* Find(std::string_view user);
    Account* Find(std::int64_t id);
    Account* FindByNickname(std::string_view nickname);
    /// As people say it: by the number, the user name or the nickname.
    Account* FindByAnyName(std::string_view name);

    /// 4 to 11 letters, digits and a few signs.
    static bool IsName(std::string_view nickname);
    /// By somebody else.
    bool IsTaken(const Account& account, std::string_view nickname) const;
    /// False when it can't have that name.
    bool Rename(Account& account, const std::string& nickname);

private:
    std::map<std::int64_t, Account> accounts_;
    std::map<std::string, std::int64_t, std::less<>> idsByUser_;
};

}  // namespace sandbox
