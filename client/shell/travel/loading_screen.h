#pragma once

#include <string>

#include "client/base/core/behaviour/localized_label.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

/// What covers the screen while the player has to wait, and takes the touches and the back key. The traveller makes it
/// once, and shows and hides it.
class LoadingScreen : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<LoadingScreen>& type);

    /// Without a travel it only takes the touches. Dark: nothing else darkens the scene behind it.
    void Setup(bool isTravelling, bool isDark);
    /// What the player waits for; empty: something is being loaded.
    void Say(const std::string& reason);
    /// The screen takes the touches at once. Without a travel it is seen bit by bit: most answers come before that.
    void Show(bool isTravelling);
    void Hide();

protected:
    void OnActiveChanged(bool active) override;

private:
    bool TakeBackKey() { return true; }

    engine::Ref<engine::SceneObject> dim_, loadingText_;
    engine::Ref<engine::SceneObject> shade_;
    engine::Ref<LocalizedLabel> text_;
    engine::Ref<engine::RectTransform> emblem_;  ///< hops while the player waits
    bool isShown_ = false;
};

}  // namespace KestrowLib
