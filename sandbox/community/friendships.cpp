#include "sandbox/community/friendships.h"

#include <algorithm>
#include <random>

namespace sandbox {
namespace {

using Ties = engine::Table;
using engine::Value;
using engine::ValueList;

constexpr const char* kTiesFolder = "friendships";

ValueList ListIn(const Value& value) {
    const auto* const list = value.If<ValueList>();
    return list ? *list : ValueList();
}
std::int64_t NumberIn(const ValueList& list, std::size_t place) {
    return place < list.size() ? list[place].ToInt64() : 0;
}

}  // namespace

// Kept

Friendships::Friendships(PlayerRecords& players) : players_(players) {
    const auto* const kept = players.more[kTiesFolder].If<Ties>();
    if (!kept) return;
    for (const Value& entry : ListIn((*kept)["friends"])) {
        const ValueList tie = ListIn(entry);
        friends_[NumberIn(tie, 0)][NumberIn(tie, 1)] = NumberIn(tie, 2) != 0;
    }
    requests_ = ToNotes((*kept)["requests"]);
    blocked_ = ToNotes((*kept)["blocked"]);
    removed_ = ToNotes((*kept)["removed"]);
    if (const auto* const links = (*kept)["links"].If<Ties>())
        for (const auto& [link, maker] : *links) links_[link] = maker.ToInt64();
}

void Friendships::Save() {
    ValueList friends;
    for (const auto& [account, ties] : friends_)
        for (const auto& [other, isFavourite] : ties)
            friends.push_back(ValueList{account, other, std::int64_t(isFavourite)});
    Ties links;
    for (const auto& [link, maker] : links_) links.Set(link, maker);
    players_.more[kTiesFolder] = Ties{{"friends", friends},
                                      {"requests", ToList(requests_)},
                                      {"blocked", ToList(blocked_)},
                                      {"removed", ToList(removed_)},
                                      {"links", links}};
    players_.Save();
}

ValueList Friendships::ToList(const Notes& notes) {
    ValueList list;
    for (const auto& [people, time] : notes) list.push_back(ValueList{people.first, people.second, time});
    return list;
}

Friendships::Notes Friendships::ToNotes(const Value& list) {
    Notes notes;
    for (const Value& entry : ListIn(list)) {
        const ValueList note = ListIn(entry);
        notes[{NumberIn(note, 0), NumberIn(note, 1)}] = NumberIn(note, 2);
    }
    return notes;
}

// Friends

void Friendships::Befriend(std::int64_t one, std::int64_t other) {
    friends_[one].try_emplace(other, false);
    friends_[other].try_emplace(one, false);
    for (Notes* const notes : {&requests_, &removed_}) {
        notes->erase({one, other});
        notes->erase({other, one});
    }
}

Friendships::Answer Friendships::SetFavourite(std::int64_t account, std::int64_t theFriend, bool isFavourite) {
    const auto tie = friends_[account].find(theFriend);
    if (tie == friends_[account].end()) return Answer::NotPossible;
    tie->second = isFavourite;
    return Answer::Done;
}

Friendships::Answer Friendships::Part(std::int64_t one, std::int64_t other) {
    friends_[other].erase(one);
    if (friends_[one].erase(other) == 0) return Answer::NotPossible;
    removed_.try_emplace({one, other}, 0);
    return Answer::Done;
}

// Requests

std::vector<Friendships::Note> Friendships::Select(const Notes& notes, std::int64_t from, std::int64_t to) {
    std::vector<Note> selected;
    for (const auto& [people, time] : notes)
        if (people.first == from || people.second == to) selected.push_back({people.first, people.second, time});
    std::ranges::stable_sort(selected, std::greater(), &Note::time);
    return selected;
}

std::vector<Friendships::Note> Friendships::RequestsOf(std::int64_t account) const {
    return Select(requests_, account, account);
}

Friendships::Answer Friendships::Ask(std::int64_t from, std::int64_t to, std::int64_t now) {
    const bool isPossible = from != to && !AreFriends(from, to) && !HasBlocked(to, from) && !HasBlocked(from, to);
    if (!isPossible) return Answer::NotPossible;
    if (requests_.contains({to, from})) {
        Befriend(from, to);
        return Answer::Done;
    }
    const auto asked = std::ranges::count_if(requests_, [from](const auto& each) { return each.first.first == from; });
    if (std::size_t(asked) >= kMostRequests) return Answer::TooMany;
    requests_.try_emplace({from, to}, now);
    return Answer::Done;
}

Friendships::Answer Friendships::AnswerRequest(std::int64_t from, std::int64_t to, bool isAccepted) {
    if (requests_.erase({from, to}) == 0) return Answer::NotPossible;
    if (isAccepted) Befriend(from, to);
    return Answer::Done;
}

// Blocked

std::vector<Friendships::Note> Friendships::BlockedBy(std::int64_t account) const {
    return Select(blocked_, account, 0);
}

Friendships::Answer Friendships::Block(std::int64_t who, std::int64_t whom, std::int64_t now) {
    if (who == whom) return Answer::NotPossible;
    if (BlockedBy(who).size() >= kMostBlocked) return Answer::TooMany;
    Part(who, whom);
    requests_.erase({who, whom});
    requests_.erase({whom, who});
    blocked_.try_emplace({who, whom}, now);
    return Answer::Done;
}

Friendships::Answer Friendships::Unblock(std::int64_t who, std::int64_t whom) {
    return blocked_.erase({who, whom}) > 0 ? Answer::Done : Answer::NotPossible;
}

// Links

std::string Friendships::MakeLink(std::int64_t maker) {
    const auto known = std::ranges::find(links_, maker, [](const auto& each) { return each.second; });
    if (known != links_.end()) return known->first;
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device random;
    std::string link;
    for (int i = 0; i < 24; ++i) link += Digits[random() % 16];
    links_[link] = maker;
    Save();
    return link;
}

std::int64_t Friendships::UseLink(const std::string& link, std::int64_t user) {
    const auto found = links_.find(link);
    const std::int64_t maker = found == links_.end() ? 0 : found->second;
    const bool isRemoved = removed_.contains({maker, user}) && !requests_.contains({maker, user});
    const bool isUnwanted = HasBlocked(maker, user) || HasBlocked(user, maker) || isRemoved;
    if (maker == 0 || isUnwanted) return 0;
    if (maker != user) Befriend(maker, user);
    return maker;
}

}  // namespace sandbox
