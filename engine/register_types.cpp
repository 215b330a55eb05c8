#include "engine/register_types.h"

#include "engine/anim/particles.h"
#include "engine/anim/skeleton_player.h"
#include "engine/input/button.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace engine {

void RegisterEngineTypes() {
    auto& types = TypeRegistry::Instance();
    types.Add(TypeOf<Camera>());
    types.Add(TypeOf<Canvas>());
    types.Add(TypeOf<CanvasGroup>());
    types.Add(TypeOf<Mask>());
    types.Add(TypeOf<ParticleEmitter>());
    types.Add(TypeOf<SafeArea>());
    types.Add(TypeOf<ShapeRenderer>());
    types.Add(TypeOf<SkeletonPlayer>());
    types.Add(TypeOf<SpriteRenderer>());
    types.Add(TypeOf<TapButton>());
    types.Add(TypeOf<TextRenderer>());
    types.Add(TypeOf<TouchArea>());
}

}  // namespace engine
