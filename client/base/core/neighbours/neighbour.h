#pragma once

#include "engine/base/ref.h"

namespace KestrowLib {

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
    /// The interface itself has answered somebody, who may have missed something.
    static bool WasMissed() { return wasMissed_; }
    /// Counts as long as it lives.
    static void SetCurrent(Interface* current) { current_ = current; }

private:
    static inline engine::Ref<Interface> current_;
    static inline bool wasMissed_ = false;
};

}  // namespace KestrowLib
