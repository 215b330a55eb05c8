#pragma once

#include "client/base/core/game_names.h"
#include "engine/render/sprite_renderer.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Presentation::Dices {

/// A small die that waits to be played.
class StackedDie : public Actor {
public:
    static void Describe(ClassBuilder<StackedDie>& type);

    void SetValue(int value);
    bool IsShown() const { return shown_; }
    void Show();
    engine::Task<> Hide();

private:
    Ref<engine::SpriteRenderer> dieImage_;
    std::vector<std::shared_ptr<const engine::Sprite>> dieValueSprites_;  ///< of the values from 1 on
    bool shown_ = false;
};

}  // namespace TandrelRudivirod::Presentation::Dices
