#pragma once

#include <string>

#include "client/core/ioc/service.h"
#include "engine/net/game_server_room.h"

namespace KestrowLib {

/// A user of the game server as the services of a match know it. Each asks the container for one of its own and says
/// who it stands for:
///   const auto user = ActiveContainer::ResolveComponent<IUser>();
///   user->Init(room.FindUser(id));
class IUser : public IOC::IService, public IOC::IComponent {
public:
    virtual IUser& Init(engine::GameServerUserPtr user) = 0;

    virtual std::int32_t Id() const = 0;
    virtual std::string Name() const = 0;
    virtual bool IsItMe() const = 0;
    virtual bool IsAdmin() const = 0;
    /// Has a seat in the room, not only a look at it.
    virtual bool IsPlayerInRoom(const engine::GameServerRoom& room) const = 0;
    virtual bool IsJoinedInRoom(const engine::GameServerRoom& room) const = 0;
    virtual const engine::GameServerObject& GetVariables() const = 0;
    /// None when it isn't set.
    virtual const engine::GameServerValue* GetVariable(const std::string& name) const = 0;
};

class BaseUser : public IUser {
public:
    IUser& Init(engine::GameServerUserPtr user) override {
        serverUser_ = std::move(user);
        return *this;
    }

    std::int32_t Id() const override { return serverUser_->id; }
    std::string Name() const override { return serverUser_->name; }
    bool IsItMe() const override { return serverUser_->isItMe; }
    bool IsAdmin() const override { return serverUser_->isAdmin; }
    bool IsPlayerInRoom(const engine::GameServerRoom& room) const override {
        return serverUser_->IsPlayerInRoom(room.id);
    }
    bool IsJoinedInRoom(const engine::GameServerRoom& room) const override {
        return room.FindUser(serverUser_->id) != nullptr;
    }
    const engine::GameServerObject& GetVariables() const override { return serverUser_->variables; }
    const engine::GameServerValue* GetVariable(const std::string& name) const override {
        return serverUser_->variables.FindValue(name);
    }

private:
    /// Until Init: nobody.
    engine::GameServerUserPtr serverUser_ = std::make_shared<engine::GameServerUser>();
};

}  // namespace KestrowLib
