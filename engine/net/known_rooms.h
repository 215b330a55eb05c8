#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/game_server_room.h"

namespace engine {

/// What a client knows of the rooms and users around it: the rooms that it has joined and those of the groups that it
/// follows. Read from the server's messages (see ServerAction), which throw when they lack something.
class KnownRooms {
public:
    void SetMySelf(const GameServerObject& user);
    GameServerUserPtr MySelf() const { return mySelf_; }
    /// None when it was left.
    GameServerRoomPtr LastJoined() const;
    GameServerUserPtr FindUser(std::int32_t userId) const;
    /// A room that nobody told of reads as an empty one with this id.
    GameServerRoomPtr Find(std::int32_t roomId) const;

    bool HasGroup(std::string_view groupId) const;
    std::vector<GameServerRoomPtr> OfGroup(std::string_view groupId) const;

    GameServerRoomPtr Join(const GameServerObject& room);
    GameServerUserPtr Enter(std::int32_t roomId, const GameServerObject& user);
    GameServerUserPtr Leave(std::int32_t roomId, std::int32_t userId);
    void Follow(const std::string& groupId, const GameServerArray& rooms);
    void Unfollow(const std::string& groupId);
    /// Of a group that is followed: it is new or has changed, or it is gone. False when nothing is another now.
    bool RefreshFollowed(const GameServerObject& room);
    bool DropFollowed(std::int32_t roomId);

    /// The names of the variables, in the order of the changes.
    std::vector<std::string> ChangeRoom(std::int32_t roomId, const GameServerObject& changes);
    std::vector<std::string> ChangeUser(std::int32_t userId, const GameServerObject& changes);

private:
    using Room = std::shared_ptr<GameServerRoom>;

    Room ReadRoom(const GameServerObject& content);
    GameServerUserPtr ReadUser(const GameServerObject& content, std::int32_t roomId);
    bool IsJoined(std::int32_t roomId) const;
    void ForgetStrangeRooms();

    GameServerUserPtr mySelf_;
    std::map<std::int32_t, Room> rooms_;
    std::vector<std::int32_t> joined_;
    std::set<std::string, std::less<>> groups_;
};

}  // namespace engine
