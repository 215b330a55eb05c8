#pragma once

#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// The small number on a button, made of the scene's template for it; without one there is none.
class Badge {
public:
    enum class Corner { UpperLeft, UpperRight };

    /// In front of the owner, so far inside its corner.
    void Attach(Node& owner, Corner corner, float inset);
    /// To another place on its owner.
    void MoveTo(engine::Vec3 place);
    /// Hidden for 0.
    void SetCount(int count);
    bool Exists() const { return bool(icon_); }

private:
    engine::Ref<engine::SceneObject> icon_;
};

}  // namespace KestrowLib
