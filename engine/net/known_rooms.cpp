#include "engine/net/known_rooms.h"

#include <algorithm>

namespace engine {

namespace {

std::vector<std::string> Apply(const GameServerObject& changes, GameServerObject& variables) {
    std::vector<std::string> names;
    for (const auto& [name, value] : changes) {
        variables.Put(name, value);
        names.push_back(name);
    }
    return names;
}

}  // namespace

void KnownRooms::SetMySelf(const GameServerObject& user) {
    mySelf_ = ReadUser(user, 0);
    mySelf_->isItMe = true;
}

GameServerRoomPtr KnownRooms::LastJoined() const { return joined_.empty() ? nullptr : rooms_.at(joined_.back()); }

GameServerUserPtr KnownRooms::FindUser(std::int32_t userId) const {
    if (mySelf_ && mySelf_->id == userId) return mySelf_;
    for (const auto& [id, room] : rooms_) {
        if (auto user = room->FindUser(userId)) return user;
    }
    return nullptr;
}

GameServerRoomPtr KnownRooms::Find(std::int32_t roomId) const {
    if (const auto found = rooms_.find(roomId); found != rooms_.end()) return found->second;
    auto stranger = std::make_shared<GameServerRoom>();
    stranger->id = roomId;
    return stranger;
}

bool KnownRooms::HasGroup(std::string_view groupId) const {
    return groups_.contains(groupId) || !OfGroup(groupId).empty();
}

std::vector<GameServerRoomPtr> KnownRooms::OfGroup(std::string_view groupId) const {
    std::vector<GameServerRoomPtr> found;
    for (const auto& [id, room] : rooms_) {
        if (room->groupId == groupId) found.push_back(room);
    }
    return found;
}

GameServerRoomPtr KnownRooms::Join(const GameServerObject& content) {
    const auto room = ReadRoom(content);
    std::erase(joined_, room->id);
    joined_.push_back(room->id);
    return room;
}

GameServerUserPtr KnownRooms::Enter(std::int32_t roomId, const GameServerObject& content) {
    auto user = ReadUser(content, roomId);
    if (const auto room = rooms_.find(roomId); room != rooms_.end()) {
        room->second->users[user->id] = user;
        room->second->userCount = std::int32_t(room->second->users.size());
    }
    return user;
}

GameServerUserPtr KnownRooms::Leave(std::int32_t roomId, std::int32_t userId) {
    const auto user = FindUser(userId);
    if (!user) return nullptr;
    user->playerIds.erase(roomId);
    if (const auto room = rooms_.find(roomId); room != rooms_.end()) {
        room->second->users.erase(userId);
        room->second->userCount = std::int32_t(room->second->users.size());
    }
    if (user == mySelf_) {
        std::erase(joined_, roomId);
        ForgetStrangeRooms();
    }
    return user;
}

void KnownRooms::Follow(const std::string& groupId, const GameServerArray& rooms) {
    groups_.insert(groupId);
    for (std::size_t i = 0; i < rooms.Size(); ++i) {
        const auto room = rooms.GetObject(i);
        if (!rooms_.contains(room.GetInt("id"))) ReadRoom(room);
    }
}

void KnownRooms::Unfollow(const std::string& groupId) {
    groups_.erase(groupId);
    ForgetStrangeRooms();
}

/// One that was joined is told of by name and in order: this is about the others.
bool KnownRooms::RefreshFollowed(const GameServerObject& content) {
    if (!groups_.contains(content.GetString("group")) || IsJoined(content.GetInt("id"))) return false;
    ReadRoom(content);
    return true;
}

bool KnownRooms::DropFollowed(std::int32_t roomId) { return !IsJoined(roomId) && rooms_.erase(roomId) > 0; }

std::vector<std::string> KnownRooms::ChangeRoom(std::int32_t roomId, const GameServerObject& changes) {
    const auto room = rooms_.find(roomId);
    return room == rooms_.end() ? std::vector<std::string>() : Apply(changes, room->second->variables);
}

std::vector<std::string> KnownRooms::ChangeUser(std::int32_t userId, const GameServerObject& changes) {
    const auto user = FindUser(userId);
    return user ? Apply(changes, user->variables) : std::vector<std::string>();
}

KnownRooms::Room KnownRooms::ReadRoom(const GameServerObject& content) {
    auto& room = rooms_[content.GetInt("id")];
    if (!room) room = std::make_shared<GameServerRoom>();
    room->id = content.GetInt("id");
    room->name = content.GetString("name");
    room->groupId = content.GetString("group");
    room->isGame = content.GetBool("game");
    room->maxUsers = content.GetInt("max");
    room->userCount = content.GetInt("count");
    room->hasPassword = content.GetBool("locked");
    room->variables = content.GetObject("vars");

    const auto users = content.GetArray("users");
    std::map<std::int32_t, GameServerUserPtr> present;
    for (std::size_t i = 0; i < users.Size(); ++i) {
        const auto user = ReadUser(users.GetObject(i), room->id);
        present[user->id] = user;
    }
    room->users = std::move(present);
    return room;
}

GameServerUserPtr KnownRooms::ReadUser(const GameServerObject& content, std::int32_t roomId) {
    const auto id = content.GetInt("id");
    auto user = FindUser(id);
    if (!user) user = std::make_shared<GameServerUser>();
    user->id = id;
    user->name = content.GetString("name");
    user->isAdmin = content.GetBool("admin");
    if (roomId) user->playerIds[roomId] = content.GetInt("player");
    Apply(content.GetObject("vars"), user->variables);
    return user;
}

bool KnownRooms::IsJoined(std::int32_t roomId) const {
    return std::find(joined_.begin(), joined_.end(), roomId) != joined_.end();
}

/// Those that are neither joined nor in a group that is followed.
void KnownRooms::ForgetStrangeRooms() {
    std::erase_if(
        rooms_, [&](const auto& entry) { return !IsJoined(entry.first) && !groups_.contains(entry.second->groupId); });
}

}  // namespace engine
