#pragma once

#include <typeinfo>
#include <utility>

#include "engine/base/ref.h"

namespace KestrowLib {

/// The interface itself has answered before this one did: whoever asked may have missed something.
void LogLateNeighbour(const std::type_info& neighbour);

/// What the core needs of a folder that is built on top of it. The interface's own operations are the answers while
/// there is nobody else to ask:
///   class ICurrentScene : public Neighbour<ICurrentScene> { … virtual bool IsLobby() const { return false; } … };
///   ICurrentScene::Current().IsLobby();
///   ICurrentScene::SetCurrent(this);         // in the class that knows better
template <class Interface>
class Neighbour : public virtual engine::Tracked {
public:
    static Interface& Current() {
        static Interface nobody;
        Interface* const current = current_.Get();
        if (current) return *current;
        wasMissed_ = true;
        return nobody;
    }
    /// False while the interface itself answers.
    static bool HasCurrent() { return bool(current_); }
    /// Counts as long as it lives.
    static void SetCurrent(Interface* current) {
        if (current && std::exchange(wasMissed_, false)) LogLateNeighbour(typeid(*current));
        current_ = current;
    }

private:
    static inline engine::Ref<Interface> current_;
    static inline bool wasMissed_ = false;
};

}  // namespace KestrowLib
