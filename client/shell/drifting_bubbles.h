#pragma once

#include <memory>
#include <vector>

#include "engine/gfx/sprite.h"
#include "engine/scene/component.h"

/// The soft bubbles that rise slowly over the table behind every screen.
class DriftingBubbles : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<DriftingBubbles>& type);

protected:
    void Created() override;
    void Frame() override;

private:
    struct Bubble {
        engine::Ref<engine::SceneObject> object;
        engine::Vec2 place;  ///< parts of the screen
        float speed;         ///< screens in a second
        float sway;
    };

    std::shared_ptr<const engine::Sprite> sprite_;
    int count_ = 12;
    std::vector<Bubble> bubbles_;
};
