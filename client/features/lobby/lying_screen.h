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

/// Another place for its rectangle while the phone lies and what surrounds it is wide enough.
class LyingPlace : public Actor {
public:
    static void Describe(ClassBuilder<LyingPlace>& type);

protected:
    int PassOrder() const override { return -997; }
    void Frame() override;

private:
    bool HasRoom() const;

    // As those of the rectangle, with which they change places when the phone is turned.
    engine::Vec2 anchorMin_, anchorMax_, position_, size_;
    bool lies_ = false;
};

}  // namespace TandrelRudivirod::Presentation
