#pragma once

#include <set>
#include <string>

namespace sandbox {

/// Vouches for people as a social network, or the games services, would: signs texts that say who somebody is, and
/// knows its own signature again. Those of "google-play" can be used once.
class SocialAccounts {
public:
    SocialAccounts();

    std::string Sign(const std::string& network, const std::string& person);
    /// "facebook:person", the secret by which the player's record is kept; empty for a text that nobody signed.
    std::string Check(const std::string& network, const std::string& token);

private:
    std::string key_;  ///< of this run
    int lastCode_ = 0;
    std::set<std::string> used_;
};

}  // namespace sandbox
