#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/servers/native/native_port.h"
#include "engine/base/tracked.h"

namespace engine {
class EditBox;
}

namespace KestrowPlugin {

struct KeyboardMessage;

/// Does at a desk what the plug-in does on a phone.
class DeskPlugin : public NativePort, public virtual engine::Tracked {
public:
    engine::Value Call(std::string_view javaClass, std::string_view method,
                       const engine::ValueList& arguments) override;

private:
    void Execute(int id, const std::string& json);
    void CreateEdit(const KeyboardMessage& asked);
    /// In a later step of the frame, as from another thread.
    static void Reply(KeyboardMessage reply);

    std::map<int, std::shared_ptr<engine::EditBox>> boxes_;
    bool isToldText_ = false;  ///< by the game, which doesn't have to hear of it
};

}  // namespace KestrowPlugin
