#pragma once

#include <string>

#include "client/base/core/game_names.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// Fades a group in when this becomes active, and out when it ceases to be.
class GenericFade : public Actor {
public:
    static void Describe(ClassBuilder<GenericFade>& type);

protected:
    void OnActiveChanged(bool active) override;

private:
    Ref<engine::CanvasGroup> canvasGroup_;
    float delay_ = 0, duration_ = 0;  ///< seconds
    bool instantOut_ = false;
};

/// Plays a sound when a scene or an animation asks for it: "shout", "shoutLoop" and "stopLoop".
class ObjectShouter : public Actor {
public:
    static void Describe(ClassBuilder<ObjectShouter>& type);

    void Shout() { sounds_->PlaySound(keyToShout_); }
    void ShoutLoop() { sounds_->PlaySoundLoop(keyToShout_); }
    void StopLoop() { sounds_->StopSoundLoop(keyToShout_); }

private:
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    Application::Shouter::ZuruvevShouterKeys keyToShout_{};
};

/// Puts a canvas in front of the main camera, whatever scene that is in, and into a layer if one is told.
class CameraSetter : public Actor {
public:
    static void Describe(ClassBuilder<CameraSetter>& type);

protected:
    void OnAwake() override;

private:
    Ref<engine::Canvas> canvas_;
    Ref<KestrowLib::SortingLayer> sortingLayer_;
};

/// Lets its object outlive the scene.
class DontDestroy : public Actor {
public:
    static void Describe(ClassBuilder<DontDestroy>& type);

protected:
    void OnAwake() override;
};

}  // namespace TandrelRudivirod::Presentation
