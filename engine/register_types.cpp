/*
 * Enters the engine's component types into the shared TypeRegistry, all in one call. Nothing here
 * finds types by itself, so a new component has to be added to the list by hand, with its header
 * included above.
 */
#include "engine/register_types.h"

#include "engine/anim/animator.h"
#include "engine/anim/clip_player.h"
#include "engine/anim/particles.h"
#include "engine/anim/skeleton_player.h"
#include "engine/anim/sprite_animator.h"
#include "engine/anim/turning_body.h"
#include "engine/audio/audio_source.h"
#include "engine/input/button.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/dim.h"
#include "engine/render/raised.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/text_field.h"
#include "engine/ui/video_ad_stand_in.h"
#include "engine/ui/web_question.h"
#include "engine/ui/web_view.h"

namespace engine {

void RegisterEngineTypes() {
    // The types are template arguments, and no component is created here. They stand in
    // alphabetical order, which makes a missing or doubled one easy to spot.
    TypeRegistry::Instance()
        .Add<AnimationClip, Animator, AnimatorStates, AudioSource, Camera, Canvas, CanvasGroup, ClipPlayer, Dim, Mask,
             ParticleEmitter, Raised, SafeArea, ScrollArea, ShapeRenderer, SkeletonPlayer, SpriteAnimation,
             SpriteAnimator, SpriteRenderer, TapButton, TextField, TextRenderer, TouchArea, TurningBody, VideoAdStandIn,
             WebQuestion, WebView>();
}

}  // namespace engine
