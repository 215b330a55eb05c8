#pragma once

#include "client/base/core/game_names.h"

namespace TandrelRudivirod::Presentation {

/// Lets the main camera feel a blow. Sits on any object of the scene.
class CameraShaker : public Actor {
public:
    static void Describe(ClassBuilder<CameraShaker>& type);
    void Shake();

private:
    float duration_ = 0.5f;
    float strength_ = 3;
    int vibrato_ = 10;
    float randomness_ = 90;
    bool fadeOut_ = true;
};

}  // namespace TandrelRudivirod::Presentation
