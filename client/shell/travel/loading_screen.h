#pragma once

#include "client/base/core/behaviour/actor.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

/// What covers the screen while the player has to wait. The traveller makes it once, and shows and hides it.
class LoadingScreen : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<LoadingScreen>& type);

    /// During a travel it is dark and says that it is loading; other waits only take the touches.
    void Setup(bool isTravelling);
    void Show();
    void Hide() { Object().SetActive(false); }

private:
    engine::Ref<engine::SceneObject> dim_, loadingText_;
    engine::Ref<engine::RectTransform> emblem_;  ///< hops while the player waits
};

}  // namespace KestrowLib
