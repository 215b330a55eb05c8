#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "sandbox/backend/player_records.h"

namespace sandbox {

/// Who is whose friend, who has asked whom, and who doesn't want to hear of whom. Kept with the players.
class Friendships {
public:
    static constexpr std::size_t kMostRequests = 50, kMostBlocked = 30;

    enum class Answer { Done, NotPossible, TooMany };
    struct Note {
        std::int64_t from, to;
        std::int64_t time;  ///< in milliseconds since 1970
    };

    explicit Friendships(PlayerRecords& players);

    /// By their accounts; true for a favourite.
    const std::map<std::int64_t, bool>& FriendsOf(std::int64_t account) { return friends_[account]; }
    bool AreFriends(std::int64_t one, std::int64_t other) { return friends_[one].contains(other); }
    /// Who has asked whom, or has blocked whom: those in which the account has a part, the newest first.
    std::vector<Note> RequestsOf(std::int64_t account) const;
    std::vector<Note> BlockedBy(std::int64_t account) const;
    bool HasBlocked(std::int64_t who, std::int64_t whom) const { return blocked_.contains({who, whom}); }

    void Befriend(std::int64_t one, std::int64_t other);
    Answer SetFavourite(std::int64_t account, std::int64_t theFriend, bool isFavourite);
    Answer Part(std::int64_t one, std::int64_t other);
    /// Two who ask each other are friends at once.
    Answer Ask(std::int64_t from, std::int64_t to, std::int64_t now);
    Answer AnswerRequest(std::int64_t from, std::int64_t to, bool isAccepted);
    Answer Block(std::int64_t who, std::int64_t whom, std::int64_t now);
    Answer Unblock(std::int64_t who, std::int64_t whom);

    /// A link that makes a friend of its maker, for all whom it reaches: the same one each time.
    std::string MakeLink(std::int64_t maker);
    /// The maker of the link, who is a friend now, unless it is the user's own; or 0. Whomever the maker has removed
    /// has to ask, or to be asked.
    std::int64_t UseLink(const std::string& link, std::int64_t user);

    void Save();

private:
    using Notes = std::map<std::pair<std::int64_t, std::int64_t>, std::int64_t>;
    static std::vector<Note> Select(const Notes& notes, std::int64_t from, std::int64_t to);
    static engine::ValueList ToList(const Notes& notes);
    static Notes ToNotes(const engine::Value& list);

    PlayerRecords& players_;
    std::map<std::int64_t, std::map<std::int64_t, bool>> friends_;
    Notes requests_, blocked_, removed_;
    std::map<std::string, std::int64_t> links_;
};

}  // namespace sandbox
