#pragma once

#include "client/base/core/game_names.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// The player's pawn above the results: it cheers, with a crown, or waves until next time.
class MatchResultFigure : public Actor {
public:
    static void Describe(ClassBuilder<MatchResultFigure>& type);

    /// Of this seat. Shows the object, which is off until then.
    void Initialize(int zone, bool isWinner);

private:
    Ref<engine::SpriteRenderer> pawn_;
    Ref<SceneObject> crown_;
};

}  // namespace TandrelRudivirod::Presentation
