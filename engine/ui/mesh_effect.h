#pragma once

#include "engine/gfx/mesh.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"

namespace engine {

/// Changes what the renderer of its object draws, each time that is built anew. Several work in the order in which they
/// were added.
class IMeshEffect {
public:
    virtual ~IMeshEffect() = default;
    virtual void ModifyMesh(Mesh& mesh, const Rect& area) = 0;
};

/// Lets the effects that are on change the mesh.
inline void ApplyMeshEffects(const SceneObject& object, Mesh& mesh, const Rect& area) {
    for (IMeshEffect* effect : object.GetAll<IMeshEffect>()) {
        const auto* component = dynamic_cast<const Component*>(effect);
        if (!component || component->IsRunning()) effect->ModifyMesh(mesh, area);
    }
}

}  // namespace engine
