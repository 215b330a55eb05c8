#pragma once

#include "client/base/core/game_names.h"
#include "engine/math/vec.h"

namespace TandrelRudivirod::Presentation {

/// Sits on a canvas: on a phone that lies it shows everything larger, because there is less to put below each other.
class LyingCanvas : public Actor {
public:
    static void Describe(ClassBuilder<LyingCanvas>& type);

protected:
    /// After the canvas, before whatever fits itself into it.
    int PassOrder() const override { return -998; }
    void Frame() override;

private:
    engine::Vec2 size_{1440, 900};  ///< all of it is on the screen
    bool lies_ = false;
};

}  // namespace TandrelRudivirod::Presentation
